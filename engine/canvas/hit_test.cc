/*
 * Finds the raycast targets under a screen point. It first ranks the drawn canvases from back to
 * front, then walks each one's objects from parent to child, passing down group state and whether
 * a raycaster is on. Hits gather in the order of drawing and are reversed at the end.
 */
#include "engine/canvas/hit_test.h"

#include <algorithm>
#include <optional>
#include <tuple>

#include "engine/app/app.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/canvas_system.h"
#include "engine/canvas/enabled_components.h"
#include "engine/canvas/masks.h"
#include "engine/canvas/screen_points.h"
#include "engine/graphics/rendering.h"

namespace game {
namespace {

/// A canvas with its place in the order of drawing.
struct RankedCanvas {
  /// Whether it is an overlay, its camera's depth and place among the cameras, its sorting order, and its nearness.
  std::tuple<bool, float, std::ptrdiff_t, int, float> Rank;
  const Canvas* Target;
};

/// Kept in the `App`, so that a hit test allocates nothing.
struct CanvasRanking {
  std::vector<RankedCanvas> Canvases;
};

/// None if it isn't drawn.
std::optional<RankedCanvas> RankCanvas(const Canvas& canvas) {
  if (!canvas.IsSortedOnItsOwn() || !canvas.IsShown()) return std::nullopt;
  // True sorts after false, which puts overlays above all canvases of cameras. Their other camera
  // fields are equal, so only the sorting order decides among them.
  if (canvas.GetMode() == Canvas::Mode::Overlay) return RankedCanvas{{true, 0, 0, canvas.SortingOrder(), 0}, &canvas};
  const Camera* camera = canvas.GetCamera().Get();
  if (!camera || !camera->IsActiveAndEnabled() || !camera->Layers().Contains(canvas.Owner().Layer()))
    return std::nullopt;
  const std::vector<Camera*>& cameras = Rendering::Current().Cameras();
  // The distance is negated in the rank: a canvas at 5 gets -5 and comes after one at 10 with -10,
  // so the nearer one is on top.
  const float distance = camera->WorldToViewportPoint(canvas.Root().GetTransform().Position()).z;
  return RankedCanvas{
      {false, camera->Depth(), std::ranges::find(cameras, camera) - cameras.begin(), canvas.SortingOrder(), -distance},
      &canvas};
}

/// Collects the hits of one canvas, in the order of drawing.
struct HitSearch {
  // The group state and the raycaster flag are passed by value, so what one object changes reaches
  // its descendants but not its siblings.
  void Visit(const SceneObject& object, GroupState groups, bool isRaycasterOn) const {
    if (const CanvasGroup* group = FindEnabled<CanvasGroup>(object)) groups = group->ApplyTo(groups);
    if (const Ref<GraphicRaycaster> raycaster = object.GetComponent<GraphicRaycaster>()) {
      // An object's own raycaster replaces the inherited setting, so a disabled one shuts off its
      // subtree until another turns it on.
      isRaycasterOn = raycaster->IsEnabled();
    }
    const RectTransform* rect = FindRectTransform(object);
    // Run only where the answer matters, as the cheaper flags are tested first. Without a
    // rectangle nothing is hit.
    const auto isInside = [&] { return rect && ContainsScreenPoint(*rect, Point, View); };
    bool hasGraphic = false;
    ForEachEnabled<Graphic>(object, [&](Graphic& graphic, auto) {
      hasGraphic = true;
      if (isRaycasterOn && groups.BlocksRaycasts && graphic.IsRaycastTarget() && isInside()) Hits->push_back(&graphic);
    });
    if (object.Children().empty()) return;
    // A Mask needs an enabled graphic on the same object to count, while a RectMask works alone.
    const bool isMask = FindEnabled<RectMask>(object) || (hasGraphic && FindEnabled<Mask>(object));
    // Outside a mask the whole subtree is skipped. The object's own graphics were tested before
    // this, so its mask doesn't limit them.
    if (isMask && rect && !isInside()) return;
    for (const SceneObject* child : object.Children()) {
      if (IsPartOfCanvasAbove(*child)) Visit(*child, groups, isRaycasterOn);
    }
  }

  Vector2 Point;
  const Camera* View;
  std::vector<Ref<Graphic>>* Hits;
};

}  // namespace

void RaycastCanvases(Vector2 screen, std::vector<Ref<Graphic>>* hits) {
  std::vector<RankedCanvas>& ranking = App::Current().Global<CanvasRanking>().Canvases;
  ranking.clear();
  for (const Canvas* canvas : CanvasSystem::Current().Canvases()) {
    if (const std::optional<RankedCanvas> ranked = RankCanvas(*canvas)) {
      // Equal ranks go behind those already there, which keeps the system's order, where a nested
      // canvas follows the one around it.
      ranking.insert(std::ranges::upper_bound(ranking, ranked->Rank, {}, &RankedCanvas::Rank), *ranked);
    }
  }
  hits->clear();
  for (const RankedCanvas& ranked : ranking) {
    const SceneObject& root = ranked.Target->Owner();
    const Ref<GraphicRaycaster> raycaster = root.GetComponentInParents<GraphicRaycaster>();
    const HitSearch search{screen, ranked.Target->GetCamera().Get(), hits};
    // Starts from the state of the parent, because Visit applies the root's own group itself and
    // would otherwise count it twice.
    search.Visit(root, root.Parent() ? GetGroupState(*root.Parent()) : GroupState(),
                 raycaster && raycaster->IsEnabled());
  }
  std::ranges::reverse(*hits);
}

}  // namespace game
