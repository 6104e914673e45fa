#pragma once

#include <string>
#include <vector>

#include "client/menus/army/army_slots.h"
#include "client/menus/army/unit_library.h"
#include "client/toolkit/lists/drag_handler.h"
#include "server/inventory.h"
#include "simulation/entities/entity_extensions.h"
#include "tests/client/menus/game_user.h"

namespace game {

/// Finds cards and slots on the army screen of a user.
///
///     ArmyBuilder armies(user);
///     armies.Open();
///     user.Player().Drag(armies.Card("wolves"), armies.Slot(2));
class ArmyBuilder {
 public:
  using UnitIds = std::vector<std::string>;

  explicit ArmyBuilder(GameUser& user) : user_(user) {}

  void Open() {
    user_.Tap("MainMenu/Army");
    user_.Player().WaitUntilUsable("Library");
    user_.Player().Wait(0.3);
  }
  void Leave() {
    user_.Player().PressBack();
    user_.Player().WaitUntilUsable("MainMenu/Army");
  }

  /// Throws if the unit isn't on the library's page.
  OnScreen Card(const std::string& unitId) {
    for (const auto& entry : Find<UnitLibraryEntryDisplay>()) {
      if (entry->Owner().IsActive() && entry->Data()->UID() == unitId) return entry->Owner().FindChild("Card");
    }
    throw ScriptedPlayerError("There is no card of " + unitId);
  }
  OnScreen Slot(size_t index) {
    for (const auto& slot : Find<ArmySlotDisplay>()) {
      if (slot->Owner().IsActive() && slot->Data().Index == index) return OnScreen(&slot->Owner());
    }
    throw ScriptedPlayerError(fmt::format("There is no slot {}", index));
  }

  /// The units that the slots show. An empty slot has no id.
  UnitIds Shown() {
    UnitIds ids;
    for (const auto& slot : Find<ArmySlotCollectionDisplay>().at(0)->ElementDisplays()) {
      const Ref<SceneObject> card = slot->Owner().FindChild("Card");
      ids.push_back(card->IsActive() ? card->GetComponent<IDataProvider<Shared<Entity>>>()->Data()->UID() : "");
    }
    return ids;
  }
  /// What the server has in their place.
  UnitIds OnServer(int army) {
    UnitIds ids;
    const server::Account account = user_.Account();
    for (const auto& slot : account.armies(army).slots()) ids.push_back(slot.unitid());
    return ids;
  }

 private:
  template <class Component>
  std::vector<Ref<Component>> Find() {
    user_.Client.Use();
    return CurrentScene().FindComponents<Component>();
  }

  GameUser& user_;
};

/// Gives the account copies of these units, or of all that there are.
inline void GiveUnits(server::Account& account, const BattleData& data, const std::vector<std::string>& ids = {}) {
  for (size_t position = 0; const Entity* unit = data.Blueprints().Next(&position);) {
    const bool isWanted = ids.empty() ? GetDeployAmount(unit) > 0 : std::ranges::count(ids, unit->UID()) > 0;
    if (isWanted) server::AddCopies(account, *unit, 10);
  }
}

}  // namespace game
