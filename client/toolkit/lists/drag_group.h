#pragma once

#include <vector>

#include "engine/scene/scene_component.h"

//     DragGroup: {simultaneousDrags: 1}

namespace game {

/// Limits how many things below it can be dragged at once. While it isn't active and enabled, it allows everything.
class DragGroup final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  /// Returns whether the drag may start. It counts until it is released, or until the participant is destroyed.
  bool RegisterDrag(Object* participant);
  void ReleaseDrag(Object* participant);

  /// Refuses all new drags.
  bool Blocked = false;

 private:
  int simultaneousDrags_ = 1;
  std::vector<Ref<Object>> activeDrags_;
};

}  // namespace game
