// Components that show and hide other objects.
#pragma once

#include <vector>

#include "engine/scene/scene_component.h"

namespace game {

class Slider;

/// Keeps another object active while this component is enabled, or with `invert` while it isn't.
///
///     ToggleSetActive: {coupledObject: Hint, invert: true}
class ToggleSetActive final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnEnabled() override { SetCoupledActive(!invert_); }
  void OnDisabled() override { SetCoupledActive(invert_); }
  void SetCoupledActive(bool isActive);

  Ref<SceneObject> coupledObject_;
  bool invert_ = false;
};

/// Hides objects while the slider on or below its object is at its maximum.
///
///     HideObjectsOnMaxSliderValue: {objectsToHide: [More]}
class HideObjectsOnMaxSliderValue final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override;
  void OnValueChanged();

  std::vector<Ref<SceneObject>> objectsToHide_;
  Ref<Slider> slider_;
};

}  // namespace game
