// A layout runs for each axis, horizontal first. It measures from the children upwards, and then arranges from the
// parents downwards. So a label knows its width before it is asked for its height.
#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "engine/canvas/rect_transform.h"
#include "engine/core/signal.h"

namespace game {

/// What something asks for along one axis. A negative number leaves the answer to others.
struct LayoutSizes {
  bool operator==(const LayoutSizes&) const = default;

  float Min = -1;
  float Preferred = -1;
  /// Its share of the space that is left over.
  float Flexible = -1;
};

/// A component that asks for space while it is enabled. It calls `MarkLayoutDirty` when its answer changes.
class ILayoutElement {
 public:
  /// Called in each layout, after its children's and before `GetLayoutSizes`. For answers that are worth keeping.
  virtual void Measure(Axis) {}
  virtual LayoutSizes GetLayoutSizes(Axis axis) = 0;
  /// Among the components of an object, the answer with the highest priority counts, and of those the largest.
  virtual int LayoutPriority() const { return 0; }

 protected:
  ~ILayoutElement() = default;
};

/// A component that sets rectangles while it is enabled. It calls `MarkLayoutDirty` when it would set others.
class ILayoutController {
 public:
  virtual void Arrange(Axis axis) = 0;
  /// Otherwise it sets its own object's rectangle, and comes first.
  virtual bool ArrangesChildren() const = 0;

 protected:
  ~ILayoutController() = default;
};

/// The base of the components that only take part in layouts. Its setters mark the layout.
class LayoutComponent : public SceneComponent {
 public:
  void OnFieldsAnimated() override;

 protected:
  template <class T>
  void Change(T& field, const T& value) {
    if (std::exchange(field, value) != value) OnFieldsAnimated();
  }

  // A class that overrides these calls them too.
  void OnEnabled() override { OnFieldsAnimated(); }
  void OnDisabled() override { OnFieldsAnimated(); }
  void OnParentChanged() override { OnFieldsAnimated(); }
};

/// What an object asks for, from all its components. Nothing is negative, and the preferred size is at least the
/// minimum.
LayoutSizes GetLayoutSizes(const SceneMember& member, Axis axis);

/// Has the layout that the object belongs to run again before the next drawing. Costs little if there is none.
void MarkLayoutDirty(const SceneMember& member);
/// The same for a new size. It does nothing while that layout is running, since that has set the size itself.
void MarkLayoutResized(const SceneMember& member);
/// Runs the layout of the object and its children now.
void RebuildLayout(const SceneMember& member);

/// Brings all canvases of an `App` up to date, in every frame before it is drawn.
class CanvasUpdater final : public Object {
 public:
  /// The current `App`'s.
  static CanvasUpdater& Current();
  CanvasUpdater();

  /// Does it now, for code that needs finished rectangles.
  void Update();
  bool HasMarkedLayouts() const { return !marked_.empty(); }
  /// How many layouts have run so far.
  int64_t LayoutCount() const { return layoutCount_; }

  // The stages of an update, in their order. Layouts that are marked in the first two still run in this update.

  Signal<> PreLayout;
  /// Only if a layout has run.
  Signal<> PostLayout;
  Signal<> Meshing;

 private:
  friend void MarkLayoutDirty(const SceneMember& member);
  friend void MarkLayoutResized(const SceneMember& member);
  friend void RebuildLayout(const SceneMember& member);

  /// Returns whether there were any.
  bool RunMarkedLayouts();

  std::vector<Ref<SceneObject>> marked_;
  std::vector<Ref<SceneObject>> running_;
  const SceneObject* currentRoot_ = nullptr;
  int64_t layoutCount_ = 0;
  bool isUpdating_ = false;
};

}  // namespace game
