#pragma once

// Buttons whose look follows bools of the `Animator` on their object: IsReady, Disabled, Pressed, Highlighted,
// Selected, and for a lockable one Locked. A highlighted button is one that code puts an emphasis on, as a hint does.
//
//     AnimatedButton: {highlighted: true}
//     LockableButton: {}

#include "engine/widgets/button.h"

namespace game {

class IHighlightable {
 public:
  virtual bool Highlighted() const = 0;
  virtual void SetHighlighted(bool isHighlighted) = 0;

 protected:
  ~IHighlightable() = default;
};

class ISelectable {
 public:
  virtual void SetSelected(bool isSelected) = 0;

 protected:
  ~ISelectable() = default;
};

class ILockable {
 public:
  virtual bool GetLocked() const = 0;
  virtual void SetLocked(bool isLocked) = 0;

 protected:
  ~ILockable() = default;
};

class AnimatedButton : public Button, public IHighlightable, public ISelectable {
 public:
  static constexpr char ANIM_READY_KEY[] = "IsReady";
  static constexpr char ANIM_DISABLED_KEY[] = "Disabled";
  static constexpr char ANIM_PRESSED_KEY[] = "Pressed";
  static constexpr char ANIM_HIGHLIGHTED_KEY[] = "Highlighted";
  static constexpr char ANIM_SELECTED_KEY[] = "Selected";

  void Describe(Fields& fields) override;

  void SetReady(bool isReady) { SetAnimatorBool(ANIM_READY_KEY, isReady); }
  /// Also decides whether it is interactable.
  void SetDisabled(bool isDisabled);
  void SetPressed(bool isPressed) { SetAnimatorBool(ANIM_PRESSED_KEY, isPressed); }
  void SetSelected(bool isSelected) override { SetAnimatorBool(ANIM_SELECTED_KEY, isSelected); }
  bool Highlighted() const override { return highlighted_; }
  void SetHighlighted(bool isHighlighted) override;

  void OnPointerDown(PointerEventData& event) override;
  void OnPointerUp(PointerEventData& event) override;
  void OnPointerEnter(PointerEventData& event) override;
  void OnPointerExit(PointerEventData& event) override;

 protected:
  void OnEnabled() override;
  void SetAnimatorBool(const char* name, bool value);

 private:
  bool highlighted_ = false;
};

class LockableButton : public AnimatedButton, public ILockable {
 public:
  static constexpr char ANIM_LOCKED_KEY[] = "Locked";

  bool GetLocked() const override { return locked_; }
  void SetLocked(bool isLocked) override;

 private:
  bool locked_ = false;
};

}  // namespace game
