#include "client/player/units/player_army.h"

#include <utility>

#include "base/log.h"
#include "client/player/data/player_data_service.h"
#include "simulation/entities/entity_library.h"

namespace game {
namespace {

/// It asks for the service each time, because a screen may keep an army for longer than the service lives.
class LocalUnitDirectory final : public IUnitDirectory {
 public:
  const Entity* GetBlueprint(const std::string& id) const override {
    const EntityLibrary* blueprints = Services::Get<PlayerDataService>().Blueprints();
    if (blueprints) return blueprints->Get(id);
    Log::Error("Trying to access Army Unit while the entity lookup is not available yet.");
    return nullptr;
  }
  bool IsOwned(const std::string& id) const override {
    return Services::Get<PlayerDataService>().Data().GetUnit(id) != nullptr;
  }
};

const LocalUnitDirectory LOCAL_UNITS;

}  // namespace

PlayerArmy::PlayerArmy(dtos::inventory::Army stored) : Army(std::move(stored), &LOCAL_UNITS) {
  for (ArmySlot& slot : Slots()) unitEquipped_.emplace_back(slot.UnitEquipped);
}

}  // namespace game
