#pragma once

#include "engine/scene/scene_component.h"

namespace game {

/// Turns its object about one of its own axes, on game time.
///
///     Spinner: {spinAxis: Z, spinSpeed: 100}      # degrees a second
class Spinner final : public SceneComponent {
 public:
  enum class SpinAxis { X, Y, Z };
  friend constexpr const char* EnumNames(SpinAxis) { return "X Y Z"; }

  void Describe(Fields& fields) override;

 private:
  void OnFrame() override;

  SpinAxis spinAxis_ = SpinAxis::Z;
  float spinSpeed_ = 100;
};

}  // namespace game
