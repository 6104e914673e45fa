#pragma once

#include <string>

#include "client/toolkit/unit_component_display.h"
#include "simulation/units/name_components.h"

namespace game {

/// Shows a unit's model on a screen, as the only child of its object. The old model stays until the new one is loaded.
class ScreenModelDisplay final : public BaseUnitComponentDisplay<GraphicComponent> {
 public:
  void Clear();

 private:
  bool TryDisplayData(const GraphicComponent& component) override;
  void OnDataChanged() override;
  void OnEnabled() override { LoadIfWanted(); }

  void LoadIfWanted();
  Routine LoadModel();

  std::string wantedGraphic_;  // until it is shown
  RoutineHandle loadingRoutine_;
};

}  // namespace game
