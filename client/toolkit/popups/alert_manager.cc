#include "client/toolkit/popups/alert_manager.h"

#include <algorithm>
#include <utility>

#include "client/toolkit/profabs/profab.h"
#include "client/toolkit/profabs/text_settings.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/hit_test.h"
#include "engine/canvas/rect_transform.h"
#include "engine/core/clock.h"
#include "engine/scene/hierarchy.h"
#include "engine/scene/instantiate.h"
#include "engine/widgets/button.h"

namespace game {

void Alert::Describe(Fields& fields) {
  fields.Add("title", Title);
  fields.Add("message", Message);
  fields.Add("skipLocalization", SkipLocalization);
}

void AlertManager::Describe(Fields& fields) {
  fields.Add("useRealTime", useRealTime_);
  fields.Add("displayDuration", displayDuration_);
  fields.Add("alertProfab", alertProfab_);
  fields.Add("titleProfabId", titleProfabId_);
  fields.Add("messageProfabId", messageProfabId_);
  fields.Add("Show", &AlertManager::Show);
  fields.Add("ClearCurrent", &AlertManager::ClearCurrent);
  fields.Add("ClearAll", &AlertManager::ClearAll);
}

void AlertManager::Show(const Alert& alert) {
  if (currentAlert_ == alert) {
    hideTime_ = Now() + displayDuration_;
  } else {
    pendingAlert_ = alert;
  }
}

void AlertManager::ClearAll() {
  pendingAlert_.reset();
  ClearCurrent();
}

void AlertManager::OnFrame() {
  // A new display is invisible too, for as long as its clock stands still.
  if (!currentDisplay_ || (currentDisplay_->Alpha() <= 0 && IsFadingOut())) SwitchDisplay();
  if (!currentDisplay_) return;
  const float step = (currentUsesRealTime_ ? Time().UnscaledDeltaTime() : Time().DeltaTime()) / FADE_DURATION;
  currentDisplay_->SetAlpha(std::clamp(currentDisplay_->Alpha() + (IsFadingOut() ? -step : step), 0.0f, 1.0f));
}

double AlertManager::Now() const { return currentUsesRealTime_ ? Time().UnscaledTime() : Time().GameTime(); }

void AlertManager::SwitchDisplay() {
  if (currentDisplay_) currentDisplay_->Owner().DestroyImmediate();
  currentAlert_ = std::exchange(pendingAlert_, std::nullopt);
  if (!currentAlert_) return;
  currentDisplay_ = BuildDisplay(*currentAlert_);
  currentUsesRealTime_ = useRealTime_;
  hideTime_ = Now() + displayDuration_;
}

Ref<CanvasGroup> AlertManager::BuildDisplay(const Alert& alert) {
  const Ref<SceneObject> root = Instantiate(*alertProfab_, &Owner());
  GetRectTransform(*root).FillParent();

  const Ref<Profab> profab = root->GetComponentInChildren<Profab>(Inactive::Include);
  profab->Get<TextProfabSetting>(titleProfabId_)->SetText(alert.Title, alert.SkipLocalization);
  profab->Get<TextProfabSetting>(messageProfabId_)->SetText(alert.Message, alert.SkipLocalization);

  if (!root->GetComponent<Graphic>()) root->AddComponent<RaycastArea>();
  root->GetComponent<Graphic>()->SetRaycastTarget(true);
  RequireComponent<Button>(*root)->Clicked.Subscribe<&AlertManager::ClearCurrent>(this);
  const Ref<CanvasGroup> display = RequireComponent<CanvasGroup>(*root);
  display->SetAlpha(0);
  return display;
}

}  // namespace game
