//     UISizeToggle: {largeObject: Large, smallObject: Small, minSize: [100, 100]}
#pragma once

#include "engine/math/vectors.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Shows the small object if its rectangle is narrower or lower than the minimum, and otherwise the large one. It
/// decides once and disables itself; enabling it decides anew.
class UISizeToggle final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnEnabled() override { Start(DecideAfterLayout()); }
  Routine DecideAfterLayout();

  Ref<SceneObject> largeObject_;
  Ref<SceneObject> smallObject_;
  Vector2 minSize_{100};
};

}  // namespace game
