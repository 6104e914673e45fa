#include "client/menus/campaign/story_campaigns_button.h"

#include "client/menus/errors/connection_notices.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"

namespace game {

std::optional<Refusal> WhyNoStory() {
  const LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
  if (!player.HasArmyWithUnits()) {
    return Refusal{"popup_noplayablearmies_pve_title", "popup_noplayablearmies_pve_message", "army_build",
                   "IncompleteArmy"};
  }
  // The first campaign has no map that would refuse: the button leads straight into its next siege.
  if (!player.OnGoingCampaign() || player.OnGoingCampaign()->id() != 0) return std::nullopt;
  std::optional<Refusal> refusal = WhyNoBattles();
  if (refusal) refusal->Output = {};  // the menus have only the ordinary notification
  return refusal;
}

void StoryCampaignsButton::Describe(Fields& fields) {
  GatedButton::Describe(fields);
  fields.Add("campaignProgressText", campaignProgressText_);
}

void StoryCampaignsButton::OnStart() {
  const auto showNumber = [this](const auto&...) {
    const auto& campaign = Services::Get<PlayerDataService>().Data().OnGoingCampaign();
    const int32_t id = campaign ? campaign->id() : -1;
    campaignProgressText_->Owner().SetActive(id >= 1);
    campaignProgressText_->SetVariable("NUM", id);
  };
  // The server may confirm the last win of a campaign only now.
  Services::Get<PlayerDataService>().CampaignProgressChanged.Subscribe(this, showNumber);
  showNumber();
}

}  // namespace game
