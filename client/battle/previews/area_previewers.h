#pragma once

#include <map>
#include <string>
#include <vector>

#include "client/battle/previews/ground_shapes.h"
#include "client/battle/previews/post_render_drawer.h"
#include "client/battle/view/visualizers.h"
#include "engine/animation/curve.h"

namespace game {

// On the root of a preview's graphic, these show what the unit or power would reach from there.

/// Draws the effect's radius, and for the local player a column of light at its middle. Both grow in.
///
///     AreaEffectPreviewer: {rangeMaterial: area.yaml, areaColor: "#FFD84A", aimIndicatorMaterial: beam.yaml}
class AreaEffectPreviewer final : public PostRenderDrawer, public IPreviewVisualizer {
 public:
  static constexpr float ANIMATE_IN_SPEED = 5;

  void Describe(Fields& fields) override;
  void DeployStarted() override {}

 private:
  void OnFrame() override;
  void OnPostRender() override;

  Ref<Material> rangeMaterial_;
  Color areaColor_ = WHITE;
  AimIndicator aimIndicator_;
  float animProgress_ = 0;
};

/// Highlights the entities that the blueprint's area would target, and floats arrows above them.
///
///     AreaTargetterPreviewer:
///       arrowMaterial: target_arrow.yaml
///       arrowColor: "#F0343C"
///       arrowAspect: 1.5            # width divided by height
///       arrows:                     # the curves repeat every second; the height counts from the health bar
///       - {positionCurve: [2, 1], alphaCurve: [0, 1, 0], size: 1}
///       showOnNonLocalFaction: false
class AreaTargetterPreviewer final : public PostRenderDrawer, public IPreviewVisualizer {
 public:
  static constexpr double ARROW_ANIM_SPEED = 1;

  struct Arrow {
    void Describe(Fields& fields);

    Curve PositionCurve;
    Curve AlphaCurve;
    float Size = 1;
  };

  void Describe(Fields& fields) override;
  void DeployStarted() override {}

  /// The id of each current target, and the real time since which it has been one.
  const std::map<std::string, double>& Targets() const { return targetTimestamps_; }

 private:
  void OnLateFrame() override;
  void OnPostRender() override;
  std::vector<std::string> FindTargets() const;

  Ref<Material> arrowMaterial_;
  std::vector<Arrow> arrows_;
  float arrowAspect_ = 1.5f;
  Color arrowColor_{1, 0, 0, 1};
  bool showOnNonLocalFaction_ = false;
  std::map<std::string, double> targetTimestamps_;
};

/// Draws the range of the unit's attack, such as the distance at which a mine goes off.
///
///     TriggerAreaPreviewVisualizer: {material: reach.yaml}
class TriggerAreaPreviewVisualizer final : public PostRenderDrawer, public IPreviewVisualizer {
 public:
  void Describe(Fields& fields) override;
  void DeployStarted() override {}

 private:
  void OnPostRender() override;

  Ref<Material> material_;
};

}  // namespace game
