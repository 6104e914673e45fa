// The base of the widgets. All of them have these fields, and none is needed:
//
//     Button:
//       interactable: true
//       targetGraphic: Frame       # what is tinted; otherwise the graphic on its own object
//       colors: {normal: "#FFFFFF", hovered: "#F2F2F2", pressed: "#D6D1D1", disabled: "#8080A1"}
//       tints: true
//       animates: false            # sets the bools Hovered, Pressed and Disabled of its own object's Animator
#pragma once

#include <cstdint>
#include <optional>

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/graphic.h"
#include "engine/input/event_handlers.h"

namespace game {

/// A widget that can be pressed and selected, and that shows it.
class Selectable : public SceneComponent,
                   public IPointerEnterHandler,
                   public IPointerExitHandler,
                   public IPointerDownHandler,
                   public IPointerUpHandler,
                   public ISelectHandler,
                   public IDeselectHandler,
                   public ICanvasGroupListener {
 public:
  /// It is hovered under the mouse, and pressed while the finger that pressed it is over it.
  enum class State { Normal, Hovered, Pressed, Disabled };

  /// They multiply the target graphic's own colour.
  struct Colors {
    void Describe(Fields& fields);

    Color Normal = WHITE;
    Color Hovered{0.95f, 0.95f, 0.95f, 1};
    Color Pressed{0.84f, 0.82f, 0.82f, 1};
    Color Disabled{0.5f, 0.5f, 0.63f, 1};
  };

  void Describe(Fields& fields) override;
  void OnFieldsAnimated() override { RefreshState(); }

  /// Whether its own flag and the canvas groups above it let it be used.
  bool IsInteractable() const;
  bool IsInteractableSelf() const { return isInteractable_; }
  virtual void SetInteractable(bool isInteractable);
  State GetState() const;

  bool IsSelected() const;
  /// Gives it the keys, if it is active, enabled and interactable.
  void Select();

  /// Null if it has none.
  Graphic* TargetGraphic() const;
  const Colors& GetColors() const { return colors_; }
  void SetColors(const Colors& colors);

  // A class that overrides any of the following calls it too.

  void OnPointerEnter(PointerEventData& event) override;
  void OnPointerExit(PointerEventData& event) override;
  /// Selects it.
  void OnPointerDown(PointerEventData& event) override;
  void OnPointerUp(PointerEventData& event) override;
  void OnSelect(BaseEventData&) override {}
  /// Also when it is disabled, or stops being interactable.
  void OnDeselect(BaseEventData&) override {}
  void OnCanvasGroupChanged() override { RefreshState(); }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnParentChanged() override { RefreshState(); }

  /// Whether it is active, enabled and interactable.
  bool IsUsable() const { return IsActiveAndEnabled() && IsInteractable(); }
  /// Whether it is usable, and the event is of the primary button.
  bool Accepts(const PointerEventData& event) const { return event.IsPrimary() && IsUsable(); }
  /// Whether the event is of the finger that is pressing it.
  bool IsPressedBy(const PointerEventData& event) const { return pressingPointer_ == event.PointerId; }
  /// A widget that follows the finger looks pressed wherever that goes.
  virtual bool StaysPressedOutside() const { return false; }

 private:
  void RefreshState();
  void Deselect();
  void SetAnimatorParameters();
  Color StateColor() const;
  void FadeTint(float seconds);
  void OnAnimating();
  void SetTint(Color tint);

  bool isInteractable_ = true;
  Ref<Graphic> targetGraphic_;
  Colors colors_;
  bool tints_ = true;
  bool animates_ = false;

  State shownState_ = State::Normal;
  std::optional<int> pressingPointer_;
  bool isPressInside_ = false;
  bool isUnderMouse_ = false;
  int64_t enabledFrame_ = 0;
  Color tint_ = WHITE;
  float fadeSecondsLeft_ = 0;
};

}  // namespace game
