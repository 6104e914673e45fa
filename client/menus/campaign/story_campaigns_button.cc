#include "client/menus/campaign/story_campaigns_button.h"

#include "client/player/data/player_data_service.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"

namespace game {

std::optional<Refusal> WhyNoStory() {
  if (Services::Get<PlayerDataService>().Data().HasArmyWithUnits()) return std::nullopt;
  return Refusal{"popup_noplayablearmies_pve_title", "popup_noplayablearmies_pve_message", "army_build",
                 "IncompleteArmy"};
}

void StoryCampaignsButton::Describe(Fields& fields) {
  GatedButton::Describe(fields);
  fields.Add("campaignProgressText", campaignProgressText_);
}

void StoryCampaignsButton::OnStart() {
  const auto& campaign = Services::Get<PlayerDataService>().Data().OnGoingCampaign();
  const int32_t id = campaign ? campaign->id() : -1;
  campaignProgressText_->Owner().SetActive(id >= 1);
  campaignProgressText_->SetVariable("NUM", id);
}

}  // namespace game
