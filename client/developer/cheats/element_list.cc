#include "client/developer/cheats/element_list.h"

#include "client/connection/network_manager_service.h"
#include "client/developer/cheats/battle_end.h"
#include "client/developer/cheats/campaign_bypass.h"
#include "client/developer/cheats/cheat_screens.h"
#include "client/developer/menu/debug_button.h"
#include "client/developer/menu/debug_element_list.h"
#include "schemas/protocol/debug.pb.h"

namespace game {
namespace {

using namespace dtos::inventory;

DebugUnitsLevelUp MakeLevelUp(int32_t levels) {
  DebugUnitsLevelUp request;
  request.set_levels(levels);
  return request;
}

DebugEndCurrentEvent MakeEventEnd(bool startsNext) {
  DebugEndCurrentEvent request;
  request.set_startnext(startsNext);
  request.set_delayminutes(5);
  return request;
}

}  // namespace

// Each click sends its request again. The server's ordinary pushes bring the result.
void AddCheats(DebugElementList& elements) {
  const auto addButton = [&]<class Body>(const char* className, const char* name, msgtypes::MsgType kind, Body body) {
    const auto send = [kind, body = std::move(body)] { ServerConnection().SendMsg(kind, body); };
    elements.Add<DebugButton>(className, name, 1, send);
  };
  addButton("DebugScreenCheatUnitsUnlockAll", "Units Unlock All", msgtypes::DebugUnitsGive, DebugUnitsGive());
  addButton("DebugScreenCheatUnitsLevelUpAll", "Units Level Up", msgtypes::DebugUnitsLevelUp, MakeLevelUp(1));
  addButton("DebugScreenCheatUnitsLevelUpAllToMax", "Units Level Up To Max", msgtypes::DebugUnitsLevelUp,
            MakeLevelUp(15));
  addButton("DebugScreenCheatUnitsAddExp", "Units Add Copies", msgtypes::DebugUnitsAddExp, DebugUnitsAddExp());
  addButton("DebugScreenCheatGiveSoftCurrency", "Give Soft Currency", msgtypes::DebugSoftCurrencyGive,
            DebugSoftCurrencyGive());
  addButton("DebugScreenCheatGiveHardCurrency", "Give Hard Currency", msgtypes::DebugHardCurrencyGive,
            DebugHardCurrencyGive());
  addButton("DebugScreenCheatCampaignUnlockAll", "Campaign Unlock All", msgtypes::DebugCampaignsUnlock,
            DebugCampaignsUnlock());
  addButton("DebugScreenCheatEventsEndCurrent", "Event End Current in 5 mins", msgtypes::DebugEndCurrentEvent,
            MakeEventEnd(false));
  addButton("DebugScreenCheatEventsEndCurrentStartNext", "Event End Current and Start Next in 5 mins",
            msgtypes::DebugEndCurrentEvent, MakeEventEnd(true));
  elements.Add<DebugScreenCheatBattleEnd>("DebugScreenCheatBattleEnd");
  elements.Add<DebugScreenCheatCampaignBypassProgress>("DebugScreenCheatCampaignBypassProgress");
  elements.Add<DebugScreenCheatGivePvPRating>("DebugScreenCheatGivePvPRating");
  elements.Add<DebugScreenCheatLoginReward>("DebugScreenCheatLoginReward");
  elements.Add<DebugScreenCheatStore>("DebugScreenCheatStore");
  elements.Add<DebugScreenCheatTutorials>("DebugScreenCheatTutorials");
}

}  // namespace game
