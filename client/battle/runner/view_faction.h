#pragma once

#include <optional>
#include <string>
#include <vector>

#include "schemas/players.pb.h"
#include "simulation/math/fixed.h"
#include "simulation/sieges/deployment_area.h"

namespace game {

class PlayerFaction;

/// What the view and the HUD know about a player. Unlike the simulation's faction, it can be read at any time.
class IViewFaction {
 public:
  IViewFaction(const IViewFaction&) = delete;
  IViewFaction& operator=(const IViewFaction&) = delete;
  virtual ~IViewFaction() = default;

  const core::ZozizPlayer& PlayerData() const { return player_; }
  /// Also the player's number in all input. It is -1 until the match has started.
  int32_t FactionIdentifier() const { return factionIdentifier_; }
  /// Throws until the match has started.
  const DeploymentArea& DeployArea() const { return deployArea_.value(); }

  // The view copies these from the simulation after every frame.
  Fixed NextUnitDeploymentTime;
  bool HasUnitsInScene = false;
  std::vector<std::string> DeployableUnits;
  Fixed CooldownMultiplier;

 protected:
  explicit IViewFaction(core::ZozizPlayer player) : player_(std::move(player)) {}

  void SetFaction(int32_t factionIdentifier, const DeploymentArea& deployArea);
  void SetArmy(const core::PlayableArmy& army) { *player_.mutable_army() = army; }

 private:
  core::ZozizPlayer player_;
  int32_t factionIdentifier_ = -1;
  std::optional<DeploymentArea> deployArea_;
};

/// A player whom nobody controls, as in a replay.
class StaticViewFaction final : public IViewFaction {
 public:
  explicit StaticViewFaction(const PlayerFaction& faction);
  StaticViewFaction(int32_t factionIdentifier, core::ZozizPlayer playerData, const DeploymentArea& deployArea);
};

}  // namespace game
