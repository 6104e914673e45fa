#include "client/menus/campaign/class_list.h"

#include "client/flow/registries.h"
#include "client/menus/campaign/campaign_steps.h"
#include "client/menus/campaign/story_campaigns_button.h"

namespace game {

void RegisterCampaign(const Registries& registries) {
  registries.Classes.Register<StoryCampaignsButton>("StoryCampaignsButton");
  registries.Flow.Add<CampaignRoutingFlowBehaviour>();
  registries.Flow.Add<ChooseCampaignFlowBehaviour>();
  registries.Flow.Add<StoryModeGameEndRoutingFlowBehaviour>();
}

}  // namespace game
