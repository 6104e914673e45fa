// Which units a key can hold. Its dialog announces what the server draws from, so both ask here.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "schemas/campaigns.pb.h"
#include "schemas/reward_keys.pb.h"
#include "schemas/units.pb.h"
#include "simulation/entities/entity_library.h"

namespace game {

/// The units that are won in a campaign or arena and in those before it.
struct KeyUnits {
  std::set<std::string> Ids;
  /// Their houses. The key also holds copies of the units of these houses that the player has already.
  std::set<core::House> Houses;

  /// For the unit of a player who owns it.
  bool CanHold(const Entity& ownedUnit) const;
};

/// One entry for each place that the key comes from. Only a free key has two, a campaign and an arena; the server
/// decides between them when the key is opened.
std::vector<KeyUnits> GetKeyUnits(const core::GachaKey& key, const core::CampaignLibrary& campaigns,
                                  const EntityLibrary& blueprints);

}  // namespace game
