#include "client/menus/reveal/reward_popup_triggers.h"

#include <utility>

#include "client/menus/reveal/first_catalyst_popup.h"
#include "client/menus/reveal/house_unlocked_popup.h"
#include "client/player/data/player_data_service.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

void RewardPopupTrigger::Trigger(std::function<void()> completionHandler) {
  completionHandler_ = std::move(completionHandler);
  if (!Evaluate()) completionHandler_();
}

bool HouseUnlockedPopupTrigger::IsValid() const {
  const core::House house = GetHouse(Unit.get());
  return RewardPopupTrigger::IsValid() && IsNew && house != core::NoHouse && !AlreadyUnlockedHouses->contains(house);
}

EventData HouseUnlockedPopupTrigger::GetEventData() {
  const core::House house = GetHouse(Unit.get());
  const auto data = std::make_shared<DataChannel>(DataChannel{
      {HouseUnlockedPopup::DATA_OLD_HOUSES, *AlreadyUnlockedHouses},
      {HouseUnlockedPopup::DATA_NEW_HOUSE, house},
  });
  // A second new unit of this house opens no second popup.
  AlreadyUnlockedHouses->insert(house);
  return data;
}

EventData TutorialBehaviourFirstCatalyst::GetEventData() {
  const Shared<dtos::inventory::Unit> owned = Services::Get<PlayerDataService>().Data().GetUnit(Unit->UID());
  return std::make_shared<DataChannel>(DataChannel{{FirstCatalystPopup::DATA_CATALYST_UNIT, owned}});
}

}  // namespace game
