#pragma once

#include "client/toolkit/object_display.h"
#include "engine/math/bezier.h"

namespace game {

/// One stone of a path. Its animator has the bool "Open", which leads to the state "Open". An `AudioSource` beside it
/// plays when a path opens it, higher for each stone, up to an octave.
///
///     ZozizMapPathNode: {}
class ZozizMapPathNode final : public BaseObjectDisplay<bool> {
 public:
  /// Plays its opening. It never closes again.
  Routine UpdateData(bool open) override;

 private:
  void OnDataChanged() override;
};

/// A row of stones along a curve, from one siege on the map to the next.
///
///     ZozizMapPath:
///       pathNode: step.yaml
///       spacing: 40
///       p1: [-532, -84]     # from here
///       c1: [-430, -20]     # with these two control points
///       c2: [-300, -40]
///       p2: [-173, 82]      # to here
class ZozizMapPath final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  /// All at once.
  void SetNodeStates(bool open);
  /// Opens one after another within about a second, and ends when all are open.
  Routine UpdateState(bool open);

 private:
  void OnCreated() override;

  Ref<ZozizMapPathNode> pathNode_;
  float spacing_ = 40;
  Vector2 p1_{0}, p2_{0}, c1_{0}, c2_{0};
  std::vector<Ref<ZozizMapPathNode>> nodes_;
};

}  // namespace game
