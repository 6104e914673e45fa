#pragma once

#include <memory>
#include <string>

#include "client/flow/screen_parts.h"
#include "engine/scene/scene_component.h"

namespace game {

class GameController;

/// Plays a stored match on a screen, at its own pace, and sends "Replay-Ended" when that is over or can't be played.
///
///     IntroMatchPlayer: {replayFile: intro.json, frameInterval: 0.2}   # real seconds for each simulated frame
class IntroMatchPlayer final : public SceneComponent, public IEventSender, public IDataInteractor {
 public:
  static constexpr const char* REPLAY_ENDED = "Replay-Ended";
  /// Set while it plays. Read it anew in each frame.
  static constexpr DataKey<GameController*> GAME_CONTROLLER{"GameController"};

  IntroMatchPlayer();
  ~IntroMatchPlayer() override;

  void Describe(Fields& fields) override;

 private:
  class Playback;

  void OnEnabled() override { loading_ = Start(StartGame()); }
  void OnDisabled() override;
  void OnFrame() override;

  Routine StartGame();
  void Pace();
  void EndGame();
  void Dispose();

  std::string replayFile_;
  float frameInterval_ = 0.2f;

  RoutineHandle loading_;
  Owned<Playback> playback_;
  float delta_ = 0;  // real seconds since the last frame was started
  bool ended_ = false;
};

}  // namespace game
