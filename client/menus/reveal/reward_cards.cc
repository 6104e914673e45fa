#include "client/menus/reveal/reward_cards.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/content/documents.h"
#include "client/menus/reveal/key_contents.h"
#include "client/player/units/unit_lookups.h"
#include "client/toolkit/displays/animated_progress.h"
#include "client/toolkit/text/counting_number.h"
#include "client/toolkit/text/gain_text.h"
#include "client/units/house_displays.h"
#include "client/units/unit_inspect_model_display.h"
#include "client/units/unit_progression_display.h"
#include "engine/animation/animator.h"
#include "engine/animation/tiny_tween.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"

namespace game {
namespace {

Shared<Entity> GetBlueprint(const std::string& id) {
  const auto library = GetDocument<EntityLibrary>();
  return {library, library->Get(id)};
}

/// How many of its catalysts a hero needs for the next rank. 0 if they have no ranks.
int32_t GetNeededCatalysts(const Entity* hero) {
  const auto* requirement = hero ? GetRankUpRequirementForRank(hero, GetRank(hero)) : nullptr;
  return requirement ? requirement->scatalystcount() : 0;
}

}  // namespace

void GachaCurrencyReward::Pile::Describe(Fields& fields) {
  fields.Add("from", From);
  fields.Add("sprite", Sprite);
}

void GachaCurrencyReward::Describe(Fields& fields) {
  fields.Add("amount", amount_);
  fields.Add("pile", pile_);
  fields.Add("piles", piles_);
}

void GachaCurrencyReward::Show(int32_t amount) {
  for (const Pile& pile : piles_) {
    if (amount >= pile.From) pile_->SetSprite(pile.Sprite);
  }
  amount_->SetData(0);
  amount_->SetData(amount);
}

void GachaRewardCard::Describe(Fields& fields) { fields.Add("rewardLabel", rewardLabel_); }

void GachaRewardCard::Init(const dtos::inventory::Unit& unit, int32_t rewardAmount) {
  GetComponent<CompoundObjectDisplay<Shared<Entity>>>()->SetData(GetBlueprint(unit.id()));
  if (rewardLabel_) {
    rewardLabel_->Owner().SetActive(rewardAmount > 0);
    rewardLabel_->SetData(rewardAmount);
  }
  GetComponent<Animator>()->Play(REWARD_SEQUENCE_NAME);
}

void GachaRewardCard::SetupProgress(const dtos::inventory::Unit& unit, int32_t rewardAmount,
                                    ProgressCallback progressCallback) {
  // Some may have been used since on another device.
  const auto from = static_cast<float>(std::max(0, unit.xp() - rewardAmount)), to = static_cast<float>(unit.xp());
  progressCallback(from);
  filling_.Stop();
  filling_ = Start(
      TinyTween::Tween(PROGRESS_DELAY, PROGRESS_DURATION, [=](float t) { progressCallback(std::lerp(from, to, t)); }));
}

void GachaUnitRewardCard::Describe(Fields& fields) {
  GachaRewardCard::Describe(fields);
  fields.Add("progression", progression_);
}

void GachaUnitRewardCard::Init(const dtos::inventory::Unit& unit, int32_t rewardAmount) {
  progression_->SetProgress(GetUnitProgress(GetBlueprint(unit.id()).get()));
  SetupProgress(unit, rewardAmount, [this](float count) { progression_->SetCurrentXp(static_cast<int32_t>(count)); });
  GachaRewardCard::Init(unit, rewardAmount);
}

void GachaCatalystRewardCard::Describe(Fields& fields) {
  GachaRewardCard::Describe(fields);
  fields.Add("progressBar", progressBar_);
}

void GachaCatalystRewardCard::Init(const dtos::inventory::Unit& unit, int32_t rewardAmount) {
  const Shared<Entity> hero = GetCatalystOwner(GetBlueprint(unit.id()));
  const auto needed = static_cast<float>(GetNeededCatalysts(hero.get()));
  SetupProgress(unit, rewardAmount, [this, needed](float count) { progressBar_->SetProgress(count, needed); });
  GachaRewardCard::Init(unit, rewardAmount);
  // In the colours of the hero's house.
  for (const auto& style : GetComponentsInChildren<EntityHouseStyleDisplay>()) style->SetData(hero);
}

void GachaNewUnitReward::Describe(Fields& fields) {
  CompoundObjectDisplay::Describe(fields);
  fields.Add("modelOffset", modelOffset_);
}

void GachaNewUnitReward::SetNewUnitReward(Shared<Entity> unit, UnitInspectModelDisplay& modelDisplay) {
  SetData(unit);
  modelDisplay.Loaded.Subscribe(this, [this, display = Ref<UnitInspectModelDisplay>(&modelDisplay)] {
    display->Loaded.UnsubscribeAll(this);
    display->PlayDiscoverAnimation();
  });
  modelDisplay.DisplayModel({std::move(unit), modelOffset_});
}

}  // namespace game
