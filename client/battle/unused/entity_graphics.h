// Further components for entities' graphics.
#pragma once

#include <vector>

#include "client/battle/previews/area_visualizers.h"
#include "client/battle/view/graphic_parts.h"
#include "engine/scene/scene_component.h"

namespace game {

class Material;
class Renderer;

/// Chooses a material by the faction's number, once. The first is for the faction -1, and the last for all that are
/// left.
///
///     FactionDependentMaterial: {renderer: Flag, materials: [grey.yaml, blue.yaml, red.yaml]}
class FactionDependentMaterial final : public SceneComponent, public IViewItemInteractor {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnFrame() override;

  Ref<Renderer> renderer_;
  std::vector<Ref<Material>> materials_;
};

/// Scales its object by the radius.
///
///     AreaTargetterRadiusScaler: {}
class AreaTargetterRadiusScaler final : public SceneComponent, public IAreaTargetterVisualizer {
 public:
  void SetData(std::span<const std::string>, Fixed radius) override { radius_ = radius; }

 private:
  void OnLateFrame() override;

  Fixed radius_;
};

/// Turns its object with the local player's side.
///
///     DeployAreaRotation: {angleOffset: 180}
class DeployAreaRotation final : public SceneComponent, public IViewItemInteractor {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override;

  float angleOffset_ = 0;
};

}  // namespace game
