//     ToggleGroup: {allowSwitchOff: false}
#pragma once

#include <vector>

#include "engine/scene/scene_component.h"

namespace game {

class Toggle;

/// While it is enabled, at most one of the toggles that name it is on, whether they are active or not. It switches none
/// on by itself.
class ToggleGroup final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  /// Whether the toggle that is on can be switched off without switching another on.
  bool AllowsSwitchOff() const { return allowsSwitchOff_; }
  void SetAllowsSwitchOff(bool allows) { allowsSwitchOff_ = allows; }
  /// Null if none is on.
  Toggle* FindToggleThatIsOn(const Toggle* except = nullptr) const;

 private:
  friend class Toggle;

  void Add(Toggle* toggle);
  void Remove(const Toggle* toggle);
  void SwitchOffOthers(const Toggle& chosen);

  bool allowsSwitchOff_ = false;
  std::vector<Ref<Toggle>> toggles_;
};

}  // namespace game
