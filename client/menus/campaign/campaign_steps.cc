#include "client/menus/campaign/campaign_steps.h"

#include <optional>

#include "client/content/documents.h"
#include "client/flow/flow_layer.h"
#include "client/player/campaigns/campaign_progress_utils.h"
#include "client/player/data/player_data_service.h"
#include "master_data/campaigns.h"

namespace game {

client::OnGoingCampaign ChooseCampaign(const core::CampaignLibrary& library, const LocalPlayerData& player) {
  const dtos::inventory::CampaignProgress* progress = player.CampaignProgress().get();
  client::OnGoingCampaign lastPlayable;
  std::optional<client::OnGoingCampaign> lastUnfinished;
  for (const core::Campaign& campaign : library.pvecampaigns()) {
    for (int32_t difficulty = 0; difficulty < campaign.difficulties_size(); ++difficulty) {
      if (GetDifficultyState(progress, campaign.id(), difficulty) != dtos::inventory::PLAYABLE) continue;
      lastPlayable.set_id(campaign.id());
      lastPlayable.set_difficulty(difficulty);
      const int32_t lastSiege = campaign.difficulties(difficulty).sieges_size() - 1;
      if (GetHighestPlayedZoziz(progress, campaign.id(), difficulty) < lastSiege) lastUnfinished = lastPlayable;
    }
  }
  return lastUnfinished.value_or(lastPlayable);
}

void CampaignRoutingFlowBehaviour::Initialize() {
  const auto& campaign = Services::Get<PlayerDataService>().Data().OnGoingCampaign();
  if (!campaign) return SendEvent(NO_CURRENT_PROGRESS_OUTPUT);
  SendEvent(campaign->id() == 0 ? IN_TUTORIAL_BACK_TO_MAIN : HAS_CURRENT_PROGRESS_OUTPUT);
}

void StoryModeGameEndRoutingFlowBehaviour::Initialize() {
  const auto& campaign = Services::Get<PlayerDataService>().Data().OnGoingCampaign();
  if (!campaign) return SendEvent(CAMPAIGN_SELECT, {{POP_CURRENT, true}});
  SendEvent(campaign->id() == 0 ? HIDDEN_CAMPAIGN : ZOZIZ_SELECT);
}

void ChooseCampaignFlowBehaviour::Initialize() {
  PlayerDataService& player = Services::Get<PlayerDataService>();
  const client::OnGoingCampaign chosen = ChooseCampaign(*GetDocument<core::CampaignLibrary>(), player.Data());
  player.SetOnGoingCampaign(chosen.id(), chosen.difficulty());
  SendEvent(SELECT_EVENT);
}

}  // namespace game
