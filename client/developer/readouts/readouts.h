// Figures that testers can watch while they play.
#pragma once

#include <vector>

#include "client/flow/screen_parts.h"
#include "engine/scene/scene_component.h"

namespace game {

class Label;

/// Writes the average frame rate of each half second on the label beside it.
///
///     FpsCounter: {}
class FpsCounter final : public SceneComponent {
 private:
  void OnFrame() override;

  float accum_ = 0;  // the sum of the rates of single frames
  int frames_ = 0;
  double elapsed_ = 0;
};

/// Writes the last measured round trip to the game server on the label beside it.
///
///     PingDisplay: {}
class PingDisplay final : public SceneComponent {
 private:
  void OnFrame() override;
};

/// Shows how the running battle's simulation keeps pace. Without a battle it hides its panel.
///
///     SimulationDataDisplay:
///       container: Panel
///       rowTemplate: row.yaml     # has the labels Title and Value
class SimulationDataDisplay final : public SceneComponent, public IDataInteractor {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;
  void OnFrame() override;

  Ref<SceneObject> container_;
  Ref<SceneObject> rowTemplate_;
  std::vector<Ref<Label>> values_;
};

}  // namespace game
