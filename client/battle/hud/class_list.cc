#include "client/battle/hud/class_list.h"

#include "client/battle/hud/activating_display.h"
#include "client/battle/hud/cards/card_deployer.h"
#include "client/battle/hud/cards/hud_army_displayer.h"
#include "client/battle/hud/cards/hud_army_select.h"
#include "client/battle/hud/cards/hud_command_sender.h"
#include "client/battle/hud/cards/hud_deployment_discard_area.h"
#include "client/battle/hud/cards/hud_unit_recharge_effect.h"
#include "client/battle/hud/cards/power_decorator.h"
#include "client/battle/hud/cards/stack_decorator.h"
#include "client/battle/hud/displays/aim_group_widgets.h"
#include "client/battle/hud/displays/forfeit_button.h"
#include "client/battle/hud/displays/health_bars.h"
#include "client/battle/hud/displays/hud_empty_field_warning.h"
#include "client/battle/hud/displays/hud_notices.h"
#include "client/battle/hud/displays/hud_quantum_gate_health.h"
#include "client/battle/hud/displays/hud_timer.h"
#include "client/battle/hud/displays/tips.h"
#include "client/battle/hud/help/select_help_ui.h"
#include "client/battle/hud/help/sequence_actions.h"
#include "client/battle/hud/help/sequence_conditions.h"
#include "client/battle/hud/hud_analytics.h"
#include "client/battle/hud/selection_blockers.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterHudClasses(ClassRegistry& classes) {
  classes.Register<ActivatingDisplay>("ActivatingDisplay");
  classes.Register<AimUnitSequenceCondition>("AimUnitSequenceCondition");
  classes.Register<AllAimGroupsFireingSequenceCondition>("AllAimGroupsFireingSequenceCondition");
  classes.Register<CardDeployer>("CardDeployer");
  classes.Register<CardMarker>("CardMarker");
  classes.Register<CardPicture>("CardPicture");
  classes.Register<DeployUnitSequenceCondition>("DeployUnitSequenceCondition");
  classes.Register<DeselectBlocker>("DeselectBlocker");
  classes.Register<EnableDeployValidatorAction>("EnableDeployValidatorAction");
  classes.Register<EntityCloneInSceneSequenceCondition>("EntityCloneInSceneSequenceCondition");
  classes.Register<EntityInSceneSequenceCondition>("EntityInSceneSequenceCondition");
  classes.Register<ForfeitButton>("ForfeitButton");
  classes.Register<HUDTipAnalytics>("HUDTipAnalytics");
  classes.Register<HUDTipButton>("HUDTipButton");
  classes.Register<HasItemSelectedSequenceCondition>("HasItemSelectedSequenceCondition");
  classes.Register<HasUnitInDeckSequenceCondition>("HasUnitInDeckSequenceCondition");
  classes.Register<HudAimGroupUI>("HudAimGroupUI");
  classes.Register<HudAimGroupVisualizer>("HudAimGroupVisualizer");
  classes.Register<HudArmyDisplayer>("HudArmyDisplayer");
  classes.Register<HudArmySelect>("HudArmySelect");
  classes.Register<HudCommandSender>("HudCommandSender");
  classes.Register<HudDeploymentDiscardArea>("HudDeploymentDiscardArea");
  classes.Register<HudEmptyFieldWarning>("HudEmptyFieldWarning");
  classes.Register<HudHealthVisualizer>("HudHealthVisualizer");
  classes.Register<HudHider>("HudHider");
  classes.Register<HudMultiplayerNotifications>("HudMultiplayerNotifications");
  classes.Register<HudQuantumGateHealth>("HudQuantumGateHealth");
  classes.Register<HudTimer>("HudTimer");
  classes.Register<HudUnitHealthBar>("HudUnitHealthBar");
  classes.Register<HudUnitRechargeEffect>("HudUnitRechargeEffect");
  classes.Register<IngameTipsImage>("IngameTipsImage");
  classes.Register<IngameTipsPopup>("IngameTipsPopup");
  classes.Register<LockCameraAction>("LockCameraAction");
  classes.Register<PlayAnimationAction>("PlayAnimationAction");
  classes.Register<PowerDecorator>("PowerDecorator");
  classes.Register<ReadyToDeployUnitSequenceCondition>("ReadyToDeployUnitSequenceCondition");
  classes.Register<RotateCameraSequenceCondition>("RotateCameraSequenceCondition");
  classes.Register<SelectBlocker>("SelectBlocker");
  classes.Register<SelectHelpUI>("SelectHelpUI");
  classes.Register<SendAnalyticsEventAction>("SendAnalyticsEventAction");
  classes.Register<SequenceSystem>("SequenceSystem");
  classes.Register<SetActiveSequenceAction>("SetActiveSequenceAction");
  classes.Register<SetAimGroupHelpSequenceAction>("SetAimGroupHelpSequenceAction");
  classes.Register<SetCardAllowedAction>("SetCardAllowedAction");
  classes.Register<SiegeTip>("SiegeTip");
  classes.Register<StackDecorator>("StackDecorator");
  classes.Register<StopAnimationAction>("StopAnimationAction");
  classes.Register<TimeSequenceCondition>("TimeSequenceCondition");
  classes.Register<UpdateWorldMarkerAction>("UpdateWorldMarkerAction");
}

}  // namespace game
