/*
 * Hands the component classes of the battle HUD to a `ClassRegistry`, with one `Register` call for
 * each type.
 */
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

// A new component needs its header above and a line here. One header can bring several classes, so
// there are fewer includes than calls. The calls are in alphabetical order with capitals first,
// which is why `HUDTipButton` comes before `HudAimGroupUI`. `HealthBarSettings` also has a
// `Describe`, but it is a plain value inside `HudUnitHealthBar` and no component, so it isn't
// listed.
void RegisterHudClasses(ClassRegistry& classes) {
  classes.Register<ActivatingDisplay>();
  classes.Register<AimUnitSequenceCondition>();
  // `StackDecorator` looks this component up on every card that it makes from its template.
  classes.Register<CardDeployer>();
  classes.Register<CardMarker>();
  classes.Register<CardPicture>();
  classes.Register<DeployUnitSequenceCondition>();
  classes.Register<DeselectBlocker>();
  classes.Register<EnableDeployValidatorAction>();
  classes.Register<ForfeitButton>();
  classes.Register<HUDTipAnalytics>();
  classes.Register<HUDTipButton>();
  // Works as a pair with `HudAimGroupVisualizer`, which instantiates a template and expects this
  // component on the new object.
  classes.Register<HudAimGroupUI>();
  classes.Register<HudAimGroupVisualizer>();
  classes.Register<HudArmyDisplayer>();
  classes.Register<HudArmySelect>();
  classes.Register<HudCommandSender>();
  classes.Register<HudDeploymentDiscardArea>();
  classes.Register<HudEmptyFieldWarning>();
  classes.Register<HudHealthVisualizer>();
  classes.Register<HudHider>();
  classes.Register<HudMultiplayerNotifications>();
  classes.Register<HudQuantumGateHealth>();
  classes.Register<HudTimer>();
  // The counterpart of `HudHealthVisualizer`, which looks it up on each object that it makes from
  // the bar template.
  classes.Register<HudUnitHealthBar>();
  classes.Register<HudUnitRechargeEffect>();
  classes.Register<IngameTipsImage>();
  classes.Register<IngameTipsPopup>();
  classes.Register<LockCameraAction>();
  classes.Register<PowerDecorator>();
  classes.Register<ReadyToDeployUnitSequenceCondition>();
  classes.Register<SelectHelpUI>();
  classes.Register<SendAnalyticsEventAction>();
  classes.Register<SequenceSystem>();
  classes.Register<SetActiveSequenceAction>();
  classes.Register<SetAimGroupHelpSequenceAction>();
  classes.Register<SetCardAllowedAction>();
  classes.Register<SiegeTip>();
  classes.Register<StackDecorator>();
  classes.Register<TimeSequenceCondition>();
}

}  // namespace game
