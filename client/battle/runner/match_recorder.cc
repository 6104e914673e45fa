/*
 * Builds the record of a match by listening to observed frames and, in StopRecording, joining the
 * collected input with the match's identity and players.
 */
#include "client/battle/runner/match_recorder.h"

#include <stdexcept>
#include <utility>

#include "client/battle/runner/game_facade.h"
#include "schemas/campaigns.pb.h"
#include "simulation/match/game_input.h"
#include "simulation/match/game_model.h"

namespace game {

void MatchRecorder::StartRecording(GameFacade& game) {
  game_ = &game;
  game.Controller().FrameSimulationFinished.Add<&MatchRecorder::OnFrameSimulated>(this);
}

dtos::validation::MatchRecord MatchRecorder::StopRecording(const std::string& configVersion) {
  if (!game_) throw std::logic_error("[MatchRecorder] Nothing is being recorded");
  // A null game_ makes a second call throw; gameInput_ is moved into the record below, so there
  // would be nothing left to return.
  GameFacade& game = *std::exchange(game_, nullptr);
  game.Controller().FrameSimulationFinished.Remove<&MatchRecorder::OnFrameSimulated>(this);

  dtos::validation::MatchRecord record;
  record.set_matchid(game.MatchID());
  record.set_version(configVersion);
  record.set_zozizdataid(game.ZozizData().uid());
  record.set_zozizvariationid(game.ZozizVariation());
  record.set_localfaction(game.HumanPlayer().FactionIdentifier());
  for (const auto& player : game.PlayerControllers()) *record.add_players() = player->PlayerData();
  *record.mutable_input() = std::move(gameInput_);
  return record;
}

void MatchRecorder::OnFrameSimulated(GameModel& model, const ObjectStateBuffer&) {
  // This is what the model's input processor accepted, not what was handed to the controller. A
  // frame without input gets no entry, so the frame number is passed along with each one.
  const core::GameInputFrame input = model.InputProcessor()->AcceptedInput();
  if (HasInput(input)) AddFrame(&gameInput_, model.CurrentFrame(), input);
}

}  // namespace game
