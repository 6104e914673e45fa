#pragma once

#include "engine/scene/scene_component.h"

namespace game {

class DynamicLocalize;

/// Shows the next tip each time that it is enabled. Their terms are "Tips/tip_generic_0" and so on, without gaps.
///
///     TipDisplay: {}    # or {target: Label}
class TipDisplay final : public SceneComponent {
 public:
  static constexpr char TIP_COUNTER_KEY[] = "tipcounter";

  void Describe(Fields& fields) override;
  void DisplayNextTip();

 private:
  void OnEnabled() override { DisplayNextTip(); }

  Ref<DynamicLocalize> target_;
};

}  // namespace game
