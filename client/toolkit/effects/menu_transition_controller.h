#pragma once

#include <vector>

#include "client/flow/screen_parts.h"
#include "client/toolkit/effects/transition_listener.h"
#include "client/toolkit/effects/transition_preset.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/hit_test.h"
#include "engine/scene/scene_component.h"
#include "engine/scene/transform.h"

//     CanvasGroup: {}
//     MenuTransitionController:
//       transitionPreset: kit/transitions/popup.yaml
//       targetTransform: Frame       # what is scaled; otherwise its own object
//       canvasGroup: Body            # what is faded; otherwise the group beside it
//       startDelay: 0.2

namespace game {

/// On the root of a screen or popup: fades and scales it in when it starts, and out before it is destroyed. The panel
/// takes input only while it is fully open. Transitions ignore the time scale.
///
/// A new screen is first prepared, unseen and over a few frames, so that it opens without a hitch. Until it is ready,
/// all other panels wait with their closing.
class MenuTransitionController final : public SceneComponent, public IUIGraphicsDestructor {
 public:
  void Describe(Fields& fields) override;

  void Open();
  /// A panel that isn't destroyed can be opened again.
  void Close(bool destroyWhenFadedOut);
  void DestroyAfterTransition() override { Close(true); }

  /// The object is destroyed as soon as the panel starts to close for good.
  void AddObjectToDestroyWhenClosing(const Ref<SceneObject>& object);

  bool IsPlayingTransition() const { return state_ == OpenState::Opening || state_ == OpenState::Closing; }
  bool IsOpened() const { return state_ == OpenState::Opened; }
  bool IsPreparing() const { return isPreparing_; }

 private:
  void OnCreated() override;
  void OnDisabled() override { EndPreparation(); }
  void OnStart() override;
  void OnFrame() override { UpdateTransition(); }

  bool CanPlay() const { return canvasGroup_ && transitionPreset_; }
  void BeginPreparation();
  void EndPreparation();
  bool IsPrepared() const;
  void UpdateTransition();
  void FinishTransition();
  void UpdateCanvasGroupProperties();
  void UpdateTransitionEvents();
  void UpdateTransitionState(OpenState state);

  float startDelay_ = 0;
  Ref<Transform> targetTransform_;
  Ref<TransitionPreset> transitionPreset_;
  std::vector<Ref<SceneObject>> objectsToDestroyWhenClosing_;
  Ref<CanvasGroup> canvasGroup_;
  bool isPreparing_ = false;
  float preparationTime_ = 0;

  std::vector<Ref<IUITransitionListener>> transitionEventListeners_;
  std::vector<Ref<GraphicRaycaster>> disabledRaycasters_;
  RoutineHandle delayedOpening_;
  float transitionFactor_ = 0;
  OpenState state_ = OpenState::Idle;
  Vector3 initialScale_{1};
  bool destroyWhenFadedOut_ = true;
};

}  // namespace game
