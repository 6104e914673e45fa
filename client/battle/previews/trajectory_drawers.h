#pragma once

#include <vector>

#include "client/battle/previews/aimable.h"
#include "engine/animation/curve.h"
#include "engine/assets/asset.h"
#include "engine/graphics/mesh.h"
#include "engine/math/color.h"

namespace game {

class Material;

/// An asset that draws the flight of a shot, and a spinning arrowhead where it ends. Each "hitting" material is for a
/// shot that hits a unit or a gate, and the other for any other shot. The fields of all drawers:
///
///     alphaCurve: [0, 1, 1, 0]             # the arrows' opacity along their way
///     widthPerBatterySize: [1.5, 1.2, 1]   # at the start, for one engine, two, and more
///     arrowAspect: 2                       # width divided by length
///     tipHittingMaterial: tip_hit.yaml
///     tipMissingMaterial: tip.yaml
///     tipIndicatorRotateSpeed: 5           # degrees a second
///     tipScale: 1
class BaseTrajectoryDrawer : public Asset {
 public:
  void Describe(Fields& fields) override;

  /// `startAimTime` is the real time at which the group was selected.
  void DrawTrajectory(double startAimTime, const Trajectory& trajectory) const;

 protected:
  virtual void Draw(double startAimTime, const Trajectory& trajectory, float startWidth) const = 0;

  /// With the pass that was set last. It lies flat along the direction, which has length 1.
  void DrawArrow(Vector3 position, Vector3 direction, float width, float progress, float alpha) const;
  void DrawTrajectoryTip(const Trajectory& trajectory, float scale, float alpha) const;

 private:
  Curve alphaCurve_ = Curve::Constant(1);
  std::vector<float> widthPerBatterySize_;
  float arrowAspect_ = 2;
  Ref<Material> tipHittingMaterial_;
  Ref<Material> tipMissingMaterial_;
  float tipIndicatorRotateSpeed_ = 5;
  float tipScale_ = 1;
  mutable MeshData hitIndicatorMesh_;  // made at its first use
};

/// The whole arc as a band, with arrows that run along it.
///
///     BallisticTrajectoryDrawer:
///       trajectoryHittingMaterial: band_hit.yaml
///       trajectoryMissingMaterial: band.yaml
///       trajectoryBaseColor: "#FFFFFF"
///       trajectoryTipColor: "#FFFFFF"
///       endWidth: 0
///       arrowHittingMaterial: arrow_hit.yaml
///       arrowMissingMaterial: arrow.yaml
///       arrows: [{curve: [0, 1], alpha: 1}]   # each curve leads from the time in a cycle to the place on the arc
///       arrowSpeed: 0.8                       # cycles a second
class BallisticTrajectoryDrawer final : public BaseTrajectoryDrawer {
 public:
  struct Arrow {
    void Describe(Fields& fields);

    game::Curve Curve;
    float Alpha = 1;
  };

  void Describe(Fields& fields) override;

 private:
  void Draw(double startAimTime, const Trajectory& trajectory, float startWidth) const override;

  Ref<Material> trajectoryHittingMaterial_;
  Ref<Material> trajectoryMissingMaterial_;
  Color trajectoryBaseColor_ = WHITE;
  Color trajectoryTipColor_ = WHITE;
  Ref<Material> arrowHittingMaterial_;
  Ref<Material> arrowMissingMaterial_;
  std::vector<Arrow> arrows_;
  float endWidth_ = 0;
  float arrowSpeed_ = 0.8f;
};

/// A stream of arrows along a straight line, for engines that shoot flat.
///
///     DirectTrajectoryDrawer:
///       arrowMaterial: arrow.yaml
///       arrowMaterialHitting: arrow_hit.yaml
///       drawDistance: 30
///       arrowsPerMeter: 0.25
///       arrowSpeed: 1                    # metres a second
///       arrowEndWidth: 0
///       distPastAimPointForFadeOut: 10
class DirectTrajectoryDrawer final : public BaseTrajectoryDrawer {
 public:
  void Describe(Fields& fields) override;

 private:
  void Draw(double startAimTime, const Trajectory& trajectory, float startWidth) const override;

  Ref<Material> arrowMaterial_;
  Ref<Material> arrowMaterialHitting_;
  float drawDistance_ = 30;
  float arrowsPerMeter_ = 0.25f;
  float arrowSpeed_ = 1;
  float arrowEndWidth_ = 0;
  float distPastAimPointForFadeOut_ = 10;
};

namespace TrajectoryVisualization {

// In seconds of the flight. Its band is sampled more coarsely the longer it is.
inline constexpr float SHORT_LINE_TIME = 0.5f;
inline constexpr float LONG_LINE_TIME = 2;
inline constexpr float SHORT_LINE_DELTATIME = 0.02f;
inline constexpr float LONG_LINE_DELTATIME = 0.125f;
inline constexpr float FADE_IN_TIME = 0.5f;

/// Draws the arc as a band, with the pass that was set last. Its u runs across it, and v from the launch to the end.
void DrawTrajectory(const Trajectory& trajectory, float startWidth, float endWidth, Color baseColor, Color tipColor);

}  // namespace TrajectoryVisualization

}  // namespace game
