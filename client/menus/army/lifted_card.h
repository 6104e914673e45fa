#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/core/routine_scheduler.h"
#include "engine/input/event_handlers.h"

namespace game {

/// Beside the `DragHandler` of a card: a lifted card grows, and leans into the movement. When it is let go it flies
/// back to where it was, unless it is a copy, and whatever it was dropped on has taken it.
///
///     DragHandler: {useClone: true}      # or {endDragBehaviour: SnapBack}
///     LiftedCard: {growth: 1.12, lean: 10}
class LiftedCard final : public SceneComponent, public IInitializePotentialDragHandler {
 public:
  void Describe(Fields& fields) override;

  /// To be called by the handler of its drop.
  void Take() { isTaken_ = true; }
  /// Since it was last lifted.
  bool IsTaken() const { return isTaken_; }

  void OnInitializePotentialDrag(PointerEventData&) override { Land(); }

 private:
  void OnCreated() override;
  void OnDisabled() override { Land(); }
  void OnLateFrame() override;

  void OnLifted();
  void OnReleased();
  Routine FlyHome();
  void Land();
  /// Its pose on the way from its place (0) into the hand (1).
  void Pose(float height);
  /// Puts it at that distance, in pixels, from where it belongs: its slot, or the card that it is a copy of.
  void MoveToHome(Vector3 distance);

  float growth_ = 1.12f;
  float lean_ = 10;  // degrees

  Vector3 restingScale_{1};
  bool isTaken_ = false;
  bool isCopy_ = false;
  Ref<RectTransform> lifted_;  // while it is held or flies
  Vector3 position_{0};
  Vector2 home_{0};  // its anchored position in the slot
  float height_ = 0;
  float angle_ = 0;
  RoutineHandle flight_;
};

}  // namespace game
