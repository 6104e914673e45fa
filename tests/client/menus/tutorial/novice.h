#pragma once

#include <chrono>
#include <functional>
#include <set>
#include <string>

#include "client/app/siege_player.h"
#include "client/battle/hud/cards/hud_command_sender.h"
#include "client/battle/runner/game_controller.h"
#include "client/menus/tutorial/behaviours/tooltip_behaviours.h"
#include "client/player/tutorial/tutorial_service.h"
#include "client/toolkit/effects/animation_helpers.h"
#include "engine/canvas/canvas.h"
#include "tests/client/menus/game_user.h"
#include "tests/client/seen_hints.h"

namespace game {

/// Somebody who has never seen the game, and does only what the screen points at.
class Novice : public GameUser {
 public:
  explicit Novice(OnlineGame& game, ClientAppOptions options = {.Drawing = Draws::Never})
      : GameUser(game, std::move(options)), game_(game) {}

  bool HasDone(const std::string& chapter) { return Client.Get<TutorialService>().IsChapterDone(chapter); }

  /// Goes on until the chapter is done. The limit is in seconds of the game.
  void Learn(const std::string& chapter, double limit = 600) {
    const UtcTime end =
        game_.Server.Now() + std::chrono::round<UtcTime::duration>(std::chrono::duration<double>(limit));
    while (!HasDone(chapter)) {
      if (game_.Server.Now() > end) {
        TakePicture("course_stuck");
        throw ScriptedPlayerError(fmt::format("The course is stuck before the end of {}, at: {}", chapter,
                                              fmt::join(Player().ReadScreen(), " | ")));
      }
      DoWhatIsShown();
    }
  }

  void DoWhatIsShown() {
    Client.Use()->Global<GameControllerOptions>().HasThread = false;  // so that a run repeats
    for (const auto& step : CurrentScene().FindComponents<TutorialStep>()) {
      if (!step->IsActiveOnscreen() || !SeenSteps.insert(step->StepID()).second) continue;
      if (StepSeen) return StepSeen(step->StepID());
    }
    try {
      if (PlayBattle() || FollowHint() || GoOn()) return;
    } catch (const ScriptedPlayerError&) {
      // It has moved, or something has come over it.
    }
    Player().Wait(0.3);
  }

  std::set<std::string> SeenSteps;
  /// Is called when a step is on the screen for the first time.
  std::function<void(const std::string& step)> StepSeen;

 private:
  bool PlayBattle() {
    SiegePlayer siege(*Client.Use(), Player());
    if (!siege.Hud() || !siege.Hud()->AcceptsInput()) return false;
    for (const char* hint : {"FirstSiege/Hint", "BombardHint", "AimHint", "PowerHint", "RamHint"}) {
      if (!Player().Sees(fmt::format("{}/Spot/Ring", hint))) continue;
      FollowHand(Player(), hint);
      return true;
    }
    siege.PlayOneMove();
    return true;
  }

  /// A popup may lie over one hint and have another.
  bool FollowHint() {
    for (const auto& hand : CurrentScene().FindComponents<LerpBetween>()) {
      if (!hand->From || !hand->To) continue;
      Player().Wait(1);  // a page may be turning
      const auto locate = [&](const Ref<Transform>& place) {
        return Player().Locate(Ref<SceneObject>(&place->Owner()));
      };
      const Vector2 card = locate(hand->From);
      const Vector2 slot = locate(hand->To);
      Player().Press(card);
      Player().MoveTo(card + Vector2(0, 80));  // upwards first, as the screen says: a flat drag turns the page
      Player().MoveTo(slot);
      Player().Release();
      return true;
    }
    for (const auto& hint : CurrentScene().FindComponents<TutorialBehaviourTooltip>()) {
      const Ref<SceneObject> highlight = hint->HighlightInstance();
      if (!highlight || !highlight->IsActive()) continue;
      const OnScreen target{Ref<SceneObject>(highlight->Parent())};
      if (!LookFor(target, Need::Usable) || !IsSeen(highlight)) continue;
      Player().Tap(target);
      return true;
    }
    return false;
  }

  /// Whether its words and its hand are drawn, and nothing covers them. A client that doesn't draw shows it all.
  bool IsSeen(const Ref<SceneObject>& highlight) {
    if (!Client.Use()->GetScreen().Processor()) return true;
    Player().Wait(0.6);  // it fades in
    const Ref<SceneObject> words =
        highlight ? FindCanvas(*highlight)->RootRect().Owner().FindChild("line_body") : nullptr;
    return words && GetSeenShare(Client.Use(), words) > 0.8 &&
           GetSeenShare(Client.Use(), highlight->FindChild("Hand/Hand")) > 0.3;
  }

  /// Stories, results, rewards and popups say themselves how to go on.
  bool GoOn() {
    for (const char* way : {"TellOn", "Frame/Close"}) {
      if (!LookFor(way, Need::Usable)) continue;
      Player().Tap(way);
      return true;
    }
    if (!Player().Sees("Result/Hint") && !Player().Sees("reveal/Screen")) return false;
    Player().Tap(Vector2(640, 30));
    return true;
  }

  OnlineGame& game_;
};

}  // namespace game
