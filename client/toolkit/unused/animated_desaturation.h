#pragma once

#include <functional>
#include <vector>

#include "engine/scene/scene_component.h"

//     AnimatedDesaturation: {desaturation: 0.5}
//     AnimatedDesaturation: {findTargetsInChildren: false, manualTargets: [Icon, Price], includeInactiveObjects: false}
//
// An image takes part only with `material: materials/desaturation.yaml`. Labels always do.

namespace game {

/// Greys out graphics, renderers and `IColorizable` effects, from 0 (unchanged) to 1. Clips animate `desaturation`.
/// It finds its targets when it is first applied, so objects that are added later keep their colours.
class AnimatedDesaturation final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;
  void OnFieldsAnimated() override { ApplyDesaturation(); }

  float Desaturation() const { return desaturation_; }
  void SetDesaturation(float amount);
  void ApplyDesaturation();

 private:
  using Effect = std::function<void(float amount)>;

  void OnEnabled() override { ApplyDesaturation(); }

  void AddEffects(const SceneObject& root);

  float desaturation_ = 0;
  bool findTargetsInChildren_ = true;
  bool includeInactiveObjects_ = true;
  std::vector<Ref<SceneObject>> manualTargets_;
  std::vector<Effect> effects_;
  bool initialized_ = false;
};

}  // namespace game
