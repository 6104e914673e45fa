// Behaviours that set something off when their step begins.
#pragma once

#include <string>
#include <vector>

#include "client/flow/screen_parts.h"
#include "client/menus/tutorial/scene_object_finders.h"
#include "client/menus/tutorial/tutorial_behaviour_base.h"

namespace game {

class AnimateImageFill;
class TutorialProgress;

/// Plays the first `UIAudio` on the target or below it.
///
///     TutorialBehaviourPlayUIAudio: {target: {object: .}}
class TutorialBehaviourPlayUIAudio final : public TutorialBehaviourBase {
 public:
  void Describe(Fields& fields) override;

 private:
  void ExecuteBehaviour() override;

  SceneObjectTarget target_;
};

///     TutorialBehaviourFireEvent: {eventName: ShowArmy}
class TutorialBehaviourFireEvent final : public TutorialBehaviourBase, public IEventSender {
 public:
  void Describe(Fields& fields) override;

 private:
  void ExecuteBehaviour() override;

  std::string eventName_;
};

///     TutorialBehaviourAnimateImageFill: {target: Bar, startFillAmount: 0, targetFillAmount: 1, animationDuration: 2}
class TutorialBehaviourAnimateImageFill final : public TutorialBehaviourBase {
 public:
  void Describe(Fields& fields) override;

 private:
  void ExecuteBehaviour() override;
  void UndoBehaviour() override;

  Ref<AnimateImageFill> target_;
  float startFillAmount_ = 0;
  float targetFillAmount_ = 1;
  float animationDuration_ = 2;
};

/// Starts or stops the first effect on the target or below it.
///
///     TutorialBehaviourCommandBasicEffect: {target: {object: Sparks}, command: Play}
class TutorialBehaviourCommandBasicEffect final : public TutorialBehaviourBase {
 public:
  enum class EffectCommandType { Play, Stop };
  friend constexpr const char* EnumNames(EffectCommandType) { return "Play Stop"; }

  void Describe(Fields& fields) override;

 private:
  void ExecuteBehaviour() override;

  SceneObjectTarget target_;
  EffectCommandType command_ = EffectCommandType::Play;
};

/// Takes steps off all screens. Without a list, it means all of them, its own too.
///
///     TutorialBehaviourDeactivateSteps: {stepsIdsToDeactivate: [army_open]}
class TutorialBehaviourDeactivateSteps final : public TutorialBehaviourBase {
 public:
  void Describe(Fields& fields) override;

 private:
  void ExecuteBehaviour() override;

  std::vector<std::string> stepsIdsToDeactivate_;
};

/// From now on, only the steps that lead back to the main menu are shown, until the player is there.
///
///     TutorialBehaviourReturnToMain: {}
class TutorialBehaviourReturnToMain final : public TutorialBehaviourBase {
 private:
  void ExecuteBehaviour() override;
};

/// Runs that display's animation while its step is on the screen. Without a chapter, it runs between two amounts.
///
///     TutorialBehaviourSetTutorialProgress: {target: Progress, doneChapterId: upgrade, animationDuration: 1}
///     TutorialBehaviourSetTutorialProgress: {target: Progress, startFillAmount: 0, targetFillAmount: 1}
class TutorialBehaviourSetTutorialProgress final : public TutorialBehaviourBase {
 public:
  void Describe(Fields& fields) override;

 private:
  void ExecuteBehaviour() override;
  void UndoBehaviour() override;

  Ref<TutorialProgress> target_;
  std::string doneChapterId_;
  float animationDuration_ = 1;
  float startFillAmount_ = 0;
  float targetFillAmount_ = 1;
};

}  // namespace game
