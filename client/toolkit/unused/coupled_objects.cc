/*
 * Switches other objects on and off, following either a component's own enabled state or a
 * slider's value. Empty references are skipped in both cases.
 */
#include "client/toolkit/unused/coupled_objects.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/assets/codecs.h"
#include "engine/widgets/slider.h"

namespace game {

void ToggleSetActive::Describe(Fields& fields) {
  fields.Add("coupledObject", coupledObject_);
  fields.Add("invert", invert_);
}

void ToggleSetActive::SetCoupledActive(bool isActive) {
  if (coupledObject_) coupledObject_->SetActive(isActive);
}

void HideObjectsOnMaxSliderValue::Describe(Fields& fields) { fields.Add("objectsToHide", objectsToHide_); }

void HideObjectsOnMaxSliderValue::OnStart() {
  slider_ = GetComponentInChildren<Slider>();
  // `OnValueChanged` uses `slider_` without a check, which holds because it is connected only once
  // a slider was found.
  if (slider_) Follow<&HideObjectsOnMaxSliderValue::OnValueChanged>(slider_->ValueChanged);
}

void HideObjectsOnMaxSliderValue::OnValueChanged() {
  const float value = slider_->Value();
  const float max = slider_->Max();
  // The tolerance grows with the numbers: at a maximum of 100 it is 0.0001. The smallest positive
  // float is the floor, because with value and maximum both 0 the test would otherwise be 0 < 0
  // and fail.
  const float tolerance = std::max(1e-6f * std::max(std::abs(value), std::abs(max)), std::numeric_limits<float>::min());
  const bool isAtMax = std::abs(value - max) < tolerance;
  for (const Ref<SceneObject>& object : objectsToHide_) {
    if (object) object->SetActive(!isAtMax);
  }
}

}  // namespace game
