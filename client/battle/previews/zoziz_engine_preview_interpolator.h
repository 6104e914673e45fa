#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "client/battle/previews/shown_engine.h"
#include "client/battle/view/base_interpolator.h"
#include "client/battle/view/zoziz_engine_preview_component.h"

namespace game {

class AimGroupInterpolator;
class Entity;
class GraphicsInterpolator;
class PreviewInfoInterpolator;
class TransformInterpolator;
class ZozizEngineInterpolator;

struct PairingPartner {
  AimGroupInterpolator* Group;
  ZozizEngineInterpolator* Engine;
};

/// The engines that a new one of that blueprint would pair with at that position, in the view's order of their groups.
std::vector<PairingPartner> FindPairingPartners(const GameView& view, const Entity& blueprint, int32_t factionID,
                                                const Fixed3& position);

/// Shows a siege engine whose card is being dragged. Unless it will join a group, it is selected and can be aimed
/// already. When it is deployed, it hands the selection and the aim to the real group.
class ZozizEnginePreviewInterpolator final : public BaseInterpolator<ZozizEnginePreviewComponent>,
                                             public IAimableInterpolator {
 public:
  ZozizEnginePreviewInterpolator(GameView& view, GameViewItem& viewItem);

  bool Selected() const;
  /// The group that it will join. Empty if it will start one.
  const Ref<AimGroupInterpolator>& LinkedGroup() const { return linkedGroup_; }
  bool WillBeLinked() const { return static_cast<bool>(linkedGroup_); }

  Vector3 Center() const override;
  float MinDistance() const override { return static_cast<float>(minDistance_); }
  float MaxDistance() const override { return static_cast<float>(maxDistance_); }
  float GetDistance(Vector3 worldPosition) const override;
  bool Aiming() const override { return aiming_; }

  void PreviewCommand(const GameCommand& command) override;
  void Dispose() override;

 private:
  void SetValue(const ZozizEnginePreviewComponent& value) override;
  void OnGraphicLoaded(GraphicsInterpolator& graphics);
  /// The group of the engine that was spawned from this preview. Null if there is none.
  GameViewItem* FindSpawnedGroup() const;
  void RecordCommands(const GameViewItem& group) const;

  TransformInterpolator& transformInterpolator_;
  PreviewInfoInterpolator& previewInterpolator_;
  std::vector<Ref<IAimGroupVisualizer>> aimGroupVisualizers_;
  ShownEngine shown_;
  Ref<AimGroupInterpolator> linkedGroup_;
  bool aiming_ = false;
  std::optional<Fixed3> aimTarget_;
  Fixed minDistance_;
  Fixed maxDistance_;
};

}  // namespace game
