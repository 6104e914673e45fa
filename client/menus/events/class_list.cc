#include "client/menus/events/class_list.h"

#include "client/flow/registries.h"
#include "client/menus/campaign/campaign_steps.h"
#include "client/menus/events/event_campaign_selection_screen.h"
#include "client/menus/events/event_campaigns_button.h"
#include "client/menus/events/event_zoziz_select_screen.h"

namespace game {

void RegisterEvents(const Registries& registries) {
  registries.Classes.Register<EventCampaignCollectionDisplay>();
  registries.Classes.Register<EventCampaignDisplay>();
  registries.Classes.Register<EventCampaignSelectionScreen>();
  registries.Classes.Register<EventCampaignsButton>();
  registries.Classes.Register<EventZozizSelectScreen>();
  registries.Flow.Add<EventCampaignRoutingFlowBehaviour>();
  registries.Flow.Add<EventModeGameEndRoutingFlowBehaviour>();
}

}  // namespace game
