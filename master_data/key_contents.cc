#include "master_data/key_contents.h"

#include "master_data/campaigns.h"
#include "master_data/reward_keys.h"
#include "simulation/entities/entity_extensions.h"

namespace game {
namespace {

void Add(const std::vector<std::string>& ids, const EntityLibrary& blueprints, KeyUnits* units) {
  for (const std::string& id : ids) {
    const Entity* unit = blueprints.Get(id);
    if (!unit || IsCatalyst(unit)) continue;
    units->Ids.insert(id);
    units->Houses.insert(GetHouse(unit));
  }
}

}  // namespace

bool KeyUnits::CanHold(const Entity& ownedUnit) const {
  return !IsCatalyst(&ownedUnit) && Houses.contains(GetHouse(&ownedUnit));
}

std::vector<KeyUnits> GetKeyUnits(const core::GachaKey& key, const core::CampaignLibrary& campaigns,
                                  const EntityLibrary& blueprints) {
  std::vector<KeyUnits> origins;
  if (IsPvE(key)) {
    KeyUnits& units = origins.emplace_back();
    for (const core::Campaign& campaign : campaigns.pvecampaigns()) {
      if (campaign.id() <= key.campaign()) Add(GetUnlockableUnitIds(Campaign(campaign)), blueprints, &units);
    }
  }
  if (IsPvP(key)) {
    KeyUnits& units = origins.emplace_back();
    for (const core::Arena& arena : campaigns.pvparenas()) {
      if (arena.id() <= key.arena()) Add(GetUnlockableUnitIds(arena), blueprints, &units);
    }
  }
  if (IsEvent(key)) {
    const auto event = GetEventCampaign(campaigns, key.event());
    if (event) Add(GetUnlockableUnitIds(*event), blueprints, &origins.emplace_back());
  }
  return origins;
}

}  // namespace game
