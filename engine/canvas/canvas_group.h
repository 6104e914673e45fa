#pragma once

#include "engine/scene/scene_component.h"

namespace game {

/// What all groups on and above an object add up to.
struct GroupState {
  bool operator==(const GroupState&) const = default;

  float Alpha = 1;
  bool IsInteractable = true;
  bool BlocksRaycasts = true;
};

GroupState GetGroupState(const SceneMember& member);

/// A component that wants to know when `GetGroupState(*this).IsInteractable` may have changed because a group did. It
/// is told only while it is enabled, and has to look for itself in `OnEnabled` and `OnParentChanged`.
class ICanvasGroupListener {
 public:
  virtual void OnCanvasGroupChanged() = 0;

 protected:
  ~ICanvasGroupListener() = default;
};

/// Fades or switches off its object and all below it, while it is enabled. Fading makes no mesh again.
///
///     CanvasGroup: {alpha: 0.5, interactable: false, blocksRaycasts: false, ignoreParentGroups: true}
class CanvasGroup final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;
  void OnFieldsAnimated() override { NotifyListeners(); }

  /// At 0 nothing is drawn, but pointers are still caught.
  float Alpha() const { return own_.Alpha; }
  void SetAlpha(float alpha) { own_.Alpha = alpha; }
  /// Whether widgets respond.
  bool IsInteractable() const { return own_.IsInteractable; }
  void SetInteractable(bool isInteractable);
  /// Otherwise pointers pass through.
  bool BlocksRaycasts() const { return own_.BlocksRaycasts; }
  void SetBlocksRaycasts(bool blocks) { own_.BlocksRaycasts = blocks; }
  void SetIgnoreParentGroups(bool ignores);

  /// The state of its object, given that of the object's parent.
  GroupState ApplyTo(GroupState above) const;

 private:
  /// What it does to widgets.
  enum class Effect { None, Allows, Forbids };

  void OnEnabled() override;
  void OnDisabled() override;

  /// Does nothing if its effect is the one that they know.
  void NotifyListeners();

  GroupState own_;
  bool ignoresParents_ = false;
  Effect knownEffect_ = Effect::None;
};

}  // namespace game
