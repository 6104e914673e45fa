// Behaviours that change a component of their target while their step is on the screen, and then put back what was
// there. They all have a `target`, and use the first component of the right kind on it or below it. Each of the other
// settings changes something only if it is there:
//
//     TutorialBehaviourSetSceneObjectActive: {target: MainMenu/Store, isActive: false}
//     TutorialBehaviourSetButtonInteractable: {target: MainMenu/Store, interactable: false}
//     TutorialBehaviourSetCanvasGroupSettings: {target: MainMenu/Places, alpha: 0.4, interactable: false}
//     TutorialBehaviourSetImageSettings: {target: Bar/Fill, fillAmount: 1, color: "#FFC83A", alpha: 0.5}
//     TutorialBehaviourSetTextSettings: {target: Title, vertexColor: "#FFC83A"}
//     TutorialBehaviourSetLocalizeTerm: {target: Title, term: army_title}
//     TutorialBehaviourModifyAnimatedButton:
//       target: MainMenu/Store
//       interactable: false
//       animationParameter: {optionIsActive: true, parameterName: Locked, parameterValue: true}
//     TutorialBehaviourModifyHighlightable: {target: MainMenu/Store, highlighted: true}
//     TutorialBehaviourModifyLockable: {target: MainMenu/Store, locked: true}
#pragma once

#include <string>

#include "client/menus/tutorial/scene_object_finders.h"
#include "client/menus/tutorial/tutorial_behaviour_base.h"
#include "client/toolkit/buttons/animated_button.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/text/label.h"
#include "engine/widgets/button.h"

namespace game {

class Animator;

/// Remembers which component it has changed, so that it never puts anything back that it hasn't changed.
template <class T>
class TutorialBehaviourChanging : public TutorialBehaviourBase {
 public:
  void Describe(Fields& fields) override {
    TutorialBehaviourBase::Describe(fields);
    fields.Add("target", target_);
  }

 protected:
  virtual void Change(T& component) = 0;
  virtual void PutBack(T& component) = 0;

  SceneObjectTarget target_;

 private:
  void ExecuteBehaviour() final {
    target_.ClearTarget();
    changed_ = target_.FindComponent<T>();
    if (changed_) Change(*changed_);
  }
  void UndoBehaviour() final {
    if (const Ref<T> changed = std::exchange(changed_, nullptr)) PutBack(*changed);
  }

  Ref<T> changed_;
};

class TutorialBehaviourSetSceneObjectActive final : public TutorialBehaviourBase {
 public:
  void Describe(Fields& fields) override;

 private:
  void ExecuteBehaviour() override;
  void UndoBehaviour() override;

  SceneObjectTarget target_;
  OptionalValueBool isActive_;
  Ref<SceneObject> changed_;
};

class TutorialBehaviourSetButtonInteractable final : public TutorialBehaviourChanging<Button> {
 public:
  void Describe(Fields& fields) override;

 private:
  void Change(Button& button) override;
  void PutBack(Button& button) override;

  OptionalValueBool interactable_;
};

class TutorialBehaviourSetCanvasGroupSettings final : public TutorialBehaviourChanging<CanvasGroup> {
 public:
  void Describe(Fields& fields) override;

 private:
  void Change(CanvasGroup& group) override;
  void PutBack(CanvasGroup& group) override;

  OptionalValueFloat alpha_;
  OptionalValueBool interactable_;
};

/// The colour leaves the image's alpha as it is.
class TutorialBehaviourSetImageSettings final : public TutorialBehaviourChanging<Image> {
 public:
  void Describe(Fields& fields) override;

 private:
  void Change(Image& image) override;
  void PutBack(Image& image) override;

  OptionalValueFloat fillAmount_;
  OptionalValueColor color_;
  OptionalValueFloat alpha_;
};

class TutorialBehaviourSetTextSettings final : public TutorialBehaviourChanging<Label> {
 public:
  void Describe(Fields& fields) override;

 private:
  void Change(Label& label) override;
  void PutBack(Label& label) override;

  OptionalValueColor vertexColor_;
};

class TutorialBehaviourSetLocalizeTerm final : public TutorialBehaviourChanging<DynamicLocalize> {
 public:
  void Describe(Fields& fields) override;

 private:
  void Change(DynamicLocalize& text) override;
  void PutBack(DynamicLocalize& text) override;

  Term term_;
  std::string originalTerm_;
};

/// Also sets a bool of the first animator.
class TutorialBehaviourModifyAnimatedButton final : public TutorialBehaviourChanging<Button> {
 public:
  struct AnimationParameter {
    void Describe(Fields& fields);

    bool OptionIsActive = false;
    std::string ParameterName;
    bool ParameterValue = false;
  };

  void Describe(Fields& fields) override;

 private:
  void Change(Button& button) override;
  void PutBack(Button& button) override;

  OptionalValueBool interactable_;
  AnimationParameter animationParameter_;
  Ref<Animator> animator_;
  bool originalParameter_ = false;
};

class TutorialBehaviourModifyHighlightable final : public TutorialBehaviourChanging<IHighlightable> {
 public:
  void Describe(Fields& fields) override;

 private:
  void Change(IHighlightable& highlightable) override;
  void PutBack(IHighlightable& highlightable) override;

  OptionalValueBool highlighted_;
};

class TutorialBehaviourModifyLockable final : public TutorialBehaviourChanging<ILockable> {
 public:
  void Describe(Fields& fields) override;

 private:
  void Change(ILockable& lockable) override;
  void PutBack(ILockable& lockable) override;

  OptionalValueBool locked_;
};

}  // namespace game
