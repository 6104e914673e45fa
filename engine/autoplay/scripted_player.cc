/*
 * Turns scripted actions into touch, wheel, text and key events, and runs the client's frames so
 * that it reacts to them. An action first resolves a place to a point, through `LookFor` with the
 * `Need` that fits the action, and throws before anything is posted if that fails. The gestures
 * are then built from `Land`, `Slide` and `Lift`, which keep `fingers_` in step with the posted
 * touches. All waiting and moving goes through `RunFrame`, the one place where the client's time
 * advances. Whatever asks for a current object, such as `Input` or `EventSystem`, needs an
 * `App::Scope` around it.
 */
#include "engine/autoplay/scripted_player.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "base/files.h"
#include "engine/app/app.h"
#include "engine/graphics/rendering.h"
#include "engine/input/event_system.h"
#include "engine/input/input.h"
#include "engine/input/send_event.h"
#include "engine/math/scalars.h"
#include "engine/text/label.h"
#include "engine/widgets/scroll_view.h"

namespace game {
namespace {

/// Longer than the moments from which a finger's speed is taken.
constexpr double REST_BEFORE_LIFTING = 0.15;
// Ends `ScrollTo` even if the object never comes into view, for example because the list keeps
// changing. The last check there then throws.
constexpr int MAX_SCROLL_STROKES = 500;

/// How far a list's content has to move on the screen to bring the object's middle into the viewport's. 0 along an axis
/// on which the object is in view, or the list can't move that way.
Vector2 GetWayIntoView(const ScrollView& list, const SceneObject& object) {
  // Both boxes are in screen pixels, so the difference of their centers is directly the way that a
  // finger has to go.
  const Rect view = GetScreenBox(list.Viewport().Owner()), box = GetScreenBox(object);
  Vector2 way = view.Center() - box.Center();
  for (const Axis axis : {HORIZONTAL, VERTICAL}) {
    // The slack is how far the centers may be apart while the smaller box still lies within the
    // larger one, plus a pixel for rounding. In a viewport 400 high, an object 100 high is in view
    // up to 151 pixels from the middle. One 600 high counts as in view while it fills the
    // viewport, up to 101 pixels.
    const float slack = std::abs(view.Size()[axis] - box.Size()[axis]) / 2 + 1;
    const float position = list.NormalizedPosition(axis);
    // A positive way needs the position to be above 0, and a negative one needs it below 1.
    // Without this, an object near the end of a list, which can't be centered, would be dragged
    // for again and again.
    const bool isAtEnd = way[axis] > 0 ? position <= 1e-5f : position >= 1 - 1e-5f;
    if (!list.Scrolls(axis) || std::abs(way[axis]) <= slack || isAtEnd) way[axis] = 0;
  }
  return way;
}

// One drag that `ScrollTo` makes before it plans anew, as the boxes have changed by then.
struct ListStroke {
  /// None if no list can bring the object any nearer.
  Ref<SceneObject> Viewport;
  Vector2 Way{0};
};

/// The outermost list comes first, because it has to show an inner one before that can be dragged.
ListStroke PlanListStroke(App& app, const SceneObject& object) {
  const App::Scope scope(app);
  ListStroke stroke;
  const SceneObject* wanted = &object;
  // Each list that has to move overwrites the stroke of the one inside it, so the last one, the
  // outermost, wins.
  for (const Ref<ScrollView>& list : object.GetComponentsInParents<ScrollView>()) {
    if (!list->IsActiveAndEnabled() || !list->Content() || !wanted->IsInside(list->Content()->Owner())) continue;
    SceneObject& viewport = list->Viewport().Owner();
    // The exchange happens even if this list needn't move: from here on, the lists further out are
    // asked to show this list's viewport instead of the object.
    const Vector2 way = GetWayIntoView(*list, *std::exchange(wanted, &viewport));
    if (way == Vector2(0)) continue;
    // A stroke covers at most 80% of the viewport, so a long way takes several.
    const Vector2 reach = GetScreenBox(viewport).Size() * 0.8f;
    // The way isn't zero here, which `normalize` relies on. The threshold is added because a
    // finger has to go that far before a drag begins.
    const Vector2 threshold = glm::normalize(way) * EventSystem::Current().DragThreshold();
    // In a viewport 500 high with a threshold of 10, a way of 900 up becomes a stroke of 400 + 10,
    // and the rest is left for the next ones.
    stroke = {&viewport, glm::clamp(way, -reach, reach) + threshold};
  }
  return stroke;
}

}  // namespace

// Keeps a reference to the app, as does the default step, so the app has to outlive the player.
ScriptedPlayer::ScriptedPlayer(App& app, Step step) : app_(app), step_(std::move(step)) {
  if (!step_) step_ = [&app](double seconds) { app.Frame(seconds); };
}

Sighting ScriptedPlayer::Look(const OnScreen& thing, Need need) const {
  const App::Scope scope(app_);
  return LookFor(thing, need);
}

// The parts make one sentence, such as: Can't tap "Fight": it is missing.
Sighting ScriptedPlayer::Require(const OnScreen& thing, Need need, std::string_view verb) const {
  const Sighting sighting = Look(thing, need);
  if (!sighting) throw ScriptedPlayerError(fmt::format("Can't {} {}: {}.", verb, thing.ToString(), sighting.Problem));
  return sighting;
}

// A thing is checked for the whole need, but a bare point only for being on the screen. Whether
// something usable lies under it is up to the caller.
Vector2 ScriptedPlayer::Resolve(const Place& place, Need need, std::string_view verb) const {
  if (const OnScreen* thing = std::get_if<OnScreen>(&place.Where)) return Require(*thing, need, verb).Point;
  const Vector2 point = std::get<Vector2>(place.Where);
  // A finger can slide off the screen, but not land beside it.
  if (need >= Need::Reachable && !Rect::FromMinMax(Vector2(0), app_.GetScreen().Size()).Contains(point)) {
    throw ScriptedPlayerError(fmt::format("Can't {} ({}, {}): it is off screen.", verb, point.x, point.y));
  }
  return point;
}

// Several shown things are a failure to `LookFor`, but here they are an answer: there is at least
// one.
bool ScriptedPlayer::Sees(const OnScreen& thing) const {
  const Sighting sighting = Look(thing, Need::Shown);
  return sighting || sighting.IsAmbiguous;
}

Ref<SceneObject> ScriptedPlayer::Find(const OnScreen& thing) const {
  return Require(thing, Need::Shown, "find").Object;
}

Vector2 ScriptedPlayer::Locate(const OnScreen& thing) const { return Require(thing, Need::Shown, "find").Point; }

std::vector<std::string> ScriptedPlayer::ReadScreen() const {
  const App::Scope scope(app_);
  std::vector<std::string> texts;
  for (const Ref<Label>& label : CurrentScene().FindComponents<Label>()) {
    const std::string text = ReadLabel(*label);
    // Looks for the label's very object rather than its name, so labels that share a name can't be
    // ambiguous.
    if (!text.empty() && LookFor(Ref<SceneObject>(&label->Owner()), Need::Shown)) texts.push_back(text);
  }
  return texts;
}

void ScriptedPlayer::SavePicture(const std::filesystem::path& file) const {
  if (!app_.GetScreen().Processor()) throw ScriptedPlayerError("Can't take a picture: this client doesn't draw.");
  const App::Scope scope(app_);
  ReplaceFile(file, EncodePng(Rendering::Current().TakePicture()));
}

void ScriptedPlayer::Wait(double seconds) {
  // Runs whole frames, so the wait can end a little later than asked.
  for (const double end = Now() + seconds; !IsTimeReached(Now(), end);) RunFrame();
}

void ScriptedPlayer::WaitFor(const OnScreen& thing, double limit) {
  const auto findProblem = [&] {
    const Sighting sighting = Look(thing, Need::Shown);
    // An ambiguous thing is shown more than once, which ends the wait just as in `Sees`.
    // `WaitUntilUsable` goes on waiting instead, because a tap couldn't choose between them.
    return sighting.IsAmbiguous ? "" : sighting.Problem;
  };
  WaitWhile("for " + thing.ToString(), findProblem, limit);
}

void ScriptedPlayer::WaitUntilUsable(const OnScreen& thing, double limit) {
  const auto findProblem = [&] { return Look(thing, Need::Usable).Problem; };
  WaitWhile("to use " + thing.ToString(), findProblem, limit);
}

void ScriptedPlayer::WaitUntilGone(const OnScreen& thing, double limit) {
  const auto findProblem = [&] { return Sees(thing) ? "it is still shown" : ""; };
  WaitWhile("for " + thing.ToString() + " to go", findProblem, limit);
}

void ScriptedPlayer::WaitUntil(std::string_view description, const std::function<bool()>& condition, double limit) {
  const auto findProblem = [&] {
    const App::Scope scope(app_);
    return condition() ? "" : "it didn't happen";
  };
  WaitWhile(fmt::format("until {}", description), findProblem, limit);
}

void ScriptedPlayer::WaitWhile(const std::string& what, const std::function<std::string()>& findProblem, double limit) {
  const double end = Now() + limit;
  // The problem is looked for before the time is checked, so a thing that turns up in the very
  // last frame still counts. The error names the latest problem, not the first.
  for (std::string problem = findProblem(); !problem.empty(); problem = findProblem()) {
    if (IsTimeReached(Now(), end)) throw ScriptedPlayerError(fmt::format("Waited {} s {}: {}.", limit, what, problem));
    RunFrame();
  }
}

void ScriptedPlayer::Hold(const Place& place, double seconds) {
  const int finger = FindFreeFinger();
  Land(finger, Resolve(place, Need::Usable, seconds > 0 ? "hold" : "tap"));
  // The touch gets a frame of its own before the finger lifts, even in a tap of 0 seconds.
  RunFrame();
  Wait(seconds);
  Release(finger);
}

void ScriptedPlayer::Drag(const std::vector<Stroke>& strokes, double seconds) {
  // All places are resolved before the first finger lands. If one fails, no finger is left down,
  // and no place is judged by a screen that already reacts to a touch.
  std::vector<std::pair<Vector2, Vector2>> ways;
  for (const Stroke& stroke : strokes)
    ways.emplace_back(ResolveDragStart(stroke.From), Resolve(stroke.To, Need::Shown, "drag to"));
  Fingers targets;
  for (const auto& [from, to] : ways) {
    // `Land` enters the finger in `fingers_`, so the next turn gets another one: 0, then 1 if none
    // was down.
    const int finger = FindFreeFinger();
    Land(finger, from);
    targets[finger] = to;
  }
  RunFrame();
  Slide(targets, seconds);
  // Frames without movement let the finger's speed run out. At 60 frames per second these are
  // about nine.
  Wait(REST_BEFORE_LIFTING);
  for (const auto& [finger, to] : targets) Lift(finger);
  RunFrame();
}

void ScriptedPlayer::Fling(const Place& from, const Place& to, double seconds) {
  const Vector2 start = ResolveDragStart(from), end = Resolve(to, Need::Shown, "drag to");
  const int finger = FindFreeFinger();
  Land(finger, start);
  RunFrame();
  // Lifting right after the last movement keeps the speed, unlike in `Drag`.
  Slide({{finger, end}}, seconds);
  Release(finger);
}

// A list can be dragged by a disabled button in it, but a disabled slider can't be dragged.
Vector2 ScriptedPlayer::ResolveDragStart(const Place& place) const {
  const OnScreen* thing = std::get_if<OnScreen>(&place.Where);
  if (!thing) return Resolve(place, Need::Reachable, "drag");
  const Sighting sighting = Require(*thing, Need::Reachable, "drag");
  // What matters is the object that would handle the drag, not the one that is touched. If it is a
  // widget itself, it has to be usable, otherwise a point that can be reached is enough.
  const SceneObject* dragged = FindEventReceiver<IDragHandler>(sighting.Object.Get());
  return dragged && dragged->GetComponent<Selectable>() ? Resolve(place, Need::Usable, "drag") : sighting.Point;
}

void ScriptedPlayer::ScrollTo(const OnScreen& thing) {
  // Being visible is enough at first, because the object may still be scrolled out of view.
  const Ref<SceneObject> object = Require(thing, Need::Visible, "scroll to").Object;
  // The object is tested again in every round, as the frames of a stroke may destroy it.
  for (int i = 0; i < MAX_SCROLL_STROKES && object; ++i) {
    const ListStroke stroke = PlanListStroke(app_, *object);
    if (!stroke.Viewport) break;
    const Vector2 from = Resolve(stroke.Viewport, Need::Reachable, "scroll");
    // The end may lie off the screen, which `Resolve` allows for a bare point that is only the
    // target of a drag.
    Drag(from, from + stroke.Way, 0.1);
  }
  // A list that was pulled beyond its end still has to spring back.
  WaitUntil("the lists have stopped", [&] {
    return !object || std::ranges::none_of(object->GetComponentsInParents<ScrollView>(), &ScrollView::IsMoving);
  });
  // Throws if the object is gone, or if the strokes ran out or the lists couldn't bring it into
  // view.
  Require(object, Need::Shown, "scroll to");
}

void ScriptedPlayer::TurnWheel(const Place& place, Vector2 notches) {
  // The mouse has to be over the place before the wheel turns. It leaves again afterwards, so that
  // it doesn't go on hovering there.
  PostTouch(MOUSE_FINGER, TouchPhase::Moved, Resolve(place, Need::Reachable, "turn the wheel over"));
  Post(WheelEvent{notches});
  RunFrame();
  Post(MouseLeftEvent{});
  RunFrame();
}

void ScriptedPlayer::Press(const Place& place, int finger) {
  // A second landing would overwrite the finger's position without a lift in between.
  if (fingers_.contains(finger)) throw ScriptedPlayerError(fmt::format("Finger {} is down already.", finger));
  Land(finger, Resolve(place, Need::Usable, "press"));
  RunFrame();
}

void ScriptedPlayer::MoveTo(const Place& place, double seconds, int finger) {
  Slide({{finger, Resolve(place, Need::Shown, "move to")}}, seconds);
}

void ScriptedPlayer::Release(int finger) {
  Lift(finger);
  RunFrame();
}

void ScriptedPlayer::Type(const std::string& text) {
  // The scope lives until the end of the whole `if`, so the app is current while the caret is
  // asked for.
  if (const App::Scope scope(app_); !Input::Current().TextCaret()) {
    throw ScriptedPlayerError(fmt::format("Can't type \"{}\": no field is taking text.", text));
  }
  Post(TextEvent{text});
  RunFrame();
}

void ScriptedPlayer::PressKey(Key key, KeyModifiers modifiers) {
  Post(KeyEvent{key, KeyAction::Down, modifiers});
  RunFrame();
  Post(KeyEvent{key, KeyAction::Up});
  // The key may have been the one that quits.
  if (app_.IsRunning()) RunFrame();
}

int ScriptedPlayer::FindFreeFinger() const {
  int finger = 0;
  while (fingers_.contains(finger)) ++finger;
  return finger;
}

Vector2 ScriptedPlayer::PositionOf(int finger) const {
  if (!fingers_.contains(finger)) throw ScriptedPlayerError(fmt::format("Finger {} isn't down.", finger));
  return fingers_.at(finger);
}

void ScriptedPlayer::Land(int finger, Vector2 position) {
  fingers_[finger] = position;
  PostTouch(finger, TouchPhase::Began, position);
}

void ScriptedPlayer::Slide(const Fingers& targets, double seconds) {
  // At least one step, so a move of 0 seconds jumps to its target within a single frame. 0.3 s at
  // 1/60 s a frame make 18 steps.
  for (int left = std::max(1, RoundToInt(static_cast<float>(seconds / frameTime_))); left > 0; --left) {
    for (const auto& [finger, target] : targets) {
      // Going 1/left of what remains makes equal steps and ends exactly on the target. From 0 to
      // 90 in three frames: a third of 90 is 30, half of the remaining 60 is 60, then all of it is
      // 90.
      const Vector2 position = glm::mix(PositionOf(finger), target, 1.0f / static_cast<float>(left));
      fingers_[finger] = position;
      PostTouch(finger, TouchPhase::Moved, position);
    }
    RunFrame();
  }
}

void ScriptedPlayer::Lift(int finger) {
  // Has to come before the erasing, because `PositionOf` throws for a finger that isn't down.
  PostTouch(finger, TouchPhase::Ended, PositionOf(finger));
  fingers_.erase(finger);
}

void ScriptedPlayer::PostTouch(int finger, TouchPhase phase, Vector2 position) {
  const Screen& screen = app_.GetScreen();
  // Places are in the pixels of `Screen::Size`, but touches are posted in native ones. With a size
  // of 1280x720 on a native 2560x1440, (100, 50) is posted as (200, 100).
  Post(TouchEvent{finger, phase, position * (Vector2(screen.NativeSize()) / Vector2(screen.Size()))});
}

void ScriptedPlayer::Post(InputEvent event) {
  const App::Scope scope(app_);
  Input::Current().Post(std::move(event));
}

void ScriptedPlayer::RunFrame() {
  if (!app_.IsRunning()) throw ScriptedPlayerError("The client has quit.");
  const double before = Now();
  step_(frameTime_);
  // Every wait compares the clock with an end, so a step that leaves the clock alone would make it
  // loop forever.
  if (Now() == before) throw ScriptedPlayerError("The step let none of the client's time pass.");
}

double ScriptedPlayer::Now() const { return app_.GetClock().RealTime(); }

}  // namespace game
