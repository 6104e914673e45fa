#include "client/menus/daily_rewards/login_reward_display.h"

#include <algorithm>

#include "client/toolkit/text/dynamic_localize.h"
#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "engine/widgets/button.h"

namespace game {

void LoginRewardDisplay::CurrencyDisplay::Describe(Fields& fields) {
  fields.Add("displayRoot", DisplayRoot);
  fields.Add("image", Image);
  fields.Add("tiers", Tiers);
}

void LoginRewardDisplay::CurrencyDisplay::Show(int32_t amount, int32_t tier) const {
  DisplayRoot->SetActive(amount > 0);
  if (amount > 0) Image->SetSprite(Tiers[static_cast<size_t>(std::clamp(tier, 1, static_cast<int>(Tiers.size())) - 1)]);
}

void LoginRewardDisplay::KeyDisplay::Describe(Fields& fields) {
  fields.Add("displayRoot", DisplayRoot);
  fields.Add("nameLabel", NameLabel);
  fields.Add("image", Image);
  fields.Add("styleDefinitions", StyleDefinitions);
}

void LoginRewardDisplay::KeyDisplay::Show(core::KeyType type) const {
  DisplayRoot->SetActive(type != core::None);
  if (type == core::None) return;
  NameLabel->SetTerm(KeyStyle::GetShortName(type).Key);
  Image->SetSprite(StyleDefinitions->GetIcon(type));
}

void LoginRewardDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("clicked", Clicked);
  fields.Add("dayLabel", dayLabel_);
  fields.Add("softCurrencyDisplay", softCurrencyDisplay_);
  fields.Add("hardCurrencyDisplay", hardCurrencyDisplay_);
  fields.Add("keyDisplay", keyDisplay_);
}

void LoginRewardDisplay::OnCreated() {
  GetComponent<Button>()->Clicked.Subscribe(this, [this] { Clicked.Raise(); });
}

void LoginRewardDisplay::SetDisplayCycle(int32_t days) {
  displayCycle_ = days;
  Redraw();
}

void LoginRewardDisplay::OnDataChanged() {
  if (data_.day() < 1) return;
  const int32_t day = displayCycle_ > 0 ? (data_.day() - 1) % displayCycle_ + 1 : data_.day();
  dayLabel_->SetVariable("NUM", day);
  keyDisplay_.Show(data_.keytype());
  softCurrencyDisplay_.Show(data_.softcurrency(), data_.rewardtier());
  hardCurrencyDisplay_.Show(data_.hardcurrency(), data_.rewardtier());
}

void LoginRewardDisplay::SetCurrentState(State state) {
  GetComponent<Button>()->SetInteractable(state == State::CurrentClaimable);
  const Ref<Animator> animator = GetComponent<Animator>();
  const bool isClaimable = state == State::CurrentClaimable, isClaiming = state == State::CurrentClaiming;
  animator->SetBool("IsCurrent", isClaimable || isClaiming || state == State::CurrentUnclaimable);
  animator->SetBool("IsClaimable", isClaimable);
  animator->SetBool("WasClaimed", state == State::Claimed);
  animator->SetBool("IsClaiming", isClaiming);
}

}  // namespace game
