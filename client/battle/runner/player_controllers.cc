/*
 * Gathers the commands of players on this device until they are fetched for the simulation, and
 * lets the human player's army be replaced before the first frame. Each flush stamps the gathered
 * commands with the faction's number, so `StartGame` has to come first: until then the number is
 * -1.
 */
#include "client/battle/runner/player_controllers.h"

#include <fmt/format.h>

#include <stdexcept>
#include <utility>

#include "client/battle/runner/game_controller.h"
#include "simulation/match/game_input.h"
#include "simulation/match/game_model.h"

namespace game {

void IPlayerController::StartGame(int32_t factionIdentifier, const DeploymentArea& deployArea,
                                  const IReadOnlyEntitySet&, GameController&) {
  SetFaction(factionIdentifier, deployArea);
}

void LocalPlayerController::RecordCommand(const GameCommand& command) {
  AddCommand(&inputFrame_, command);
  // Raised once the command is stored, so a listener that flushes already gets it.
  CommandRecorded.Raise(command);
}

core::PlayerInputFrame LocalPlayerController::FlushInputs() {
  inputFrame_.set_playernumber(FactionIdentifier());
  // Leaves an empty input frame behind, so no command is handed out twice.
  return std::exchange(inputFrame_, {});
}

void HumanPlayerController::StartGame(int32_t factionIdentifier, const DeploymentArea& deployArea,
                                      const IReadOnlyEntitySet& entityLookup, GameController& game) {
  LocalPlayerController::StartGame(factionIdentifier, deployArea, entityLookup, game);
  game_ = &game;
}

void HumanPlayerController::UpdateArmy(const core::PlayableArmy& newArmy) {
  if (!game_) throw std::logic_error("[HumanPlayerController] Unable to update the army when the game hasn't started");
  if (game_->CurrentFrame() >= 0) {
    throw std::logic_error("[HumanPlayerController] Unable to update the army after the first frame");
  }
  game_->ExecuteOnModel([&](GameModel& model) {
    PlayerFaction* faction = model.GetPlayerFaction(FactionIdentifier());
    if (!faction) {
      throw std::logic_error(
          fmt::format("[HumanPlayerController] No PlayerFaction with identifier: {}", FactionIdentifier()));
    }
    faction->LoadArmy(newArmy);
  });
  // `PlayerData` reads the view's own copy, which would otherwise still show the old army.
  SetArmy(newArmy);
}

}  // namespace game
