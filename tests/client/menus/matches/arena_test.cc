#include "client/menus/arena/arena_display.h"
#include "client/menus/leagues/leaderboard.h"
#include "client/player/tutorial/tutorial_service.h"
#include "tests/client/menus/matches/contender.h"

namespace game {

namespace {

using testing::ElementsAre;
using State = ArenaDisplay::State;

/// Somebody who may play Versus.
class ArenaTest : public testing::Test {
 protected:
  ArenaTest() { player_.UnlockVersus(); }

  void SetRating(int32_t rating) {
    player_.Edit([=](server::Account& account) {
      account.set_rating(rating);
      account.set_arena(0);  // the next login finds the one for the rating
    });
  }
  std::vector<State> States() {
    player_.Client.Use();
    std::vector<State> states;
    for (const auto& card : CurrentScene().FindComponents<ArenaDisplay>()) states.push_back(card->GetState());
    return states;
  }

  /// The player's league as the server would send it if it had that many members.
  dtos::league::Leagues MakeTable(int members, int ownRank) {
    const char* const names[] = {"Nightshade", "Wilhelmina the Tall", "Крепость", "<size=90>Boo</size>", "Mossback"};
    dtos::league::Leagues leagues;
    dtos::league::League& league = *leagues.add_list();
    league = player_.Client.Get<LeagueService>().CurrentLeague()->Message;
    league.clear_members();
    for (int rank = 1; rank <= members; ++rank) {
      dtos::league::LeagueMember& member = *league.add_members();
      member.set_rank(rank);
      member.set_elo(1704 - 21 * rank);
      member.set_nic(rank == ownRank ? "Ashkeeper" : names[static_cast<size_t>(rank) % std::size(names)]);
      member.set_playerid(rank == ownRank ? player_.Id : std::to_string(rank));
    }
    return leagues;
  }
  void Push(const dtos::league::Leagues& leagues) {
    game_.Server.Game().Push(player_.Id, msgtypes::Leagues, leagues);
    player_.Player().Wait(0.5);
  }

  OnlineGame game_;
  Contender player_{game_, Draws::ForPictures};
};

TEST_F(ArenaTest, OpensAtThePlayersArenaAndReturnsThereForTheMatch) {
  SetRating(700);
  player_.OpenArena();
  player_.Player().Wait(1);
  player_.TakePictures("arena");
  player_.Expect(
      "An open field. Both gates send reinforcements, critical hits deal 2.5 times the damage, and after one minute "
      "cards "
      "recharge twice as fast.");
  EXPECT_THAT(States(), ElementsAre(State::Completed, State::Normal, State::Locked));
  EXPECT_TRUE(player_.Player().Sees(OnScreen::Text("500–1,000")));
  EXPECT_TRUE(player_.Player().Sees(OnScreen::Text("Season 1")));

  player_.Player().Drag(Vector2(900, 400), Vector2(400, 400));
  player_.Player().Wait(1);
  player_.TakePicture("arena_locked");
  EXPECT_TRUE(player_.Player().Sees(OnScreen::Text("1,000+")));
  EXPECT_FALSE(player_.Player().Sees("Details/Play"));
  player_.Tap("Details/Rewards");
  player_.Player().WaitFor(OnScreen::Text("Two Bridges").Inside("Title"));
  player_.Player().PressBack();

  for (int i = 0; i < 2; ++i) {
    player_.Player().WaitUntilUsable("Arenas");
    player_.Player().Drag(Vector2(500, 400), Vector2(1000, 400));
    player_.Player().Wait(1);
  }
  EXPECT_TRUE(player_.Player().Sees(OnScreen::Text("Twin Gates")));
  player_.Tap("Details/Play");
  player_.Player().WaitFor(OnScreen::Text("The Rift"), 1);
  EXPECT_TRUE(player_.IsAt("Arena"));
  player_.WaitUntilAt("Search", 2);
}

TEST_F(ArenaTest, TheLeaderboardFindsThePlayerAndFollowsTheMatchesOfOthers) {
  player_.OpenArena();
  player_.Tap("League/Leaderboard");
  player_.Player().Wait(1);
  player_.TakePictures("leaderboard_1");
  player_.Player().PressBack();
  player_.Player().WaitUntilUsable("League/Leaderboard");

  Push(MakeTable(50, 37));
  player_.Player().WaitFor(OnScreen::Text("Rank 37\nof 50"));
  player_.Tap("League/Leaderboard");
  player_.Player().Wait(1);
  player_.TakePictures("leaderboard_50");
  EXPECT_TRUE(player_.Player().Sees(OnScreen::Text("ASHKEEPER"))) << "the table opens at the player's row";
  EXPECT_TRUE(player_.Player().Sees(OnScreen::Text("<SIZE=90>BOO</SIZE>"))) << "names are shown literally";

  dtos::league::Leagues later = MakeTable(50, 36);
  later.mutable_list(0)->mutable_members(35)->set_elo(1234);
  Push(later);
  EXPECT_TRUE(player_.Player().Sees(OnScreen::Text("1,234"))) << "the player's place in the list is kept";
}

TEST_F(ArenaTest, TheMenuShowsTheRankOnceTheTutorialIsDone) {
  player_.OpenArena();
  player_.Client.Get<TutorialService>().MarkAllChaptersDone();
  player_.Player().PressBack();
  player_.Expect("Rank 1");
  dtos::league::Leagues table = MakeTable(50, 37);
  table.mutable_list(0)->set_secondsuntilend(20 * 3600 + 53 * 60);  // the widest text
  Push(table);
  player_.Expect("Rank 37");
  player_.TakePictures("menu_rank");

  player_.Player().Wait(31);
  player_.Tap("MainMenu/Army");
  player_.Player().PressBack();
  player_.Expect("Rank 1");
}

TEST(Leaderboard, PutsEveryMemberIntoTheTierOfTheirPrize) {
  struct Band {
    int From, To;
    std::vector<std::string> Keys;
    int Gold = 0;
  };
  const struct {
    std::vector<Band> Bands;
    std::vector<int> Ranks;
    std::string Tiers;
  } cases[] = {
      {{{1, 1, {"Gamma"}}, {2, 5, {"Beta"}}, {6, 10, {}, 100}}, {1, 5, 6, 12}, "1: 1, 2: 5, 3: 6 12"},
      {{{1, 1, {"Gamma"}}, {2, 5, {"Beta", "nonsense"}}}, {1, 5, 6, 12}, "1: 1, 2: 5, 3 without prize: 6 12"},
      {{{1, 1, {"Gamma"}}, {2, 5, {"Beta"}}}, {1}, "1: 1, 2:"},
      {{}, {0, 1, 2}, "1 without prize: 1 2"},
      {{{1, 1, {"Gamma"}}}, {}, ""},
  };
  for (const auto& [bands, ranks, expected] : cases) {
    dtos::league::League league;
    for (const Band& band : bands) {
      dtos::league::LeagueReward& reward = *league.add_rewards();
      reward.set_fromrank(band.From);
      reward.set_torank(band.To);
      reward.set_sc(band.Gold);
      for (const std::string& key : band.Keys) reward.add_keytypes(key);
    }
    for (const int rank : ranks) league.add_members()->set_rank(rank);

    std::string shown;
    for (const LeaderboardTier& tier : CreateTiersFromLeague(league)) {
      shown +=
          fmt::format("{}{}{}:", shown.empty() ? "" : ", ", tier.Number, tier.HasRewards() ? "" : " without prize");
      for (const auto& member : tier.Members) shown += fmt::format(" {}", member.rank());
    }
    EXPECT_EQ(shown, expected);
  }
}

}  // namespace

}  // namespace game
