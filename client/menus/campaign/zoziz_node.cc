#include "client/menus/campaign/zoziz_node.h"

#include <fmt/format.h>

#include <array>

#include "client/toolkit/displays/select_object_event.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/animation/animator.h"
#include "engine/widgets/button.h"

namespace game {

namespace {

std::string GetTerm(const ZozizNodeData& siege, const char* text) {
  const char* kind = siege.Type == CampaignType::PVECampaign ? "campaign" : "event";
  return fmt::format("{}_{}_zoziz_{}_{}", kind, siege.Campaign, siege.Zoziz + 1, text);
}

}  // namespace

std::string ZozizNodeData::Title() const { return GetTerm(*this, "title"); }
std::string ZozizNodeData::Description() const { return GetTerm(*this, "description"); }

void ZozizNodeDisplay::Describe(Fields& fields) {
  CompoundObjectDisplay::Describe(fields);
  fields.Add("titles", titles_);
  fields.Add("levelTexts", levelTexts_);
  fields.Add("easyFortressLevel", easyFortressLevel_);
  fields.Add("hardFortressLevel", hardFortressLevel_);
  fields.Add("insaneFortressLevel", insaneFortressLevel_);
}

void ZozizNodeDisplay::OnCreated() {
  GetComponent<Button>()->Clicked.Subscribe<&ZozizNodeDisplay::OnClick>(this);
  GetComponent<Button>()->SetInteractable(false);
}

int ZozizNodeDisplay::FortressLevel() const {
  if (data_.Difficulty == 0) return easyFortressLevel_;
  if (data_.Difficulty == 1) return hardFortressLevel_;
  return data_.Difficulty == 2 ? insaneFortressLevel_ : 0;
}

void ZozizNodeDisplay::OnDataChanged() {
  CompoundObjectDisplay::OnDataChanged();
  for (const auto& text : levelTexts_) text->SetVariable("LEVEL", FortressLevel());
  for (const auto& title : titles_) title->SetTerm(data_.Title());
  ShowState();
  constexpr std::array STATES = {"Closed", "Current", "Completed"};
  GetComponent<Animator>()->Play(STATES[static_cast<size_t>(data_.Is)]);  // without the way there
}

void ZozizNodeDisplay::ShowState() {
  GetComponent<Animator>()->SetInteger("State", static_cast<int>(data_.Is));
  GetComponent<Button>()->SetInteractable(data_.Is == ZozizNodeData::State::CURRENT);
}

Routine ZozizNodeDisplay::UpdateData(ZozizNodeData data) {
  if (data.Is <= data_.Is) co_return;
  data_ = data;
  ShowState();
  const char* arrived = data.Is == ZozizNodeData::State::CURRENT ? "Current" : "Completed";
  const Ref<Animator> animator = GetComponent<Animator>();
  while (!animator->IsInState(arrived)) co_await NextFrame();
}

void ZozizNodeDisplay::OnClick() { SelectObjectEvent<int>{data_.Zoziz}.Send(Owner()); }

void ZozizNodeLockedDecorator::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("normal", normal_);
  fields.Add("goodRewards", goodRewards_);
  fields.Add("veryGoodRewards", veryGoodRewards_);
}

void ZozizNodeLockedDecorator::OnDataChanged() {
  using enum ZozizNodeData::RewardLevel;
  for (const auto& [object, level] :
       {std::pair(normal_, NORMAL), std::pair(goodRewards_, GOOD), std::pair(veryGoodRewards_, VERYGOOD)}) {
    if (object) object->SetActive(data_.Rewards == level);
  }
}

}  // namespace game
