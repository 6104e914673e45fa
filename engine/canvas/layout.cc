/*
 * Runs the layouts that were marked as changed, and raises the signals around them.
 * `MarkLayoutDirty` climbs to the outermost object whose layout includes the member and puts it on
 * a list. `CanvasUpdater::Update` works off that list, and `RebuildLayout` measures and arranges a
 * root on one axis and then on the other. `currentRoot_` tells `MarkLayoutResized` which layout is
 * running, so that the sizes it sets don't mark it again.
 */
#include "engine/canvas/layout.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "base/scope_exit.h"
#include "engine/app/app.h"
#include "engine/canvas/enabled_components.h"

namespace game {
namespace {

/// Layouts that resize each other mark each other again. If they never agree, the rest waits for the next frame.
constexpr int MAX_LAYOUT_ROUNDS = 16;

bool HasLayoutController(const SceneObject& object, bool needsGroup) {
  bool has = false;
  ForEachEnabled<ILayoutController>(
      object, [&](const ILayoutController& controller, auto) { has |= !needsGroup || controller.ArrangesChildren(); });
  return has;
}

// Stops at an object without an enabled group, because its children belong to layouts of their
// own.
void MeasureTree(const SceneObject& object, Axis axis) {
  if (HasLayoutController(object, true)) {
    for (size_t i = 0; i < object.Children().size(); ++i) MeasureTree(*object.Children()[i], axis);
  }
  ForEachEnabled<ILayoutElement>(object, [&](ILayoutElement& element, const SceneComponent* component) {
    Guard(component, "Measure", [&] { element.Measure(axis); });
  });
}

void ArrangeTree(const SceneObject& object, Axis axis) {
  // The controllers of the object's own rectangle go first, since a group divides the size that
  // they set.
  for (const bool arrangesChildren : {false, true}) {
    ForEachEnabled<ILayoutController>(object, [&](ILayoutController& controller, const SceneComponent* component) {
      if (controller.ArrangesChildren() != arrangesChildren) return;
      Guard(component, "Arrange", [&] { controller.Arrange(axis); });
    });
  }
  if (!HasLayoutController(object, true)) return;
  for (size_t i = 0; i < object.Children().size(); ++i) ArrangeTree(*object.Children()[i], axis);
}

int CountAncestors(const Ref<SceneObject>& object) {
  int count = 0;
  for (const SceneObject* above = object ? object->Parent() : nullptr; above; above = above->Parent()) ++count;
  return count;
}

/// The object whose layout includes that member. Null if there is none.
SceneObject* FindLayoutRoot(const SceneMember& member) {
  if (member.Owner().IsTemplate()) return nullptr;
  SceneObject* root = &member.Owner();
  while (root->Parent() && HasLayoutController(*root->Parent(), true)) root = root->Parent();
  // The climb needs groups, but a root may also be an object that only sizes itself.
  return HasLayoutController(*root, false) ? root : nullptr;
}

}  // namespace

void LayoutComponent::OnFieldsAnimated() { MarkLayoutDirty(*this); }

LayoutSizes GetLayoutSizes(const SceneMember& member, Axis axis) {
  struct Answer {
    void Offer(int priority, float value) {
      // Pairs compare by priority first. A preferred 60 at priority 1 beats 128 at priority 0, but
      // -1 is no offer, and then 128 counts. Without any offer the value stays 0.
      if (value >= 0) Best = std::max(Best, {priority, value});
    }
    std::pair<int, float> Best{std::numeric_limits<int>::min(), 0};
  };
  Answer min, preferred, flexible;
  ForEachEnabled<ILayoutElement>(member.Owner(), [&](ILayoutElement& element, auto) {
    const LayoutSizes sizes = element.GetLayoutSizes(axis);
    min.Offer(element.LayoutPriority(), sizes.Min);
    preferred.Offer(element.LayoutPriority(), sizes.Preferred);
    flexible.Offer(element.LayoutPriority(), sizes.Flexible);
  });
  return {min.Best.second, std::max(min.Best.second, preferred.Best.second), flexible.Best.second};
}

void MarkLayoutDirty(const SceneMember& member) {
  SceneObject* root = FindLayoutRoot(member);
  if (!root) return;
  std::vector<Ref<SceneObject>>& marked = CanvasUpdater::Current().marked_;
  if (std::ranges::count(marked, root, &Ref<SceneObject>::Get) == 0) marked.push_back(root);
}

void MarkLayoutResized(const SceneMember& member) {
  const SceneObject* root = FindLayoutRoot(member);
  if (root && root != CanvasUpdater::Current().currentRoot_) MarkLayoutDirty(*root);
}

void RebuildLayout(const SceneMember& member) {
  CanvasUpdater& updater = CanvasUpdater::Current();
  const SceneObject& root = member.Owner();
  // Remembers the outer root, because a layout may be rebuilt from within another.
  const ScopeExit restore([&, outer = std::exchange(updater.currentRoot_, &root)] { updater.currentRoot_ = outer; });
  ++updater.layoutCount_;
  for (const Axis axis : {HORIZONTAL, VERTICAL}) {
    MeasureTree(root, axis);
    ArrangeTree(root, axis);
  }
}

CanvasUpdater& CanvasUpdater::Current() { return App::Current().Global<CanvasUpdater>(); }

CanvasUpdater::CanvasUpdater() { App::Current().LayingOut.Subscribe<&CanvasUpdater::Update>(this); }

void CanvasUpdater::Update() {
  // A handler that calls this during an update gets back at once, and the update in progress goes
  // on.
  if (std::exchange(isUpdating_, true)) return;
  const ScopeExit leave([this] { isUpdating_ = false; });
  PreLayout.RaiseGuarded("PreLayout");
  if (RunMarkedLayouts()) {
    PostLayout.RaiseGuarded("PostLayout");
    // For what the handlers marked. `PostLayout` isn't raised a second time.
    RunMarkedLayouts();
  }
  Meshing.RaiseGuarded("Meshing");
}

bool CanvasUpdater::RunMarkedLayouts() {
  int round = 0;
  for (; round < MAX_LAYOUT_ROUNDS && !marked_.empty(); ++round) {
    // Marks that are made during this round land in the emptied list and wait for the next round.
    running_.swap(marked_);
    // Outer layouts first, since they decide how much room the inner ones have.
    std::ranges::sort(running_, {}, CountAncestors);
    for (const Ref<SceneObject>& root : running_) {
      if (!root) continue;
      // An outer layout may have marked it again in this round. It runs now anyway, so only marks
      // from here on count.
      std::erase(marked_, root);
      // A root that has since become part of another layout runs with that one.
      if (root->Parent() && HasLayoutController(*root->Parent(), true)) {
        MarkLayoutDirty(*root);
      } else {
        RebuildLayout(*root);
      }
    }
    running_.clear();
  }
  return round > 0;
}

}  // namespace game
