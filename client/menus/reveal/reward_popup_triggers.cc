#include "client/menus/reveal/reward_popup_triggers.h"

#include <algorithm>
#include <utility>

#include "client/menus/reveal/first_catalyst_popup.h"
#include "client/menus/reveal/house_unlocked_popup.h"
#include "client/menus/tutorial/tutorial_step.h"
#include "client/menus/unit/unit_help.h"
#include "client/player/data/player_data_service.h"
#include "client/player/leagues/league_service.h"
#include "client/player/tutorial/tutorial_service.h"
#include "client/toolkit/enum_codec.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"

namespace game {

void RewardPopupTrigger::Trigger(std::function<void()> completionHandler) {
  completionHandler_ = std::move(completionHandler);
  if (!Evaluate()) completionHandler_();
}

// It counts as seen at once, so that one that can't be shown doesn't come back for ever.
EventData UnseenRewardTrigger::GetEventData() {
  PlayerDataService& player = Services::Get<PlayerDataService>();
  const auto reward = std::make_shared<const dtos::inventory::GachaReward>(*player.GetUnseenReward());
  player.MarkRewardSeen(*reward);
  return std::make_shared<DataChannel>(DataChannel{{GachaRewardScreen::GACHA_REWARD_PARAMETER, reward}});
}

// The end of a season shows its own keys.
bool UnseenRewardTrigger::IsValid() const {
  return PopupTrigger::IsValid() && Services::Get<PlayerDataService>().GetUnseenReward() &&
         !Services::Get<LeagueService>().HasClaimableLeagues();
}

bool HouseUnlockedPopupTrigger::IsValid() const {
  const core::House house = GetHouse(Unit.get());
  return RewardPopupTrigger::IsValid() && IsNew && house != core::NoHouse && !AlreadyUnlockedHouses->contains(house);
}

EventData HouseUnlockedPopupTrigger::GetEventData() {
  return std::make_shared<DataChannel>(DataChannel{
      {HouseUnlockedPopup::DATA_OLD_HOUSES, *AlreadyUnlockedHouses},
      {HouseUnlockedPopup::DATA_NEW_HOUSE, GetHouse(Unit.get())},
  });
}

bool ExplainingPopupTrigger::IsValid() const {
  const TutorialService& tutorial = Services::Get<TutorialService>();
  return RewardPopupTrigger::IsValid() && tutorial.TutorialsActive &&
         tutorial.IsStepOpen(GetComponent<TutorialStep>()->StepID());
}

void ExplainingPopupTrigger::OnBecameInactive() {
  GetComponent<TutorialStep>()->Complete();
  RewardPopupTrigger::OnBecameInactive();
}

bool TutorialBehaviourFirstCatalyst::IsValid() const {
  return ExplainingPopupTrigger::IsValid() && IsCatalyst(Unit.get());
}

EventData TutorialBehaviourFirstCatalyst::GetEventData() {
  const Shared<dtos::inventory::Unit> owned = Services::Get<PlayerDataService>().Data().GetUnit(Unit->UID());
  return std::make_shared<DataChannel>(DataChannel{{FirstCatalystPopup::DATA_CATALYST_UNIT, owned}});
}

void TutorialBehaviourArmyCombination::Describe(Fields& fields) {
  RewardPopupTrigger::Describe(fields);
  fields.Add("canCreateArmyFromHouses", canCreateArmyFromHouses_);
}

bool TutorialBehaviourArmyCombination::IsValid() const {
  const core::House house = GetHouse(Unit.get());
  return ExplainingPopupTrigger::IsValid() && IsNew && !AlreadyUnlockedHouses->contains(house) &&
         std::ranges::count(canCreateArmyFromHouses_, house) > 0 && CanCreateNewArmyCombination();
}

bool TutorialBehaviourArmyCombination::CanCreateNewArmyCombination() const {
  const PlayerDataService& player = Services::Get<PlayerDataService>();
  const std::shared_ptr<PlayerArmy> active = player.ActiveArmy();
  if (!active) return false;
  std::vector<const Entity*> candidates;
  for (const Shared<dtos::inventory::Unit>& owned : player.Data().Units()) {
    const Entity* unit = player.Blueprints()->Get(owned->id());
    if (unit && std::ranges::count(canCreateArmyFromHouses_, GetHouse(unit)) > 0) candidates.push_back(unit);
  }
  dtos::inventory::Army empty = active->Stored();
  for (dtos::inventory::ArmySlot& slot : *empty.mutable_slots()) slot.clear_unitid();
  Army scratch(std::move(empty), &active->Units());
  return std::ranges::all_of(scratch.Slots(), [&](ArmySlot& slot) {
    return std::ranges::any_of(candidates, [&](const Entity* unit) { return slot.TryEquip(unit); });
  });
}

EventData TutorialBehaviourArmyCombination::GetEventData() {
  return std::make_shared<DataChannel>(DataChannel{{DATA_HOUSES, canCreateArmyFromHouses_}});
}

bool ShowRewardedUnitHelp::IsValid() const {
  return RewardPopupTrigger::IsValid() && IsNew && UnitHelpUtils::HasHelp(*Unit);
}

EventData ShowRewardedUnitHelp::GetEventData() { return UnitHelpUtils::GetHelpPopupData(*Unit); }

}  // namespace game
