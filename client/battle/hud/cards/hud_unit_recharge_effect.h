// Shows the cooldown that all unit cards share, and blocks them meanwhile. It needs a `HudArmyDisplayer` above it, and
// a `DragGroup` on or below it.
//
//     HudUnitRechargeEffect:
//       anim: .                        # gets "DeployStart", "OutOfUnits" and "Recharge"; has the state "RechargeUnits"
//       inputGroup: Stacks
//       rechargeGraphics: [Fill]       # tinted while the player's cooldowns are sped up
//       rushRechargeColor: "#FF0000"
//       rechargeTextLocalize: Seconds  # its text has {AMOUNT}
#pragma once

#include <vector>

#include "engine/math/color.h"
#include "engine/scene/scene_component.h"
#include "simulation/math/fixed.h"

namespace game {

class Animator;
class CanvasGroup;
class DynamicLocalize;
class GameFacade;
class Graphic;

class HudUnitRechargeEffect final : public SceneComponent {
 public:
  /// During the last seconds of a recharge, the next card can be picked up already.
  static constexpr float GHOST_DEPLOY_TIME = 2;
  /// If the match hasn't started a cooldown this many of its seconds after a deployment, the cards come back. In a
  /// ranked match, they count from when the relay has sent the command back.
  static constexpr int32_t REFUSAL_TIME = 3;

  void Describe(Fields& fields) override;

  bool IsRecharging() const { return runner_.IsRunning(); }

  /// A unit was released. Blocks the cards until one of the next three is called.
  void StartDeploy();
  /// Its command was sent.
  void Recharge(Ref<GameFacade> game);
  /// It was sent, and was the last.
  void OutOfUnits();
  /// It won't be sent.
  void AbortDeploy();

 private:
  Routine RechargeRunner(Ref<GameFacade> game, Fixed lastCooldownEnd);
  Routine AwaitLateCooldown(Ref<GameFacade> game, Fixed lastCooldownEnd);
  void ShowProgress(const GameFacade& game, float progress, float remaining);
  void UpdateArmyStacksLoading(float percentageLoaded);
  void SetAllowed(bool allowDrag, bool blocksRaycasts);

  Ref<Animator> anim_;
  Ref<CanvasGroup> inputGroup_;
  Color rushRechargeColor_{1, 0, 0, 1};
  std::vector<Ref<Graphic>> rechargeGraphics_;
  Ref<DynamicLocalize> rechargeTextLocalize_;

  RoutineHandle runner_;
  RoutineHandle lateCooldown_;
  bool isDeploying_ = false;
};

}  // namespace game
