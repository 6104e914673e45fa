#include "client/player/events/events_service.h"
#include "protocol/campaign_progress.h"
#include "server/story_progress.h"
#include "tests/client/player/online_player.h"
#include "tests/server/small_game.h"

namespace game {
namespace {

class PlayedEventTest : public OnlinePlayerTest {
 protected:
  static EventsService& Events() { return Services::Get<EventsService>(); }

  /// Opens the events, and lets the player win battles with a command for testers.
  void Prepare() {
    Edit([&](server::Account& account) {
      account.add_tags("debug");
      for (int32_t campaign = 0; campaign < 2; ++campaign) {
        server::Finish(account.mutable_progress(), Campaign(Content().campaigns.pvecampaigns(campaign)), 0);
      }
    });
  }

  /// The next event that starts.
  EventCampaignData GoToNextStart() {
    const EventCampaignData next = Events().GetUpcomingEvents().at(0);
    GoTo(next.StartsAt - std::chrono::seconds(5));
    EXPECT_NE(Events().GetDisplayedEvent()->Event.Id(), next.Event.Id());
    int changes = 0;
    Player().EventProgressUpdated.Subscribe(&client_, [&changes] { ++changes; });
    EXPECT_TRUE(game_.RunUntil([&] { return changes > 0; }, 10));
    Player().EventProgressUpdated.UnsubscribeAll(&client_);
    return next;
  }
  void GoTo(UtcTime time) {
    game_.Step(std::chrono::duration<double>(time - Time().UtcNow()).count());
    Settle();
  }

  dtos::validation::ValidateGame Win(const std::string& siege) {
    dtos::validation::MatchRecord start;
    start.set_matchid(++seed_);
    start.set_zozizdataid(siege);
    core::ZozizPlayer player;
    player.set_playerid(Player().PlayerID());
    player.set_isdebuguser(true);
    *player.mutable_army() = Player().MakePlayableArmy(*Player().ActiveArmy());
    for (core::ZozizPlayer& each : server::AddBots(game_.Server.Data(), siege, "", seed_, {player})) {
      *start.add_players() = std::move(each);
    }
    const int32_t number = server::GetPlayerNumber(start, player.playerid());
    RecordedMatch match(game_.Server.Data(), start);
    core::GameInputFrame input;
    *input.add_players() = server::MakeInput(0, number, core::DebugWinCommand()).input();
    match.Play([&] { return &input; });
    dtos::validation::ValidateGame win = match.Record().battle();
    win.set_player(player.playerid());
    win.mutable_match()->set_version(game_.Server.Game().ConfigurationVersion());
    return win;
  }
  /// Returns the soft currency that the win has brought.
  int32_t Submit(const dtos::validation::ValidateGame& win, bool losesLink = false) {
    const int32_t before = Data().Wallet()->soft_currency();
    ServerConnection().SendMsg(msgtypes::ValidateGame, win);
    if (losesLink) Disconnect();
    Settle();
    return Data().Wallet()->soft_currency() - before;
  }

 private:
  int32_t seed_ = 0;
};

TEST_F(PlayedEventTest, GoesOnThroughALostConnectionAndAnEndDuringABattle) {
  Prepare();
  const EventCampaignData event = GoToNextStart();
  const auto running = Events().GetDisplayedEvent();
  EXPECT_EQ(running->Event.Id(), event.Event.Id());
  EXPECT_LT(std::chrono::abs(running->ChangesAt - event.EndsAt), std::chrono::seconds(2));

  const std::string run = Data().EventProgress()->OngoingEvents.at(0).Message.instanceid();
  const auto getSiege = [&](int32_t step) { return GetZoziz(event.Event, 0, step)->gamedata().uid(); };
  const auto getPay = [&](int32_t step) {
    return GetZoziz(event.Event, 0, step)->firsttimerewards().minsoftcurrency();
  };
  Player().SetOnGoingEventCampaign(run, event.Event.Id(), 0);
  EXPECT_EQ(Submit(Win(getSiege(0)), true), getPay(0));
  EXPECT_EQ(Data().NextZozizInOnGoingEventCampaign(), 1);
  const auto getMessage = [&] { return &Data().EventProgress()->GetEvent(run)->Message; };
  EXPECT_TRUE(IsZozizCompleted(getMessage(), event.Event.Id(), 0, 0));

  ServerRequest reset;
  Player().ResetEventProgress(event.Event, 0, &reset);
  Settle();
  EXPECT_EQ(Data().NextZozizInOnGoingEventCampaign(), 0);
  EXPECT_LT(Submit(Win(getSiege(0))), getPay(0));
  EXPECT_EQ(Submit(Win(getSiege(1))), getPay(1));

  const auto last = Win(getSiege(2));
  GoTo(event.EndsAt + std::chrono::minutes(5));
  EXPECT_TRUE(game_.RunUntil([] { return !Data().OnGoingEvent(); }));
  EXPECT_NE(Events().GetDisplayedEvent()->Event.Id(), event.Event.Id());
  EXPECT_EQ(Submit(last), getPay(2));

  // The next event is another one. After that, this one begins afresh.
  GoToNextStart();
  const auto* again = &Data().EventProgress()->OngoingEvents.at(0).Message;
  EXPECT_EQ(again->unlockedcampaigns(0).id(), event.Event.Id());
  EXPECT_NE(again->instanceid(), run);
  EXPECT_FALSE(IsZozizCompleted(again, event.Event.Id(), 0, 0));
  EXPECT_EQ(Submit(last), 0);
  EXPECT_EQ(Submit(Win(getSiege(0))), getPay(0));
}

}  // namespace
}  // namespace game
