/*
 * Keeps the view's own copy of a player's number and deployment area. A player in a live match
 * gets them when it starts, a static one in its constructor, so they can be read at once.
 */
#include "client/battle/runner/view_faction.h"

#include "simulation/match/player_faction.h"

namespace game {

void IViewFaction::SetFaction(int32_t factionIdentifier, const DeploymentArea& deployArea) {
  factionIdentifier_ = factionIdentifier;
  deployArea_.emplace(deployArea);
}

StaticViewFaction::StaticViewFaction(const PlayerFaction& faction)
    : StaticViewFaction(faction.Identifier(), faction.PlayerData, faction.DeployArea) {}

StaticViewFaction::StaticViewFaction(int32_t factionIdentifier, core::ZozizPlayer playerData,
                                     const DeploymentArea& deployArea)
    : IViewFaction(std::move(playerData)) {
  SetFaction(factionIdentifier, deployArea);
}

}  // namespace game
