/*
 * Decides whether a described thing can be seen, touched or used, and says why not. `LookFor`
 * collects the candidates and passes each through `Inspect`, which runs the checks from visible to
 * usable and stops at the first problem. The checks return the rest of a sentence, or an empty
 * string if all is well, and `Inspect` puts the object's path before it. All of it works on the
 * current app's canvases, screen and event system, so the caller has to make the app current
 * first.
 */
#include "engine/autoplay/sighting.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <vector>

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/masks.h"
#include "engine/canvas/screen_points.h"
#include "engine/graphics/screen.h"
#include "engine/input/event_system.h"
#include "engine/input/send_event.h"
#include "engine/text/label.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/selectable.h"

namespace game {
namespace {

constexpr float MIN_VISIBLE_ALPHA = 0.01f;
constexpr size_t MAX_LISTED_PROBLEMS = 5;

bool HasArea(const Rect& box) { return box.width > 0 && box.height > 0; }

// Boxes that don't overlap give a negative size: 0 to 10 and 20 to 30 give a width of -10.
// `HasArea` tells these apart.
Rect Intersect(const Rect& a, const Rect& b) {
  return Rect::FromMinMax(glm::max(a.Min(), b.Min()), glm::min(a.Max(), b.Max()));
}

bool IsMask(SceneComponent* component) { return AsHandler<RectMask>(component) || AsHandler<Mask>(component); }

/// A transparent image counts, because that is one way to catch touches.
bool IsDrawn(const Ref<Graphic>& graphic) {
  return graphic->IsEnabled() && (graphic->GetColor().a >= MIN_VISIBLE_ALPHA || !graphic.As<Label>());
}

// These return what is wrong with an object, as the rest of a sentence about it, or nothing.

std::string CheckVisible(const SceneObject& object) {
  // Starts at the object itself and goes up, so the message names the nearest inactive one.
  for (const SceneObject* above = &object; above; above = above->Parent()) {
    if (!above->IsActiveSelf()) return fmt::format("is invisible, because \"{}\" is inactive", above->Name());
  }
  const Ref<Canvas> canvas = FindCanvas(object);
  if (!canvas || !FindRectTransform(object)) return "is invisible, because it is no rectangle on a canvas";
  if (!canvas->IsShown()) return "is invisible, because its canvas is disabled";
  if (GetGroupState(object).Alpha < MIN_VISIBLE_ALPHA) return "is invisible, because a canvas group fades it out";
  if (std::ranges::none_of(object.GetComponentsInChildren<Graphic>(), IsDrawn)) {
    return "is invisible, because nothing on or below it is drawn";
  }
  return HasArea(GetScreenBox(object)) ? "" : "is invisible, because it has no size";
}

std::string CheckShown(const SceneObject& object) {
  if (HasArea(GetShownBox(object))) return "";
  // If the plain box does overlap the screen although nothing of it is shown, a mask must have cut
  // it off.
  const Rect box = GetScreenBox(object), screen = Rect::FromMinMax(Vector2(0), CurrentScreen().Size());
  return fmt::format("is off screen at ({:.0f}, {:.0f}){}", box.Center().x, box.Center().y,
                     HasArea(Intersect(box, screen)) ? ", outside its mask" : "");
}

SceneObject* FindPointerReceiver(SceneObject* object) {
  return FindEventReceiver<IPointerDownHandler, IPointerClickHandler, IDragHandler>(object);
}

/// A point at which a finger lands on something that the test accepts: the middle, or else one of a grid.
template <class Test>
std::optional<Vector2> FindPoint(const Rect& box, const Test& accepts) {
  // Tries up to 25 points, the middle first. On a box from 0 to 100 these are 50, 30, 70, 10 and
  // 90 along each axis, so a free gap between them can be missed.
  constexpr float SHARES[] = {0.5f, 0.3f, 0.7f, 0.1f, 0.9f};
  for (const float y : SHARES) {
    for (const float x : SHARES) {
      const Vector2 point = box.Min() + box.Size() * Vector2(x, y);
      SceneObject* hit = EventSystem::Current().FindObjectAt(point);
      if (hit && accepts(hit)) return point;
    }
  }
  return std::nullopt;
}

// The point comes in as the middle of the shown box, and is changed only if a free one is found.
std::string CheckReachable(SceneObject& object, Vector2* point) {
  const SceneObject* receiver = FindPointerReceiver(&object);
  const auto reachesReceiver = [&](SceneObject* hit) { return receiver && FindPointerReceiver(hit) == receiver; };
  const Rect box = GetShownBox(object);
  std::optional<Vector2> free;
  // A panel that handles touches itself is touched beside the widgets on it.
  if (receiver == &object) free = FindPoint(box, reachesReceiver);
  // Anything on or below the object will do here, whichever object handles the touch in the end.
  if (!free) free = FindPoint(box, [&](SceneObject* hit) { return hit->IsInside(object); });
  // A button's caption is reached through the button's frame.
  if (!free) free = FindPoint(box, reachesReceiver);
  if (free) {
    *point = *free;
    return "";
  }

  // The point is still the middle here, so the message names what lies over that.
  const SceneObject* hit = EventSystem::Current().FindObjectAt(*point);
  if (!GetGroupState(object).BlocksRaycasts) return "catches no touches, because a canvas group lets them through";
  // If the hit is the object itself or one above it, nothing covers the object: touches just pass
  // through it.
  if (!hit || object.IsInside(*hit)) return "catches no touches: it needs a raycast target and an enabled raycaster";
  return fmt::format("is covered by \"{}\"", hit->Path());
}

std::string CheckUsable(Vector2 point) {
  // There has to be an object at the point. `CheckReachable` has just found one, and no frame runs
  // in between.
  const SceneObject& hit = *EventSystem::Current().FindObjectAt(point);
  for (const Ref<ScrollView>& list : hit.GetComponentsInParents<ScrollView>()) {
    if (list->IsMoving()) return fmt::format("is in the list \"{}\", which is still moving", list->Owner().Name());
  }
  // Starts from what the finger hits rather than from the object that was asked for, so a caption
  // is judged by the button around it.
  const Ref<Selectable> widget = hit.GetComponentInParents<Selectable>();
  if (!widget || (widget->IsEnabled() && widget->IsInteractable())) return "";
  // The reasons go from the widget's own switch to its surroundings. If it would be interactable
  // by itself, only a group above can be the cause.
  const char* reason = !widget->IsEnabled()           ? "is switched off"
                       : widget->IsInteractableSelf() ? "is in a canvas group that isn't interactable"
                                                      : "isn't interactable";
  return fmt::format("is disabled, because the widget \"{}\" {}", widget->Owner().Name(), reason);
}

Sighting Inspect(SceneObject& object, Need need) {
  Sighting sighting;
  sighting.Object = &object;
  std::string problem = CheckVisible(object);
  // Set even if only visibility is needed. The object may then be out of view, and the point is of
  // no use for a touch.
  if (problem.empty()) sighting.Point = GetShownBox(object).Center();
  if (problem.empty() && need >= Need::Shown) problem = CheckShown(object);
  if (problem.empty() && need >= Need::Reachable) problem = CheckReachable(object, &sighting.Point);
  if (problem.empty() && need >= Need::Usable) problem = CheckUsable(sighting.Point);
  if (!problem.empty()) sighting.Problem = fmt::format("\"{}\" {}", object.Path(), problem);
  return sighting;
}

// Seven details become the first five and "...", which keeps messages about common names short.
Sighting Failure(std::string problem, std::vector<std::string> details = {}, bool isAmbiguous = false) {
  if (details.size() > MAX_LISTED_PROBLEMS) {
    details.resize(MAX_LISTED_PROBLEMS);
    details.emplace_back("...");
  }
  return {nullptr, {}, fmt::format("{}{}", problem, fmt::join(details, "; ")), isAmbiguous};
}

}  // namespace

Sighting LookFor(const OnScreen& thing, Need need) {
  // Comes before anything is measured, so that changes since the last frame are in the boxes.
  CanvasUpdater::Current().Update();
  std::vector<SceneObject*> objects = thing.FindAll();
  if (objects.empty()) return Failure("it is missing");
  if (thing.Index()) {
    // Invisible objects go before the index is applied, so it counts what is left. With two left,
    // index 2 is missing.
    std::erase_if(objects, [](const SceneObject* object) { return !CheckVisible(*object).empty(); });
    if (*thing.Index() >= objects.size()) return Failure(fmt::format("it is missing, there are {}", objects.size()));
    objects = {objects[*thing.Index()]};
  }

  // Two buttons of the same name stay ambiguous, even if one of them is disabled.
  std::vector<SceneObject*> fitting;
  std::vector<std::string> problems, paths;
  for (SceneObject* object : objects) {
    // Usability is left out while choosing. Otherwise the enabled one of two buttons would be
    // picked silently, and which one that is could change from frame to frame.
    if (const Sighting sighting = Inspect(*object, std::min(need, Need::Reachable))) {
      fitting.push_back(object);
      paths.push_back(fmt::format("\"{}\"", object->Path()));
    } else {
      problems.push_back(sighting.Problem);
    }
  }
  if (fitting.empty()) return Failure("", problems);
  if (fitting.size() > 1) return Failure("it is ambiguous between ", paths, true);
  // The full need is checked only now, so a single disabled button is reported as disabled and not
  // as missing.
  return Inspect(*fitting[0], need);
}

Rect GetScreenBox(const SceneObject& object) {
  const RectTransform& transform = GetRectTransform(object);
  const Rect rect = transform.GetRect();
  const Vector2 first = LocalPointToScreenPoint(transform, rect.Min());
  Rect box = Rect::FromMinMax(first, first);
  // All four corners are needed because the rectangle may be rotated: a square with sides of 100,
  // turned by 45 degrees, has a box about 141 wide.
  for (const Vector2 corner : {rect.Max(), Vector2(rect.x, rect.Max().y), Vector2(rect.Max().x, rect.y)}) {
    box = Encapsulate(box, LocalPointToScreenPoint(transform, corner));
  }
  return box;
}

Rect GetShownBox(const SceneObject& object) {
  Rect box = Intersect(GetScreenBox(object), Rect::FromMinMax(Vector2(0), CurrentScreen().Size()));
  // Masks apply only as long as each object on the way up is part of the canvas above it, so a
  // canvas with its own sorting ends the walk. A mask on the object itself doesn't cut its box,
  // since the parents alone are tested.
  for (const SceneObject* inner = &object; inner->Parent() && IsPartOfCanvasAbove(*inner); inner = inner->Parent()) {
    if (std::ranges::any_of(inner->Parent()->Components(), IsMask))
      box = Intersect(box, GetScreenBox(*inner->Parent()));
  }
  return box;
}

}  // namespace game
