#pragma once

#include <set>
#include <span>
#include <string>

#include "client/battle/previews/post_render_drawer.h"
#include "client/battle/view/base_interpolator.h"
#include "client/battle/view/graphic_parts.h"
#include "client/battle/view/visualizer_list.h"
#include "client/battle/view/visualizers.h"
#include "engine/math/color.h"
#include "simulation/combat/area_targetter_component.h"

namespace game {

// On the graphic of an entity that acts on all around it, these show its radius and its targets.

class Material;

class IAreaTargetterVisualizer {
 public:
  /// `targets` are ids.
  virtual void SetData(std::span<const std::string> targets, Fixed radius) = 0;

 protected:
  ~IAreaTargetterVisualizer() = default;
};

class AreaTargetterInterpolator final : public BaseInterpolator<AreaTargetterComponent> {
 public:
  AreaTargetterInterpolator(GameView& view, GameViewItem& viewItem);

 private:
  void SetValue(const AreaTargetterComponent& value) override;

  VisualizerList<IAreaTargetterVisualizer> visualizers_;
};

/// The base of the circles that fade in around an entity.
class FadingCircle : public PostRenderDrawer {
 public:
  void Describe(Fields& fields) override;

 protected:
  void OnFrame() override;
  void DrawCircle(Fixed radius) const;

  float alpha_ = 0;
  float targetAlpha_ = 1;

 private:
  Ref<Material> material_;
  Color color_ = WHITE;
  float alphaFadeSpeed_ = 1;
};

/// Draws the radius, and fades out when the entity is gone. `targetTransform` grows and shrinks with the fade.
///
///     AreaTargetterRadiusVisualizer: {material: aura.yaml, color: "#35E0C2", alphaFadeSpeed: 1, targetTransform: Mist}
class AreaTargetterRadiusVisualizer final : public FadingCircle,
                                            public IAreaTargetterVisualizer,
                                            public IDestroyInteractor {
 public:
  void Describe(Fields& fields) override;
  void SetData(std::span<const std::string>, Fixed radius) override { radius_ = radius; }
  void DestroyStarted() override { targetAlpha_ = 0; }

 private:
  void OnFrame() override;
  void OnPostRender() override { DrawCircle(radius_); }

  Ref<Transform> targetTransform_;
  Fixed radius_;
};

/// Draws the radius within which the unit draws attacks, for as long as it taunts.
///
///     TauntRadiusVisualizer: {material: aura.yaml, color: "#FFC83A", alphaFadeSpeed: 1}
class TauntRadiusVisualizer final : public FadingCircle, public IViewItemInteractor {
 private:
  void OnPostRender() override;
};

/// Leaves an effect at each entity the first time that it is a target. The effect has to remove itself.
///
///     AreaTargetterTargetsVisualizer: {effectTemplate: sparkle.yaml}
class AreaTargetterTargetsVisualizer final : public SceneComponent,
                                             public IAreaTargetterVisualizer,
                                             public IViewItemInteractor {
 public:
  void Describe(Fields& fields) override;
  void SetData(std::span<const std::string> targets, Fixed radius) override;

 private:
  Ref<SceneObject> effectTemplate_;
  std::set<std::string> alreadySpawnedTargets_;
};

}  // namespace game
