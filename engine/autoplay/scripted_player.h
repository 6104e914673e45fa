#pragma once

#include <concepts>
#include <filesystem>
#include <functional>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/autoplay/on_screen.h"
#include "engine/autoplay/sighting.h"
#include "engine/input/input_event.h"

namespace game {

class App;

/// Says what a `ScriptedPlayer` couldn't do, and why.
class ScriptedPlayerError : public std::runtime_error {
 public:
  explicit ScriptedPlayerError(const std::string& text) : std::runtime_error("[ScriptedPlayer] " + text) {}
};

/// Plays an `App` as a person would: it looks at the canvases, and acts only by posting events to `Input`. Each action
/// runs the frames that it takes, so it is called between frames. Where a person couldn't do it either, because the
/// thing is missing, ambiguous, invisible, off screen, covered or disabled, it throws a `ScriptedPlayerError`.
///
///     ScriptedPlayer player(app);
///     player.Tap(OnScreen::Text("Fight!"));
///     player.WaitUntilUsable("Hand/Raider");
///     player.Drag("Hand/Raider", Vector2(640, 300));
///
/// All times are seconds of the client's real time.
class ScriptedPlayer {
 public:
  /// Runs one frame of that length: of the player's `App`, and of whatever has to keep up with it.
  using Step = std::function<void(double seconds)>;

  /// A thing, or a point in the pixels of the `Screen`.
  struct Place {
    Place(Vector2 point) : Where(point) {}
    template <std::convertible_to<OnScreen> Thing>
    Place(Thing thing) : Where(std::in_place_type<OnScreen>, std::move(thing)) {}

    std::variant<Vector2, OnScreen> Where;
  };
  struct Stroke {
    Place From;
    Place To;
  };

  static constexpr double DEFAULT_LIMIT = 10;

  /// Without a step, it runs the `App`'s frames itself.
  explicit ScriptedPlayer(App& app, Step step = {});

  void SetFrameTime(double seconds) { frameTime_ = seconds; }

  // Looking. What is behind something else counts as shown.

  /// Whether there is at least one.
  bool Sees(const OnScreen& thing) const;
  Ref<SceneObject> Find(const OnScreen& thing) const;
  /// The middle of what is shown of it.
  Vector2 Locate(const OnScreen& thing) const;
  /// All texts that are shown, without their tags, in the order of the hierarchy.
  std::vector<std::string> ReadScreen() const;
  /// Draws the screen, and saves it as a PNG.
  void SavePicture(const std::filesystem::path& file) const;

  // Waiting. All but the first return at once if there is nothing to wait for, and throw when the limit is reached.

  void Wait(double seconds);
  void WaitFor(const OnScreen& thing, double limit = DEFAULT_LIMIT);
  /// Until it could be tapped.
  void WaitUntilUsable(const OnScreen& thing, double limit = DEFAULT_LIMIT);
  void WaitUntilGone(const OnScreen& thing, double limit = DEFAULT_LIMIT);
  /// The `App` is the current one for the condition. The description completes "waiting until".
  void WaitUntil(std::string_view description, const std::function<bool()>& condition, double limit = DEFAULT_LIMIT);

  // Gestures. They use fingers that aren't down already.

  void Tap(const Place& place) { Hold(place, 0); }
  void Hold(const Place& place, double seconds);
  /// The finger rests before it lifts, so nothing is flung.
  void Drag(const Place& from, const Place& to, double seconds = 0.3) { Drag({{from, to}}, seconds); }
  /// With several fingers at once, as for a pinch.
  void Drag(const std::vector<Stroke>& strokes, double seconds = 0.3);
  /// The finger lifts while it moves.
  void Fling(const Place& from, const Place& to, double seconds = 0.1);
  /// Drags the lists around the thing until it is in view, and waits until they have stopped.
  void ScrollTo(const OnScreen& thing);
  /// With the mouse over that place. See `WheelEvent`.
  void TurnWheel(const Place& place, Vector2 notches);

  // The parts of a gesture, to look at the screen in between. `MOUSE_FINGER` is the mouse.

  void Press(const Place& place, int finger = 0);
  void MoveTo(const Place& place, double seconds = 0.3, int finger = 0);
  void Release(int finger = 0);

  // Keys.

  /// Into the field that has been tapped.
  void Type(const std::string& text);
  void PressKey(Key key, KeyModifiers modifiers = {});
  void PressBack() { PressKey(Key::Escape); }

 private:
  /// The position of each finger.
  using Fingers = std::map<int, Vector2>;

  Sighting Look(const OnScreen& thing, Need need) const;
  /// Throws unless the need is met. The verb is for the message.
  Sighting Require(const OnScreen& thing, Need need, std::string_view verb) const;
  Vector2 Resolve(const Place& place, Need need, std::string_view verb) const;
  Vector2 ResolveDragStart(const Place& place) const;
  /// Until `findProblem` returns nothing.
  void WaitWhile(const std::string& what, const std::function<std::string()>& findProblem, double limit);

  int FindFreeFinger() const;
  Vector2 PositionOf(int finger) const;
  void Land(int finger, Vector2 position);
  void Slide(const Fingers& targets, double seconds);
  void Lift(int finger);
  void PostTouch(int finger, TouchPhase phase, Vector2 position);
  void Post(InputEvent event);
  void RunFrame();
  double Now() const;

  App& app_;
  Step step_;
  double frameTime_ = 1.0 / 60;
  Fingers fingers_;  // those that are down
};

}  // namespace game
