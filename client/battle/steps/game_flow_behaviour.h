#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/flow/flow_behaviour.h"
#include "schemas/client/flow/battle.pb.h"

namespace dtos::validation {
class MatchRecord;
}

namespace game {

class GameFacade;

namespace core {
class MatchResult;
}

/// Starts the match under `GAME`, pauses it when the player can't play, and reports its end. The army can't be changed
/// once the match runs, so the flow enters this step after the player has chosen one.
///
///     Playing:
///       do: [GameFlowBehaviour]   # the input "Forfeit" gives up
///       on: {Pause: PausePopup, Game-Ended-Win: ..., Game-Ended-Lose: ..., Game-Ended-Draw: ...}
class GameFlowBehaviour final : public FlowBehaviourOf<::GameFlowBehaviour> {
 public:
  enum class GameResultType { Victory = 0, Defeat = 1, Draw = 2 };

  static constexpr const char* FORFEIT = "Forfeit";
  /// Sent for the back key, and in every frame in which the match is paused with no layer above it.
  static constexpr const char* PAUSE = "Pause";
  // One of these is sent once, with the three entries below. The match runs on behind the results.
  static constexpr const char* GAME_ENDED_WIN = "Game-Ended-Win";
  static constexpr const char* GAME_ENDED_LOSE = "Game-Ended-Lose";
  static constexpr const char* GAME_ENDED_DRAW = "Game-Ended-Draw";
  static constexpr DataKey<std::shared_ptr<const dtos::validation::MatchRecord>> RECORD_EVENT_DATA{"record"};
  static constexpr DataKey<std::shared_ptr<const core::MatchResult>> RESULT_EVENT_DATA{"result"};
  static constexpr DataKey<GameResultType> RESULT_TYPE_EVENT_DATA{"resultType"};

  /// Whether the application is in the background, or somebody asks for a pause.
  bool Pause() const;
  /// A request counts until it is released, or the requestor is destroyed.
  void RequestPause(Object* requestor) { pauseRequestors_.emplace_back(requestor); }
  void ReleasePauseRequest(Object* requestor);

  void Initialize() override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;
  void Update(bool active) override;
  void Dispose() override;

 private:
  void StartGame();
  void CheckPause();
  void EndGame(const core::MatchResult& result);

  Ref<GameFacade> game_;
  std::string configVersion_;
  std::vector<Ref<Object>> pauseRequestors_;
  bool paused_ = false;
  bool focus_ = true;
  bool isActive_ = true;
  bool gameEndDetected_ = false;
};

inline constexpr DataKey<Ref<GameFlowBehaviour>> GAME_FLOW{"GameFlow"};

}  // namespace game
