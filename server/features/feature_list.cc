// A new feature is one file in this folder, whose function is declared and called here.
#include "server/features.h"

namespace game::server {

void AddAccountLinks(Features& features, GameServer& server);
void AddAlliances(Features& features, GameServer& server);
void AddAnalytics(Features& features, GameServer& server);
void AddCampaigns(Features& features, GameServer& server);
void AddCheats(Features& features, GameServer& server);
void AddClientData(Features& features, GameServer& server);
void AddDailyRewards(Features& features, GameServer& server);
void AddEvents(Features& features, GameServer& server);
void AddLeagues(Features& features, GameServer& server);
void AddMatchmaking(Features& features, GameServer& server);
void AddProfile(Features& features, GameServer& server);
void AddRewardKeys(Features& features, GameServer& server);
void AddStore(Features& features, GameServer& server);
void AddUnits(Features& features, GameServer& server);
void AddValidation(Features& features, GameServer& server);

// The pushes after a login go out in this order. The client data comes first: it replaces the on-going campaign, which
// the client may start when it gets the campaign progress.
void AddFeatures(Features& features, GameServer& server) {
  for (const auto add : {AddClientData, AddProfile, AddAccountLinks, AddUnits, AddRewardKeys, AddDailyRewards,
                         AddCampaigns, AddEvents, AddValidation, AddMatchmaking, AddLeagues, AddStore,
                         AddAlliances, AddAnalytics, AddCheats}) {
    add(features, server);
  }
}

}  // namespace game::server
