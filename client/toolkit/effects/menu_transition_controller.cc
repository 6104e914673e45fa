#include "client/toolkit/effects/menu_transition_controller.h"

#include <algorithm>
#include <utility>

#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/math/scalars.h"
#include "engine/scene/scene_object.h"

namespace game {

namespace {

/// The frame that loads a screen is long, and would otherwise skip most of the transition.
constexpr float LONGEST_TRANSITION_STEP = 0.1f;
/// In seconds. A part that never gets ready mustn't keep the screen away.
constexpr float LONGEST_PREPARATION = 2;
/// Longer frames count as this one, because a slow device needs as many of them as a fast one.
constexpr float LONGEST_PREPARATION_STEP = 1 / 60.0f;

struct Preparations {
  /// Whether a screen is being prepared.
  bool AreRunning() {
    std::erase_if(
        Screens, [](const auto& screen) { return !screen || !screen->IsActiveAndEnabled() || !screen->IsPreparing(); });
    return !Screens.empty();
  }

  std::vector<Ref<MenuTransitionController>> Screens;
};

}  // namespace

void MenuTransitionController::Describe(Fields& fields) {
  fields.Add("startDelay", startDelay_);
  fields.Add("targetTransform", targetTransform_);
  fields.Add("transitionPreset", transitionPreset_);
  fields.Add("objectsToDestroyWhenClosing", objectsToDestroyWhenClosing_);
  fields.Add("canvasGroup", canvasGroup_);
  fields.Add("Open", &MenuTransitionController::Open);
  fields.Add("Close", &MenuTransitionController::Close);
}

void MenuTransitionController::OnCreated() {
  if (!canvasGroup_) canvasGroup_ = GetComponent<CanvasGroup>();
  if (!targetTransform_) targetTransform_ = &GetTransform();
  if (!CanPlay() || !IsEnabled()) return;
  // A panel that is made in the middle of a frame is drawn once before it starts.
  canvasGroup_->SetAlpha(Clamp01(transitionPreset_->Begin.GetValuesAtTime(0).Opacity));
  UpdateCanvasGroupProperties();
  const Ref<Canvas> canvas = GetComponent<Canvas>();
  const bool isHidden = canvasGroup_->Alpha() == 0 && canvasGroup_ == GetComponent<CanvasGroup>();
  if (canvas && canvas->IsRoot() && isHidden && startDelay_ == 0) BeginPreparation();
}

void MenuTransitionController::BeginPreparation() {
  isPreparing_ = true;
  GetComponent<Canvas>()->SetPreparing(true);
  App::Current().Global<Preparations>().Screens.push_back(this);
}

void MenuTransitionController::EndPreparation() {
  if (!std::exchange(isPreparing_, false)) return;
  if (const Ref<Canvas> canvas = GetComponent<Canvas>()) canvas->SetPreparing(false);
}

bool MenuTransitionController::IsPrepared() const {
  const Ref<Canvas> canvas = GetComponent<Canvas>();
  return !canvas || !canvas->IsShown() || preparationTime_ >= LONGEST_PREPARATION ||
         (canvas->IsPrepared() && std::ranges::all_of(GetComponentsInChildren<IPreparedPart>(),
                                                      [](const auto& part) { return part->IsPrepared(); }));
}

void MenuTransitionController::OnStart() {
  if (!CanPlay()) return DestroyImmediate();
  initialScale_ = targetTransform_->LocalScale();
  if (state_ == OpenState::Closing) return FinishTransition();
  if (state_ != OpenState::Idle) return;
  if (startDelay_ > 0) {
    delayedOpening_ = CallLater(startDelay_, [this] { Open(); });
  } else {
    Open();
  }
}

void MenuTransitionController::Open() {
  delayedOpening_.Stop();
  for (const auto& raycaster : std::exchange(disabledRaycasters_, {})) {
    if (raycaster) raycaster->SetEnabled(true);
  }
  if (transitionEventListeners_.empty()) {
    transitionEventListeners_ = GetComponentsInChildren<IUITransitionListener>();
    UpdateTransitionEvents();
  }
  UpdateTransitionState(OpenState::Opening);
}

void MenuTransitionController::Close(bool destroyWhenFadedOut) {
  delayedOpening_.Stop();
  EndPreparation();
  for (const auto& raycaster : GetComponentsInChildren<GraphicRaycaster>()) {
    if (!raycaster->IsEnabled()) continue;
    raycaster->SetEnabled(false);
    disabledRaycasters_.push_back(raycaster);
  }
  destroyWhenFadedOut_ = destroyWhenFadedOut;
  if (destroyWhenFadedOut) {
    for (; !objectsToDestroyWhenClosing_.empty(); objectsToDestroyWhenClosing_.pop_back()) {
      if (const Ref<SceneObject>& object = objectsToDestroyWhenClosing_.back()) object->Destroy();
    }
    // Without frames or curves, the fade would never end.
    if (!IsActiveAndEnabled() || !CanPlay()) Owner().Destroy();
  }
  UpdateTransitionState(OpenState::Closing);
}

void MenuTransitionController::AddObjectToDestroyWhenClosing(const Ref<SceneObject>& object) {
  auto& objects = objectsToDestroyWhenClosing_;
  if (std::find(objects.begin(), objects.end(), object) == objects.end()) objects.push_back(object);
}

void MenuTransitionController::UpdateTransition() {
  if (!IsPlayingTransition()) return;
  const bool isOpening = state_ == OpenState::Opening;
  if (!CanPlay() || transitionFactor_ == (isOpening ? 1 : 0)) return FinishTransition();
  if (isPreparing_) {
    preparationTime_ += std::min(Time().UnscaledDeltaTime(), LONGEST_PREPARATION_STEP);
    if (!IsPrepared()) return;
    EndPreparation();
  }
  if (!isOpening && App::Current().Global<Preparations>().AreRunning()) return;

  const TransitionData& data = isOpening ? transitionPreset_->Begin : transitionPreset_->End;
  const float step = std::min(Time().UnscaledDeltaTime(), LONGEST_TRANSITION_STEP) * data.Speed;
  transitionFactor_ = Clamp01(transitionFactor_ + (isOpening ? step : -step));
  const TransitionData::Values values = data.GetValuesAtTime(isOpening ? transitionFactor_ : 1 - transitionFactor_);
  UpdateCanvasGroupProperties();
  canvasGroup_->SetAlpha(Clamp01(values.Opacity));
  if (targetTransform_) targetTransform_->SetLocalScale(initialScale_ * values.Scale);
  UpdateTransitionEvents();
}

void MenuTransitionController::FinishTransition() {
  state_ = state_ == OpenState::Opening ? OpenState::Opened : OpenState::Closed;
  UpdateTransitionEvents();
  if (state_ == OpenState::Closed && destroyWhenFadedOut_) Owner().DestroyImmediate();
}

void MenuTransitionController::UpdateCanvasGroupProperties() {
  canvasGroup_->SetInteractable(true);
  canvasGroup_->SetBlocksRaycasts(transitionFactor_ >= 1);
  canvasGroup_->SetIgnoreParentGroups(true);
}

void MenuTransitionController::UpdateTransitionEvents() {
  for (const auto& listener : transitionEventListeners_) {
    if (listener) listener->OnPlayingUITransition(transitionFactor_, state_);
  }
}

void MenuTransitionController::UpdateTransitionState(OpenState state) {
  state_ = state;
  for (const auto& listener : transitionEventListeners_) {
    if (listener) listener->OnTransitionStateChanged(state);
  }
  UpdateTransitionEvents();
}

}  // namespace game
