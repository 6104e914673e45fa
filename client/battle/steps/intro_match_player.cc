/*
 * Rebuilds a stored match and plays it like a film. StartGame waits for the data channel and loads
 * the replay, whose callback makes the Playback: simulation, recorded input and view together.
 * From then on OnFrame calls Pace, which updates the playback and starts a simulated frame
 * whenever enough real time has gathered. A finished match, a failed load and an exception all
 * lead to EndGame, while Dispose takes the playback down.
 */
#include "client/battle/steps/intro_match_player.h"

#include <algorithm>
#include <deque>

#include "client/battle/runner/game_controller.h"
#include "client/battle/steps/game_documents.h"
#include "client/battle/steps/replay_file.h"
#include "client/battle/view/game_view.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/core/guard.h"
#include "master_data/battle.h"
#include "simulation/match/game_input.h"

namespace game {

/// A recorded match with a view.
class IntroMatchPlayer::Playback final : public Object {
 public:
  // Members are built in the order of their declaration. data_ has to come first, since config_
  // and Build read it.
  Playback(GameData data, const dtos::validation::ValidateGame& replay)
      : data_(std::move(data)),
        config_(data_.Data().game),
        input_(replay.match().input()),
        controller_(Build(replay.match()), App::Current().Global<GameControllerOptions>()) {
    controller_.ExecuteOnModel([&](GameModel& model) {
      const int32_t localPlayer = model.GetPlayerNumber(replay.player());
      std::vector<IViewFaction*> shown;
      for (const core::ZozizPlayer& player : replay.match().players()) {
        // The view gets pointers to these factions. A deque doesn't move its elements when it
        // grows at the end, as a vector would.
        shown.push_back(&factions_.emplace_back(*model.GetPlayerFaction(model.GetPlayerNumber(player.playerid()))));
      }
      view_ = MakeOwned<GameView>(config_, std::move(shown), localPlayer, controller_, data_.Blueprints());
      view_->Paused = false;
      view_->Sync(model, controller_.LastStateDelta());
    });
    controller_.FrameSimulationFinished.Add<&GameView::Sync>(view_.get());
  }

  GameController& Controller() { return controller_; }

  void Update() {
    controller_.Update();
    if (view_) view_->Update();
  }
  void StartNextFrame() { controller_.StartSimulateFrame(GetFrame(input_, controller_.CurrentFrame() + 1)); }
  void Dispose() {
    view_->Dispose();
    view_.reset();
    controller_.Dispose();
  }

 private:
  std::unique_ptr<GameModel> Build(dtos::validation::MatchRecord match) const {
    match.clear_version();  // a stored match is played with whatever data there is today
    return data_.Build(match);
  }

  BattleData data_;
  GameConfig config_;
  core::GameInput input_;
  GameController controller_;
  std::deque<StaticViewFaction> factions_;
  Owned<GameView> view_;
};

IntroMatchPlayer::IntroMatchPlayer() = default;
IntroMatchPlayer::~IntroMatchPlayer() = default;

void IntroMatchPlayer::Describe(Fields& fields) {
  fields.Add("replayFile", replayFile_);
  fields.Add("frameInterval", frameInterval_);
}

Routine IntroMatchPlayer::StartGame() {
  while (!dataChannel_) co_await NextFrame();
  // The callback runs only for a replay that could be read, so an empty playback_ after the wait
  // means failure.
  Routine load = LoadReplay(replayFile_, [&](const dtos::validation::ValidateGame& replay) {
    playback_ = MakeOwned<Playback>(CopyGameDocuments(), replay);
    dataChannel_->Set(GAME_CONTROLLER, &playback_->Controller());
  });
  co_await load;
  if (!playback_) EndGame();
}

void IntroMatchPlayer::OnDisabled() {
  // A load still under way is stopped first, or it could make a playback after this one is gone.
  loading_.Stop();
  Dispose();
}

void IntroMatchPlayer::OnFrame() {
  try {
    if (playback_) Pace();
  } catch (...) {
    LogCurrentException(this, "playing the replay");
    Dispose();
    EndGame();
  }
}

void IntroMatchPlayer::Pace() {
  playback_->Update();
  if (playback_ && playback_->Controller().GameFinished()) EndGame();
  if (!playback_) return;  // the flow has removed this screen

  // The view's clock follows the time scale, and has to take as long for a frame as we do.
  Time().SetTimeScale(std::min(100.0f, static_cast<float>(playback_->Controller().FrameDuration()) / frameInterval_));
  delta_ += Time().UnscaledDeltaTime();
  if (!IsTimeReached(delta_, frameInterval_)) return;
  // With an interval of 0.2, a delta of 0.25 leaves 0.05. After a stall of 1 second, the remaining
  // 0.8 is cut to 0.2, so one more frame follows at once and not four.
  delta_ = std::min(delta_ - frameInterval_, frameInterval_);  // the rest counts, or the film's pace would vary
  playback_->StartNextFrame();
}

void IntroMatchPlayer::EndGame() {
  // Pace can get here again in later frames, as the match stays finished, but the event goes out
  // once.
  if (!std::exchange(ended_, true)) SendEvent(REPLAY_ENDED);
}

void IntroMatchPlayer::Dispose() {
  // Moving the playback out first lets a second call, or one before anything was loaded, return
  // without touching the channel.
  const Owned<Playback> playback = std::move(playback_);
  if (!playback) return;
  dataChannel_->Unset(GAME_CONTROLLER);
  playback->Dispose();
  Time().SetTimeScale(1);
}

}  // namespace game
