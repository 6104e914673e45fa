#pragma once

#include <cstdint>
#include <vector>

namespace game {

class Faction;
class PlayerFaction;

/// Looks up the factions of a match.
class IFactionManager {
 public:
  /// The player factions in id order, then the neutral one.
  virtual const std::vector<Faction*>& AllFactions() const = 0;

  // These return null if there is no such faction.
  virtual Faction* GetFaction(int32_t factionId) const = 0;
  virtual PlayerFaction* GetPlayerFaction(int32_t factionId) const = 0;
};

}  // namespace game
