#include "client/battle/steps/class_list.h"

#include "client/battle/steps/game_flow_behaviour.h"
#include "client/battle/steps/game_preloading.h"
#include "client/battle/steps/gameplay_analytics_flow_behaviour.h"
#include "client/battle/steps/intro_match_player.h"
#include "client/battle/steps/show_zoziz_tip_flow_behaviour.h"
#include "client/battle/steps/zoziz_choice_steps.h"
#include "client/battle/steps/zoziz_flow_behaviour.h"
#include "client/flow/registries.h"

namespace game {

void RegisterBattleSteps(const Registries& registries) {
  registries.Classes.Register<GamePreloading>();
  registries.Classes.Register<IntroMatchPlayer>();

  registries.Flow.Add<GameFlowBehaviour>();
  registries.Flow.Add<GameplayAnalyticsFlowBehaviour>();
  registries.Flow.Add<SelectCurrentZozizFlowBehavior>();
  registries.Flow.Add<ShowZozizTipFlowBehaviour>();
  registries.Flow.Add<ZozizFlowBehaviour>();
}

}  // namespace game
