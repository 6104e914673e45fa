// Animates its own copy of the material of the renderer before it. It either plays a highlight, whose opacity follows
// the curve over seconds:
//
//     MaterialParamModifier:
//       curve: [[0, 0], [0.2, 1], [0.5, 0]]
//       playOnAwake: true
//       resetInstantly: false   # whether a new highlight replaces one that is playing
//       keepLastValue: false
//
// Or it sets a number to the curve's value at the progress. With `resetAfterOne`, a progress of 1 counts as 0:
//
//     MaterialParamModifier:
//       progressVisualiser: true
//       paramName: _TransitionFactor
//       curve: [0, 1]
//       resetAfterOne: true
//
// With `overWriteRender: true` it also replaces the material's `cull`, `sourceBlend`, `destinationBlend`, `zTest`,
// `zWrite` and `renderQueue`, and switches on its `keywords`.
#pragma once

#include <string>
#include <vector>

#include "client/battle/view/highlight.h"
#include "client/battle/view/visualizers.h"
#include "engine/animation/curve.h"
#include "engine/effects/scene_behaviour_cached.h"
#include "engine/graphics/material.h"

namespace game {

class Lighting;

constexpr const char* EnumNames(Cull) { return "NONE FRONT BACK"; }
constexpr const char* EnumNames(BlendFactor) {
  return "Zero One SourceColor DestinationColor SourceAlpha OneMinusSourceAlpha";
}
constexpr const char* EnumNames(Comparison) { return "Always Less LessOrEqual Equal Greater"; }

class MaterialParamModifier final : public SceneBehaviourCached, public IProgressVisualizer {
 public:
  /// The seconds between two values of a highlight.
  static constexpr float STEP = 0.025f;

  void Describe(Fields& fields) override;

  void SetCurve(Curve curve) { curve_ = std::move(curve); }
  /// Drives this material from now on. Without one it disables itself.
  void UpdateMaterial(Ref<Material> material);

  void Play() { Play(Highlight::Type::Positive); }
  void Play(Highlight::Type type);
  /// In the last colour. `reversed` reads the curve from minus its length up to 0.
  void Play(bool reversed);
  void SetProgress(float progress) override;

 private:
  void OnCreated() override;
  void OnDisabled() override;
  void OverwriteRenderState();
  Routine Animate(bool reversed);
  void EndAnimation();

  Curve curve_;
  bool playOnAwake_ = false;
  bool progressVisualiser_ = false;
  bool resetInstantly_ = false;
  bool resetAfterOne_ = true;
  bool keepLastValue_ = false;
  std::string paramName_;
  bool overWriteRender_ = false;
  RenderState state_;
  int renderQueue_ = OPAQUE_QUEUE;
  std::vector<std::string> keywords_;

  Ref<Material> mat_;
  bool isAnimating_ = false;
  Color originalVal_;
  Color color_;
};

/// Scales the sun of the `Lighting` beside it by a curve over seconds. A looping curve keeps time with the scene.
///
///     LightModifier: {timeline: [[0, 1], [0.1, 2], [0.6, 1]], looping: false, useProgress: false}
class LightModifier final : public SceneComponent, public IProgressVisualizer {
 public:
  void Describe(Fields& fields) override;

  void Play();
  /// A progress of 1 counts as 0.
  void SetProgress(float progress) override { IProgressVisualizer::SetProgress(progress >= 1 ? 0 : progress); }

 private:
  void OnStart() override;
  void OnFrame() override;

  Curve timeline_;
  bool looping_ = true;
  bool useProgress_ = false;

  Ref<Lighting> light_;
  Vector3 fullSun_{0};
  double startTime_ = 0;
};

}  // namespace game
