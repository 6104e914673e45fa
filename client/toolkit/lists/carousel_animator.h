#pragma once

#include <optional>
#include <vector>

#include "engine/math/vectors.h"
#include "engine/scene/scene_component.h"

//     EvaluatedScale: {}
//     CarouselAnimator: {direction: Horizontal, elements: [., Title]}      # each has an `IAnimatedProperty`

namespace game {

class IAnimatedProperty;

/// Tells animated properties where its object is in the scroll view above it, or without one on the screen.
class CarouselAnimator final : public SceneComponent {
 public:
  enum class Direction { Horizontal, Vertical };
  friend constexpr const char* EnumNames(Direction) { return "Horizontal Vertical"; }

  void Describe(Fields& fields) override;

  /// -1 at the left or bottom edge, 0 in the middle and 1 at the other edge. It isn't clamped.
  Vector2 GetCarouselPosition() const;
  /// Does nothing if that was the last value too.
  void SetValue(float value);

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override { Follow(); }

  void Follow() { SetValue(GetCarouselPosition()[static_cast<int>(direction_)]); }

  Direction direction_ = Direction::Horizontal;
  std::vector<Ref<IAnimatedProperty>> elements_;
  std::optional<float> value_;
};

}  // namespace game
