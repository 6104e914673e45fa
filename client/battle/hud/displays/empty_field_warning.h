// Warns a local player who is about to lose because none of their units is on the field.
//
//     EmptyFieldWarning: {warning: EmptyField}   # an inactive object, whose text can contain {SECONDS}
#pragma once

#include "client/battle/hud/hud_component.h"

namespace game {

class DynamicLocalize;
class ObjectiveInactivityInterpolator;

class EmptyFieldWarning final : public HudComponent {
 public:
  /// No card takes that long to recharge, so who goes on playing doesn't see the warning.
  static constexpr int SECONDS_SHOWN = 18;

  void Describe(Fields& fields) override;

 private:
  void OnFrame() override;

  Ref<DynamicLocalize> warning_;
  Ref<ObjectiveInactivityInterpolator> objective_;
};

}  // namespace game
