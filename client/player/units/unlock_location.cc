#include "client/player/units/unlock_location.h"

#include <fmt/format.h>

#include "base/log.h"
#include "client/player/data/player_data_service.h"
#include "client/player/leagues/league_service.h"
#include "client/toolkit/text/localization.h"
#include "protocol/campaign_progress.h"

namespace game {

LocalizedString UnlockLocation::GetName() const {
  switch (Type) {
    case CampaignType::PVPArena:
      return {"arena_title", {{"NUM", CampaignId}}};
    case CampaignType::PVEEventCampaign:
      return {fmt::format("event_{0}_title", CampaignId)};
    case CampaignType::PVECampaign:
      if (CampaignId == 0) return {"campaign_0_title_short"};
      return {"campaign_title", {{"NUM", CampaignId}}};
  }
  Log::Error("[LOCATION] No name defined for location type '{0}'.", static_cast<int>(Type));
  return {};
}

std::string UnlockLocation::ToString() const { return game::ToString(GetName()); }

bool HasBeenReached(const UnlockLocation& location) {
  const PlayerDataService& player = Services::Get<PlayerDataService>();
  if (location.Type == CampaignType::PVECampaign) {
    return GetHighestUnlockedCampaignId(player.Data().CampaignProgress()) >= location.CampaignId;
  }
  if (location.Type != CampaignType::PVPArena) return false;
  const Shared<core::Arena>& arena = Services::Get<LeagueService>().CurrentArena();
  return arena && arena->id() >= location.CampaignId && player.IsPvpUnlocked();
}

}  // namespace game
