#include "client/menus/campaign/class_list.h"

#include "client/flow/registries.h"
#include "client/menus/campaign/base_zoziz_select_screen.h"
#include "client/menus/campaign/campaign_selection_screen.h"
#include "client/menus/campaign/campaign_steps.h"
#include "client/menus/campaign/level_select_screen.h"
#include "client/menus/campaign/map_land.h"
#include "client/menus/campaign/reward_screen.h"
#include "client/menus/campaign/siege_panel.h"
#include "client/menus/campaign/story_campaigns_button.h"
#include "client/menus/campaign/story_screen.h"

namespace game {

void RegisterCampaign(const Registries& registries) {
  ClassRegistry& classes = registries.Classes;
  classes.Register<CampaignAsset>("CampaignAsset");
  classes.Register<CampaignCollectionDisplay>("CampaignCollectionDisplay");
  classes.Register<CampaignDifficultySelector>("CampaignDifficultySelector");
  classes.Register<CampaignDifficultyStyleLibrary>("CampaignDifficultyStyleLibrary");
  classes.Register<CampaignDisplay>("CampaignDisplay");
  classes.Register<CampaignMap>("CampaignMap");
  classes.Register<CampaignSelectionScreen>("CampaignSelectionScreen");
  classes.Register<ConqueredLand>("ConqueredLand");
  classes.Register<LevelSelectScreen>("LevelSelectScreen");
  classes.Register<MapLand>("MapLand");
  classes.Register<RewardAllUnitsFromHouseDisplay>("RewardAllUnitsFromHouseDisplay");
  classes.Register<RewardKeyDisplay>("RewardKeyDisplay");
  classes.Register<RewardScreen>("RewardScreen");
  classes.Register<SiegePanel>("SiegePanel");
  classes.Register<SiegePrize>("SiegePrize");
  classes.Register<StartOverPopup>("StartOverPopup");
  classes.Register<StoryCampaignsButton>("StoryCampaignsButton");
  classes.Register<StoryMapPreloader>("StoryMapPreloader");
  classes.Register<StoryScreen>("StoryScreen");
  classes.Register<ZozizMapPath>("ZozizMapPath");
  classes.Register<ZozizMapPathNode>("ZozizMapPathNode");
  classes.Register<ZozizNodeDisplay>("ZozizNodeDisplay");
  classes.Register<ZozizNodeLockedDecorator>("ZozizNodeLockedDecorator");
  classes.Register<ZozizSelectScreen>("ZozizSelectScreen");
  registries.Flow.Add<BattleKindRoutingFlowBehaviour>();
  registries.Flow.Add<CampaignRoutingFlowBehaviour>();
  registries.Flow.Add<StoryFlowBehaviour>();
  registries.Flow.Add<StoryModeGameEndRoutingFlowBehaviour>();
}

}  // namespace game
