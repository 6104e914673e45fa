// The health of all gates of one side together.
//
//     HudQuantumGateHealth:
//       gateOwner: Opponent      # or Player
//       content: Bar             # hidden while that side has no gates
//       healthFill: Fill         # a MultiImageFill
//       lostFill: Lost           # another behind it, which follows slowly, so that every loss is seen; optional
//       percentageText: Points   # gets the health in points
//       animationTime: 0.5       # real seconds
#pragma once

#include <vector>

#include "client/battle/hud/hud_component.h"

namespace game {

class HealthInterpolator;
class Label;
class MultiImageFill;

class HudQuantumGateHealth final : public HudComponent {
 public:
  enum class GateOwner { Player, Opponent };
  friend constexpr const char* EnumNames(GateOwner) { return "Player Opponent"; }

  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;
  void OnFrame() override;
  void FindGates();
  void UpdateValue();
  void AnimateLoss();

  GateOwner gateOwner_ = GateOwner::Player;
  Ref<SceneObject> content_;
  Ref<MultiImageFill> healthFill_;
  Ref<MultiImageFill> lostFill_;
  Ref<Label> percentageText_;
  float animationTime_ = 0.5f;

  std::vector<Ref<HealthInterpolator>> healthInterpolators_;
  float initialHealth_ = -1;
  // The fill's animation.
  float startFill_ = 1;
  float targetFill_ = 1;
  double startTime_ = 0;
};

}  // namespace game
