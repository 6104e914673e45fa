#pragma once

#include <string>

#include "schemas/match_validation.pb.h"

namespace game {

class GameFacade;
class GameModel;
struct ObjectStateBuffer;

/// Keeps the input that a match ran with, so that the server can simulate it again.
class MatchRecorder {
 public:
  /// Before the first frame.
  void StartRecording(GameFacade& game);
  /// Once. `configVersion` is what the login said.
  dtos::validation::MatchRecord StopRecording(const std::string& configVersion);

 private:
  void OnFrameSimulated(GameModel& model, const ObjectStateBuffer& state);

  GameFacade* game_ = nullptr;
  core::GameInput gameInput_;
};

}  // namespace game
