#pragma once

#include <vector>

#include "client/battle/view/graphic_parts.h"
#include "client/battle/view/visualizers.h"
#include "engine/animation/curve.h"
#include "engine/math/color.h"
#include "engine/scene/scene_component.h"

namespace game {

class ModelRenderer;
class Renderer;

/// The ghost of a unit that is about to be deployed: a model on a pedestal for each member of its squad. It is grey
/// while a deployment would have to wait for the cooldown. It stands on the root of a preview's graphic.
///
///     DeploymentGraphics:
///       modelInstance: Ghost           # has a ModelRenderer; one without a model takes that of the unit's graphic
///       pedestalTemplate: pedestal.yaml
///       pedestalScale: 1.5             # times the radius of one member
///       ghostDeployColor: "#808080C0"
///       deployReadyColor: "#FFFFFFE0"
///       materializeCurve: [[0, 0], [0.05, 1], [1, 0]]   # its glow, from the deployment to the spawn
class DeploymentGraphics final : public SceneComponent, public IPreviewVisualizer, public ICommandPreviewer {
 public:
  void Describe(Fields& fields) override;

  const Ref<SceneObject>& ModelInstance() const { return modelInstance_; }

  void DeployStarted() override {}
  void PreviewCommand(const GameCommand& command) override;

 private:
  void OnStart() override { Start(ShowGhosts()); }

  Routine ShowGhosts();
  void BuildModels();
  void Tint(Color color);
  void SpawnCommandReceived();
  float GetInputDelay() const;

  Color ghostDeployColor_{0.5f, 0.5f, 0.5f, 1};
  Color deployReadyColor_{0, 0, 1, 1};
  Curve materializeCurve_;
  Ref<SceneObject> pedestalTemplate_;
  float pedestalScale_ = 1.5f;
  Ref<SceneObject> modelInstance_;

  std::vector<Ref<ModelRenderer>> unitRenderers_;
  std::vector<Ref<Renderer>> pedestalRenderers_;
  bool deployed_ = false;
};

}  // namespace game
