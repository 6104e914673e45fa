#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/assets/wired_event.h"
#include "engine/canvas/rect_transform.h"
#include "engine/input/event_handlers.h"

//     DragHandler:
//       useClone: true               # a copy is dragged, and the object stays
//       endDragBehaviour: Destroy    # or SnapBack; otherwise it stays where it is dropped
//       parentToCanvas: false        # otherwise it is drawn above the rest of its canvas
//       minAngle: 20                 # leaves flatter drags, in degrees, to a list around it
//       beganDragging: [Play]        # also whileDragging and stoppedDragging

namespace game {

class Canvas;
class DragGroup;

/// Lets a finger drag its object over a canvas that covers the screen. Pointers pass through what is dragged, so an
/// `IDropHandler` under the finger gets the drop, before `StoppedDragging` is raised.
class DragHandler final : public SceneComponent, public IBeginDragHandler, public IDragHandler, public IEndDragHandler {
 public:
  enum class EndDragAction { None, SnapBack, Destroy };
  friend constexpr const char* EnumNames(EndDragAction) { return "None SnapBack Destroy"; }
  using DragEvent = WiredEvent<const PointerEventData*>;

  void Describe(Fields& fields) override;

  /// A drag starts and goes on only while all validators agree. Returns false if it was registered already.
  ///
  ///     handler->RegisterValidator<&ArmySlot::CanDrag>(this);      // bool CanDrag(const DragHandler&)
  template <auto Method, class Class>
  bool RegisterValidator(Class* owner) {
    return AddValidator(
        {owner, &methodId_<Method>, [owner](const DragHandler& handler) { return (owner->*Method)(handler); }});
  }
  /// Returns whether it was registered. A validator also ends with its owner.
  template <auto Method>
  bool RemoveValidator(Object* owner) {
    return std::erase(validators_, Validator{owner, &methodId_<Method>, {}}) > 0;
  }

  bool IsDragging() const { return draggingPointer_.has_value(); }
  void AbortDrag() { EndDrag(nullptr); }
  /// What was dragged last: its own object or a copy. Empty once that is destroyed.
  const Ref<RectTransform>& DragTarget() const { return dragTarget_; }

  bool WantsDrag(const PointerEventData& event) const override;
  void OnBeginDrag(PointerEventData& event) override;
  void OnDrag(PointerEventData& event) override;
  void OnEndDrag(PointerEventData& event) override;

  bool UseClone = false;
  EndDragAction EndDragBehaviour = EndDragAction::None;
  /// Where the dragged object was when the drag began, and where it snaps back to.
  Ref<SceneObject> StartParent;
  size_t StartSiblingIndex = 0;

  DragEvent BeganDragging;
  DragEvent WhileDragging;
  /// Its event is null if the drag was aborted or cancelled, or the handler was disabled.
  DragEvent StoppedDragging;

 private:
  struct Validator {
    bool operator==(const Validator& other) const { return Owner == other.Owner && MethodId == other.MethodId; }

    Ref<Object> Owner;
    const char* MethodId;
    std::function<bool(const DragHandler&)> Allows;
  };
  struct Placement {
    Vector2 AnchoredPosition{0};
    Vector3 LocalScale{1};
    Anchors AnchoredTo;
    Vector2 SizeDelta{0};
  };
  /// Only its address is used: each method has its own.
  template <auto Method>
  static inline char methodId_;

  void OnDisabled() override { AbortDrag(); }

  bool AddValidator(Validator validator);
  bool IsAllowed() const;
  /// The point of the canvas under the pointer, in the world.
  Vector3 Translate(Vector2 screenPosition) const;
  RectTransform& MakeClone() const;
  void Lift();
  void SnapBack();
  void EndDrag(const PointerEventData* event);

  bool parentToCanvas_ = true;
  float minAngle_ = 0;
  std::vector<Validator> validators_;

  std::optional<int> draggingPointer_;
  Ref<DragGroup> group_;
  Ref<Canvas> canvas_;
  Ref<RectTransform> dragTarget_;
  Vector3 dragOffset_{0};
  Placement start_;
  /// They let the dragged object catch pointers and take part in layouts again.
  std::vector<std::function<void()>> restorers_;
};

}  // namespace game
