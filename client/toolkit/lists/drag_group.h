#pragma once

#include <vector>

#include "engine/assets/wired_event.h"
#include "engine/scene/scene_component.h"

//     DragGroup: {simultaneousDrags: 1, refused: [Lock.Rattle]}

namespace game {

/// Limits how many things below it can be dragged at once. While it isn't active and enabled, it allows everything.
class DragGroup final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  /// Returns whether the drag may start. It counts until it is released, or until the participant is destroyed.
  bool RegisterDrag(Object* participant);
  void ReleaseDrag(Object* participant);

  /// Refuses all new drags, and raises `Refused` for each.
  bool Blocked = false;
  WiredEvent<> Refused;

 private:
  int simultaneousDrags_ = 1;
  std::vector<Ref<Object>> activeDrags_;
};

}  // namespace game
