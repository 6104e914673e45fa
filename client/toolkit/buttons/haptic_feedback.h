#pragma once

#include "client/toolkit/buttons/button_facade.h"
#include "engine/device/phone_services.h"

namespace game {

constexpr const char* EnumNames(HapticFeedbackKind) {
  return "SelectionChange ImpactLight ImpactMedium ImpactHeavy Success Warning Failure None";
}

namespace HapticFeedback {

/// Asks the device for one short vibration. Not every platform has them.
void Impact(HapticFeedbackKind kind);

}  // namespace HapticFeedback

/// Vibrates when its button is clicked.
///
///     ButtonHapticFeedback: {intensity: ImpactLight}
class ButtonHapticFeedback final : public ButtonFacade {
 public:
  void Describe(Fields& fields) override;
  void ExecuteHapticFeedback() { HapticFeedback::Impact(intensity_); }

 private:
  void OnButtonClick() override;

  HapticFeedbackKind intensity_ = HapticFeedbackKind::SelectionChange;
};

/// Vibrates when a wired event or an animation calls `ExecuteHapticFeedback`.
///
///     HapticFeedbackExecuter: {intensity: Success}
class HapticFeedbackExecuter final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;
  void ExecuteHapticFeedback() { HapticFeedback::Impact(intensity_); }

 private:
  HapticFeedbackKind intensity_ = HapticFeedbackKind::SelectionChange;
};

}  // namespace game
