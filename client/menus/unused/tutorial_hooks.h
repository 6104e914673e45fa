// Further hooks that complete a step of the tutorial.
#pragma once

#include <string>

#include "client/battle/effects/basic_effect.h"
#include "client/flow/screen_parts.h"
#include "client/menus/army/unit_library.h"
#include "client/menus/keys/forge_display.h"
#include "client/menus/tutorial/scene_object_finders.h"
#include "client/menus/tutorial/tutorial_hook_base.h"
#include "client/menus/tutorial/tutorial_progress.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/lists/drag_handler.h"
#include "client/toolkit/unused/animate_image_fill.h"
#include "engine/widgets/button.h"

namespace game {

/// Needs a component of some kind on its target or below it.
template <class T>
class TutorialHookWithTarget : public TutorialHookBase {
 public:
  void Describe(Fields& fields) override {
    TutorialHookBase::Describe(fields);
    fields.Add("target", target_);
  }

 protected:
  const Ref<T>& Found() const { return found_; }

  bool AttachHook() override {
    found_ = target_.FindComponent<T>(inactive_);
    return static_cast<bool>(found_);
  }
  void DetachHook() override {
    found_ = nullptr;
    target_.ClearTarget();
  }

  Inactive inactive_ = Inactive::Skip;

 private:
  SceneObjectTarget target_;
  Ref<T> found_;
};

///     TutorialHookAnimateImageFillDone: {target: Bar}
class TutorialHookAnimateImageFillDone final : public TutorialHookWithTarget<AnimateImageFill> {
 private:
  void OnFrame() override {
    if (Found() && Found()->IsFinished) FireHook();
  }
};

/// When the effect doesn't play any more.
///
///     TutorialHookBasicEffectDone: {target: Sparkle}
class TutorialHookBasicEffectDone final : public TutorialHookWithTarget<IBasicEffect> {
 private:
  void OnFrame() override {
    if (Found() && !Found()->IsPlaying()) FireHook();
  }
};

///     TutorialHookButtonClick: {target: MainMenu/Campaign}
class TutorialHookButtonClick final : public TutorialHookWithTarget<Button> {
 private:
  bool AttachHook() override;
  void DetachHook() override;
};

/// When the unit is tapped in the library.
///
///     TutorialHookUnitClicked: {target: Library}
class TutorialHookUnitClicked final : public TutorialHookWithTarget<UnitLibraryEntryDisplay> {
 private:
  bool AttachHook() override;
  void DetachHook() override;
};

///     TutorialHookDragHandler: {target: Hand/raiders, dragType: StartedDragging}
class TutorialHookDragHandler final : public TutorialHookWithTarget<DragHandler> {
 public:
  enum class DragEventType { StartedDragging, Dragging, StoppedDragging };
  friend constexpr const char* EnumNames(DragEventType) { return "StartedDragging Dragging StoppedDragging"; }

  void Describe(Fields& fields) override;

 private:
  bool AttachHook() override;
  void DetachHook() override;
  DragHandler::DragEvent& Event() const;

  DragEventType dragType_ = DragEventType::StartedDragging;
};

/// When the forge's key can be opened.
///
///     TutorialHookKeyCrafted: {target: Forges}
class TutorialHookKeyCrafted final : public TutorialHookWithTarget<ForgeUseState> {
 public:
  // Only the state that a forge shows is active.
  TutorialHookKeyCrafted() { inactive_ = Inactive::Include; }

 private:
  void OnLateFrame() override {
    if (Found() && Found()->IsValid()) FireHook();
  }
};

/// When its own object is destroyed while the step is on the screen, as with a screen that closes.
///
///     TutorialHookCompleteOnDestroy: {}
class TutorialHookCompleteOnDestroy final : public TutorialHookBase {
 private:
  bool AttachHook() override { return true; }
  void OnDestroyed() override;
};

/// When its screen's node gets that event.
///
///     TutorialHookEventReceived: {eventNameToLookFor: Charged}
class TutorialHookEventReceived final : public TutorialHookBase, public IInputReceiver {
 public:
  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;

 private:
  bool AttachHook() override { return true; }

  std::string eventNameToLookFor_;
};

/// When the server has changed forges.
///
///     TutorialHookForgesUpdated: {}
///     TutorialHookForgesUpdated: {forgesEmpty: true}    # only if those that have changed hold no key
class TutorialHookForgesUpdated final : public TutorialHookBase {
 public:
  void Describe(Fields& fields) override;

 private:
  bool AttachHook() override;
  void DetachHook() override;
  void OnForgesUpdated(const LocalPlayerData::ForgeList& forges);

  OptionalValueBool forgesEmpty_;
};

///     TutorialHookMouseUp: {}
class TutorialHookMouseUp final : public TutorialHookBase {
 private:
  bool AttachHook() override { return true; }
  void OnLateFrame() override;
};

/// After some seconds of game time.
///
///     TutorialHookTimePassed: {timeToWait: 3}
class TutorialHookTimePassed final : public TutorialHookBase {
 public:
  void Describe(Fields& fields) override;

 private:
  bool AttachHook() override;
  void DetachHook() override { wait_.Stop(); }

  float timeToWait_ = 0;
  RoutineHandle wait_;
};

/// When that display's animation has ended.
///
///     TutorialHookTutorialProgressAnimated: {target: Progress}
class TutorialHookTutorialProgressAnimated final : public TutorialHookBase {
 public:
  void Describe(Fields& fields) override;

 private:
  bool AttachHook() override { return static_cast<bool>(target_); }
  void OnFrame() override;

  Ref<TutorialProgress> target_;
};

}  // namespace game
