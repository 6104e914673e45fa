/*
 * Enters the campaign menus' classes in the two registries it is handed. The screens, displays and
 * map parts go into the class registry, the four routing and story behaviours into the flow. It
 * makes no objects itself: a component such as `MapLand` lists its own fields in its `Describe`.
 */
#include "client/menus/campaign/class_list.h"

#include "client/flow/registries.h"
#include "client/menus/campaign/base_zoziz_select_screen.h"
#include "client/menus/campaign/campaign_selection_screen.h"
#include "client/menus/campaign/campaign_steps.h"
#include "client/menus/campaign/map_land.h"
#include "client/menus/campaign/reward_screen.h"
#include "client/menus/campaign/siege_panel.h"
#include "client/menus/campaign/story_campaigns_button.h"
#include "client/menus/campaign/story_screen.h"

namespace game {

// `registries` is const, yet `Classes` binds to a plain reference, so the entries land in the
// caller's own registry. `PhotographedScene` is not listed, because it is no component: `MapLand`
// creates it directly.
void RegisterCampaign(const Registries& registries) {
  ClassRegistry& classes = registries.Classes;
  classes.Register<CampaignAsset>();
  classes.Register<CampaignCollectionDisplay>();
  classes.Register<CampaignDifficultySelector>();
  classes.Register<CampaignDifficultyStyleLibrary>();
  classes.Register<CampaignDisplay>();
  classes.Register<CampaignMap>();
  classes.Register<CampaignSelectionScreen>();
  classes.Register<ConqueredLand>();
  classes.Register<MapLand>();
  classes.Register<RewardAllUnitsFromHouseDisplay>();
  classes.Register<RewardKeyDisplay>();
  classes.Register<RewardScreen>();
  classes.Register<SiegePanel>();
  classes.Register<SiegePrize>();
  classes.Register<StartOverPopup>();
  classes.Register<StoryCampaignsButton>();
  classes.Register<StoryMapPreloader>();
  classes.Register<StoryScreen>();
  classes.Register<ZozizMapPath>();
  classes.Register<ZozizMapPathNode>();
  classes.Register<ZozizNodeDisplay>();
  classes.Register<ZozizNodeLockedDecorator>();
  classes.Register<ZozizSelectScreen>();
  // Flow behaviours are no displays and go into a registry of their own.
  registries.Flow.Add<BattleKindRoutingFlowBehaviour>();
  registries.Flow.Add<CampaignRoutingFlowBehaviour>();
  registries.Flow.Add<StoryFlowBehaviour>();
  registries.Flow.Add<StoryModeGameEndRoutingFlowBehaviour>();
}

}  // namespace game
