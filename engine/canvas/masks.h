// Masks hide parts of the graphics below their object. Pointers reach those graphics only inside the mask's rectangle.
// Neither kind reaches into a nested canvas that has its own sorting order.
#pragma once

#include "engine/scene/scene_component.h"

namespace game {

/// Clips to its rectangle. It costs no draw call, and what lies outside isn't drawn at all.
///
///     RectMask: {}
class RectMask final : public SceneComponent {
 private:
  void OnEnabled() override;
  void OnDisabled() override;
};

/// Clips to where the texture of the graphic beside it is at least half opaque. Its edge is hard. It costs up to four
/// draw calls, and needs a target with a depth buffer. Without an enabled graphic it does nothing.
///
///     Image: {sprite: ui/shapes/circle.svg}
///     Mask: {showGraphic: false}
class Mask final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;
  void OnFieldsAnimated() override;

  bool ShowsGraphic() const { return showsGraphic_; }
  void SetShowGraphic(bool shows);

 private:
  void OnEnabled() override;
  void OnDisabled() override;

  bool showsGraphic_ = true;
};

}  // namespace game
