/*
 * Checks that a running client and the server hold the same state of one player. The check takes a
 * copy of the server's account and goes through the wallet, units, armies, forges, campaigns,
 * events, league, alliance, login rewards and store, comparing messages by their debug text. Where
 * the server derives a value instead of storing it, the check computes it with the server's own
 * code. Most differences are reported without ending the check, so one run shows as many as
 * possible.
 */
#pragma once

#include <gmock/gmock.h>

#include <algorithm>
#include <map>
#include <string>

#include "client/player/alliances/alliance_service.h"
#include "client/player/events/events_service.h"
#include "client/player/leagues/league_service.h"
#include "client/player/login_rewards/login_reward_service.h"
#include "client/player/store/store_service.h"
#include "engine/localization/number_format.h"
#include "server/alliances.h"
#include "server/event_progress.h"
#include "server/standings.h"
#include "server/story_progress.h"
#include "tests/client/menus/game_user.h"

namespace game {

/// By their ids, because the client keeps them in the order in which they arrived.
template <class Records>
std::map<std::string, std::string> ToTexts(const Records& records) {
  // The map sorts by id, which hides the order of arrival. It also hides duplicates: of two
  // records with the same id, only the last one is compared.
  std::map<std::string, std::string> texts;
  for (const auto& record : records) texts[record.id()] = record.ShortDebugString();
  return texts;
}
template <class T>
std::map<std::string, std::string> ToTexts(const std::vector<Shared<T>>& records) {
  // The same for records that the client holds through shared pointers.
  std::map<std::string, std::string> texts;
  for (const auto& record : records) texts[record->id()] = record->ShortDebugString();
  return texts;
}

/// Compares all that a client knows about its player with what the server stores. Nothing may be under way between
/// them, and the player is on the main menu.
inline void ExpectAgreement(OnlineGame& game, GameUser& user) {
  server::GameServer& server = game.Server.Game();
  // A copy, so what follows compares with one moment of the account.
  const server::Account account = user.Account();
  const LocalPlayerData& known = user.Data().Data();
  // Several clients can run in one test. This one has to be in use before the Services::Get calls
  // below, which would otherwise answer for another player.
  user.Client.Use();
  const auto expectSame = [](const char* what, const auto& onClient, const auto& onServer) {
    EXPECT_EQ(onClient.ShortDebugString(), onServer.ShortDebugString()) << what;
  };

  expectSame("wallet", *known.Wallet(), account.wallet());
  // Looks at the screen too, since the data can be right while the menu still shows an old amount.
  // This is why the player has to be on the main menu.
  EXPECT_TRUE(user.Player().Sees(OnScreen::Text(FormatNumber(account.wallet().soft_currency())).Inside("Gold")));
  EXPECT_TRUE(user.Player().Sees(OnScreen::Text(FormatNumber(account.wallet().hard_currency())).Inside("Gems")));
  EXPECT_EQ(ToTexts(known.Units()), ToTexts(account.units()));
  // Goes by the server's list. An army that only the client knows isn't noticed.
  for (const dtos::inventory::Army& army : account.armies()) {
    expectSame("army", known.GetArmy(army.id())->Stored(), army);
  }

  // Whole seconds, like readyat. A forge that was ready 50 s ago counts as 0 s left and not as
  // -50.
  const int64_t now = ToEpochSeconds(game.Server.Now());
  for (const server::Forge& forge : account.forges()) {
    const auto shown = known.GetForge(forge.id());
    if (forge.type() != dtos::inventory::Free) {
      EXPECT_EQ(shown->Message.keyid(), forge.keyid());
    }
    // Ready to craft means that there is a key and its charging hasn't begun, which the server
    // writes as a readyat of 0.
    EXPECT_EQ(IsReadyToCraft(shown->Message), !forge.keyid().empty() && forge.readyat() == 0) << forge.id();
    // The client counts from the arrival of the message, which may have been held up.
    EXPECT_NEAR(TimeRemaining(*shown, game.Server.Now()),
                static_cast<double>(std::max<int64_t>(0, forge.readyat() - now)), 20)
        << forge.id();
  }
  for (const server::BonusKeyMeter& meter : account.bonuskeys()) {
    EXPECT_EQ(known.GetBonusKey(meter.type())->Message.score(), meter.wins());
  }

  const core::CampaignLibrary& library = server.Data().campaigns;
  expectSame("campaigns", *known.CampaignProgress(), server::GetCampaignProgress(account, library));
  const auto running = server.Events()->GetRunning(game.Server.Now());
  // Ends the whole check if the numbers differ, because the loop below uses the same index for
  // both lists. It also expects both to have the same order.
  ASSERT_EQ(known.EventProgress()->OngoingEvents.size(), running.size());
  for (size_t i = 0; i < running.size(); ++i) {
    expectSame("event", known.EventProgress()->OngoingEvents[i].Message.unlockedcampaigns(0),
               server::GetEventProgress(account, library, running[i]));
  }

  const LeagueService& leagues = Services::Get<LeagueService>();
  // Made anew from the disk, so it reads what is stored and not what a running object remembers.
  const auto standing = server::Standings(game.Server.Disk(), server.Data(), game.Server.Now()).GetPlayerData(account);
  EXPECT_EQ(leagues.PlayerRating(), standing.elo());
  EXPECT_EQ(leagues.CurrentArenaId(), standing.arena());
  EXPECT_EQ(leagues.HasClaimableLeagues(), !standing.claimableleagues().empty());
  // Without a league the client has no id to ask for, so it is compared as an empty text, which is
  // what the standing holds then.
  EXPECT_EQ(leagues.IsAssignedToLeague() ? leagues.CurrentLeague()->Message.id() : "", standing.league());

  AllianceService& alliances = Services::Get<AllianceService>();
  server::Alliances stored(game.Server.Disk(), game.Server.Now());
  const AllianceInfo alliance = stored.GetOf(account.id());
  EXPECT_EQ(alliances.PlayerAllianceID(), alliance.id());
  // An empty id means that the player is in no alliance, and then there is neither a feed nor a
  // member list to compare.
  if (!alliance.id().empty()) {
    expectSame("alliance", *alliances.GetPlayerAllianceInfo(), alliance);
    std::vector<int64_t> shown, written;
    for (const auto& entry : alliances.CommsFeedMessages()) shown.push_back(entry->id());
    const dtos::alliancemessaging::CommsFeedMsgs feed = stored.GetFeed(alliance.id());
    for (const auto& entry : feed.msgs()) written.push_back(entry.id());
    // Vectors, unlike the maps above, also compare order and repetition, so a message shown twice
    // is a difference.
    EXPECT_EQ(shown, written);
  }

  const LoginRewardService& calendar = Services::Get<LoginRewardService>();
  EXPECT_EQ(calendar.CurrentRewardIndex(), account.loginrewardsclaimed());
  // The division gives the number of the day since the epoch: 172,800 s is day 2, so a reward last
  // claimed on day 1 can be followed by another, and one claimed on day 2 can't.
  EXPECT_EQ(calendar.IsCurrentRewardClaimable(), account.lastloginrewardday() < now / (24 * 3600));
  EXPECT_EQ(ToTexts(Services::Get<StoreService>().UnitOffer()->Stored().Message.unitslisting()),
            ToTexts(account.unitoffer().unitslisting()));
  EXPECT_EQ(known.UserName, account.name());
}

}  // namespace game
