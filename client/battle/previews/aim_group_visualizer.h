#pragma once

#include <vector>

#include "client/battle/previews/aimable.h"
#include "client/battle/previews/ground_shapes.h"
#include "client/battle/previews/post_render_drawer.h"
#include "client/battle/view/graphic_parts.h"
#include "client/battle/view/visualizers.h"

namespace game {

class AudioAsset;
class ZozizEngineInterpolator;

/// On the root of an aim group's graphic, or of an engine's preview. It draws the links between the group's engines, a
/// ring below each engine that the player could select, and for the selected group its range and aim point.
///
///     AimGroupVisualizer:
///       ringMaterial: ring.yaml
///       rangeMaterial: range.yaml          # gets _TopEdgeSize and _BottomEdgeSize
///       rangeStartColor: "#FFFFFF"
///       rangeEndColor: "#FFFFFF"
///       groupLinkLineMaterial: link.yaml
///       groupLinkArrowMaterial: link_arrow.yaml
///       aimIndicatorMaterial: beam.yaml    # and the other fields of `AimIndicator`
///       pairingSound: pairing.yaml
class AimGroupVisualizer final : public PostRenderDrawer, public IAimGroupVisualizer, public IViewItemInteractor {
 public:
  static constexpr float RANGE_EDGE_THICKNESS = 7.5f;
  static constexpr float RING_SCALE = 2.5f;
  static constexpr float LINK_LINE_WIDTH = 1.75f;
  static constexpr float LINK_ARROW_WIDTH = 1.5f;
  static constexpr float LINK_ARROW_HEIGHT = 3;

  /// Draws nothing without both materials.
  static void DrawLink(const Fixed3& aPosition, Fixed aRadius, const Fixed3& bPosition, Fixed bRadius,
                       const Ref<Material>& lineMaterial, const Ref<Material>& arrowMaterial);

  void Describe(Fields& fields) override;
  void UpdateVisuals(const Visuals& visuals) override;

 private:
  void OnCreated() override;
  void OnPostRender() override;
  void DrawRings() const;
  void DrawLinks() const;
  void DrawRange() const;

  Ref<Material> ringMaterial_;
  Ref<Material> rangeMaterial_;
  Color rangeStartColor_{1, 0, 0, 1};
  Color rangeEndColor_{1, 0, 0, 1};
  Ref<Material> groupLinkLineMaterial_;
  Ref<Material> groupLinkArrowMaterial_;
  AimIndicator aimIndicator_;
  Ref<AudioAsset> pairingSound_;

  Owned<Material> rangeCopy_;
  Visuals visuals_;  // without the members
  std::vector<Ref<ZozizEngineInterpolator>> members_;
  size_t groupSize_ = 0;
};

/// On the root of an engine's preview: links it to every engine that it would pair with.
///
///     ZozizEngineLinkingPreviewer: {lineMaterial: link.yaml, arrowMaterial: link_arrow.yaml}
class ZozizEngineLinkingPreviewer final : public PostRenderDrawer, public IPreviewVisualizer {
 public:
  void Describe(Fields& fields) override;
  void DeployStarted() override {}

 private:
  void OnPostRender() override;

  Ref<Material> lineMaterial_;
  Ref<Material> arrowMaterial_;
};

}  // namespace game
