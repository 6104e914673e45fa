// The player's progress in the campaigns. Wins are recorded by the validation.
#include <stdexcept>

#include "server/game_server.h"
#include "server/played_siege.h"
#include "server/story_progress.h"

namespace game::server {
namespace {

// Sends the player's campaign progress at login and restarts a siege on request. Before the login,
// campaigns that the account has finished are remembered in its progress, so the answer is built
// from the updated account. A reset must name an unlocked siege, and is answered with the progress
// after the restart.
void AnswerProgress(Request& request) {
  request.Answer(msgtypes::CampaignProgress, GetCampaignProgress(request.Player(), request.Server().Data().campaigns));
}

/// For accounts of earlier builds.
void RememberFinishedCampaigns(Request& request) {
  for (const core::Campaign& campaign : request.Server().Data().campaigns.pvecampaigns()) {
    RememberFinished(request.Player().mutable_progress(), Campaign(campaign));
  }
}

void ResetCampaign(Request& request, const dtos::inventory::ResetCampaign& reset) {
  const PlayedSiege siege(request.Server(), reset.zozizid());
  Require(siege.IsUnlocked(request.Player()), "The player hasn't unlocked that siege");
  siege.Restart(request.Player());
  siege.AnswerProgress(request);
}

}  // namespace

void AddCampaigns(Features& features, GameServer& server) {
  const auto& campaigns = server.Data().campaigns.pvecampaigns();
  // The test for an empty list has to come first, since the next one reads the first element.
  // Throwing here ends the setup before any handler is registered.
  if (campaigns.empty() || campaigns[0].id() != 0) {
    throw std::runtime_error("[GameServer] campaigns: pveCampaigns must start with id 0, where new players begin");
  }
  features.BeforeLogin.push_back(RememberFinishedCampaigns);
  features.OnLogin.push_back(AnswerProgress);
  features.Handle(msgtypes::ResetCampaign, ResetCampaign);
}

}  // namespace game::server
