#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "client/battle/previews/aimable.h"
#include "client/battle/view/base_interpolator.h"
#include "simulation/combat/aim_group_component.h"

namespace game {

class FactionInterpolator;
class GraphicsInterpolator;
class Transform;
class TransformInterpolator;
class ZozizEngineInterpolator;

/// Shows a group of siege engines. The local player's aim is shown at once, before the simulation has run it.
class AimGroupInterpolator final : public BaseInterpolator<AimGroupComponent>, public IAimableInterpolator {
 public:
  static constexpr float COOLDOWN_EASE_SPEED = 2;

  struct Data {
    /// The group's anchor.
    Ref<game::Transform> Transform;
    bool IsFiring = false;
    bool IsAiming = false;
    bool Selected = false;
    int32_t FactionID = 0;
    Fixed GroupDamageMultiplier;
    Ref<GameViewItem> ViewItem;
  };

  AimGroupInterpolator(GameView& view, GameViewItem& viewItem);

  /// Raised in every displayed frame.
  Signal<const Data&> Changed;

  /// Null before the group is shown, and once it has left the match.
  const AimGroupComponent* Component() const { return IsActive() ? LastKnownValue() : nullptr; }
  int32_t FactionID() const;
  std::vector<ZozizEngineInterpolator*> Members() const;
  int BatterySize() const;
  bool Selected() const;
  bool Firing() const { return firing_ && !previewAiming_; }
  const std::optional<Fixed3>& AimTarget() const { return aimTarget_; }
  /// The view's time when the local player last moved the aim.
  Fixed LastAimTime() const { return lastAimTime_; }
  /// It falls smoothly, and jumps up when a volley goes off.
  Fixed RemainingCooldown() const { return remainingCooldown_; }
  Fixed TotalCooldown() const { return totalCooldown_; }

  Vector3 Center() const override;
  float MinDistance() const override;
  float MaxDistance() const override;
  /// To the edge of the nearest member.
  float GetDistance(Vector3 worldPosition) const override;
  bool Aiming() const override { return previewAiming_; }

  /// Finds what the shots of all members would hit. However often it is called, it parks the model thread only once
  /// for each displayed frame and aim point.
  void SimulateShots();
  /// Shows a change of the group and its members without waiting for the next frame.
  void RefreshWithMembers();

  int Priority() const override { return 2; }
  void PreviewCommand(const GameCommand& command) override;

 private:
  void SetValue(const AimGroupComponent& value) override;
  void OnDeactivate() override;
  void OnGraphicLoaded(GraphicsInterpolator& graphics);
  void FollowAim(const AimGroupComponent& value);

  TransformInterpolator& transformInterpolator_;
  FactionInterpolator& factionInterpolator_;
  Ref<IAimGroupVisualizer> visualizer_;

  Fixed lastAimTime_;
  Fixed releaseTime_;
  Fixed remainingCooldown_;
  Fixed totalCooldown_;
  std::optional<Fixed3> aimTarget_;
  bool receivedLocalAim_ = false;
  bool previewAiming_ = false;
  bool firing_ = false;

  int64_t simulatedFrame_ = 0;
  std::optional<Fixed3> simulatedTarget_;
};

}  // namespace game
