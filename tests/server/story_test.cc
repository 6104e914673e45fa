#include "protocol/campaign_progress.h"
#include "protocol/countdowns.h"
#include "tests/server/server_fixture.h"

namespace game::server {
namespace {

using StoryTest = ServerTest;
using dtos::inventory::PlayReward;
using dtos::validation::GameValidated;

/// For each campaign and difficulty: "locked", or the next siege and the highest one won.
std::string DescribeProgress(const TestClient& client) {
  const auto progress = client.Last<dtos::inventory::CampaignProgress>();
  std::string text;
  for (const auto& campaign : progress.unlockedcampaigns()) {
    for (int32_t i = 0; i < campaign.difficulties_size(); ++i) {
      const auto& each = campaign.difficulties().at(i);
      text += each.state() == dtos::inventory::LOCKED ? "locked "
                                                      : fmt::format("{}/{} ", each.zoziz(), each.highestplayedzoziz());
    }
    text += "| ";
  }
  return text;
}

TEST_F(StoryTest, WinsLeadThroughTheCampaignsAndPay) {
  TestClient& client = NewPlayer();
  EXPECT_THAT(WinSiege(client, "first"),
              ElementsAre(msgtypes::GameValidated, msgtypes::CampaignProgress, msgtypes::WalletBalance, msgtypes::Units,
                          msgtypes::Forges, msgtypes::ProgressKeys, msgtypes::PlayReward));
  EXPECT_TRUE(client.Last<GameValidated>().haswon());
  EXPECT_TRUE(client.Last<GameValidated>().clientandserverresultsequal());
  EXPECT_EQ(DescribeProgress(client), "1/0 locked | ");
  EXPECT_EQ(ProtoUtils::ToJson(client.Last<PlayReward>()), R"({"softCurrency":30,"forgeId":"PvE_1","keyId":"bronze"})");
  EXPECT_TRUE(IsReadyToCraft(client.Last<dtos::inventory::Forges>().forges(0)));

  // This one has a bot, and a key that opens at once.
  const Kinds answers = WinSiege(client, "second");
  EXPECT_THAT(Kinds(answers.end() - 2, answers.end()), ElementsAre(msgtypes::GachaReward, msgtypes::PlayReward));
  EXPECT_EQ(ProtoUtils::ToJson(client.Last<dtos::inventory::GachaReward>()),
            R"({"keyId":"lesson","softCurrency":5,"units":[{"unitId":"shrine","count":2}]})");
  EXPECT_EQ(client.GetUnit("shrine").xp(), 2);
  EXPECT_EQ(DescribeProgress(client), "0/1 0/-1 | 0/-1 locked | ");

  WinSiege(client, "first_hard");
  EXPECT_EQ(ProtoUtils::ToJson(client.Last<PlayReward>()), R"({"keyId":"bronze","hardCurrency":3})");  // no room
  EXPECT_EQ(AccountOf(client).forges(1).keyid(), "");

  WinSiege(client, "first", 2);
  EXPECT_EQ(client.Last<PlayReward>().softcurrency(), 10);
  EXPECT_EQ(DescribeProgress(client), "1/1 0/0 | 0/-1 locked | ");
  client.Ask(msgtypes::ResetCampaign, FromYaml<dtos::inventory::ResetCampaign>("zozizId: first"));
  EXPECT_EQ(DescribeProgress(client), "0/1 0/0 | 0/-1 locked | ");
  EXPECT_EQ(ProtoUtils::ToJson(AccountOf(client).wallet()), R"({"softCurrency":145,"hardCurrency":8})");
}

TEST_F(StoryTest, ThePlayerMayPickAnotherArmyAfterTheBotWasGenerated) {
  TestClient& client = NewPlayer();
  WinSiege(client, "first");
  Edit(client, [](Account& account) { FindUnit(account, "knight")->set_level(3); });
  auto record = PlaySiege(Server.Data(), client, "second");
  // The spare army has a higher average level, and would have got a stronger bot.
  record.mutable_match()->mutable_players(0)->mutable_army()->mutable_units()->DeleteSubrange(1, 2);
  EXPECT_EQ(client.Ask(msgtypes::ValidateGame, record).back(), msgtypes::PlayReward);
}

TEST_F(StoryTest, TheServersOwnResultCounts) {
  TestClient& client = NewPlayer();
  const Account before = AccountOf(client);
  auto lost = PlaySiege(Server.Data(), client, "first", 1, false);
  lost.mutable_clientresult()->set_winningfaction(0);
  EXPECT_THAT(client.Ask(msgtypes::ValidateGame, lost), ElementsAre(msgtypes::GameValidated));
  const auto verdict = client.Last<GameValidated>();
  EXPECT_FALSE(verdict.haswon() || verdict.isdraw() || verdict.clientandserverresultsequal());
  EXPECT_EQ(verdict.result().winningfaction(), -1);

  // A debug command counts only with the account's tag.
  *(*lost.mutable_match()->mutable_input()->mutable_inputframes())[0].add_players() =
      MakeInput(0, 0, core::DebugWinCommand()).input();
  client.Ask(msgtypes::ValidateGame, lost);
  EXPECT_TRUE(AreEqual(AccountOf(client), before));
  Edit(client, [](Account& account) { account.add_tags("debug"); });
  lost.mutable_match()->mutable_players(0)->set_isdebuguser(true);
  client.Ask(msgtypes::ValidateGame, lost);
  EXPECT_TRUE(client.Last<GameValidated>().haswon());
}

TEST_F(StoryTest, AMatchPaysOnce) {
  TestClient& first = NewPlayer();
  const auto record = PlaySiege(Server.Data(), first, "first");

  // From two connections, while the first validation is still running.
  Server.HoldsWork = true;
  first.Send(msgtypes::ValidateGame, record);
  Server.RunFor(1s);
  EXPECT_FALSE(first.IsAcknowledged());
  TestClient& second = Connect();
  second.Token = first.Token;
  second.LogIn();
  second.Send(msgtypes::ValidateGame, record);
  Server.RunFor(1s);
  Server.HoldsWork = false;
  second.AwaitAck();
  EXPECT_EQ(second.Last<PlayReward>().softcurrency(), 30);

  // And again, when another siege is the next one, and when this one is.
  const auto submitAgain = [&] {
    const Account before = AccountOf(second);
    EXPECT_THAT(second.Ask(msgtypes::ValidateGame, record), ElementsAre(msgtypes::GameValidated, msgtypes::PlayReward));
    EXPECT_TRUE(second.Last<GameValidated>().haswon() && second.Last<GameValidated>().clientandserverresultsequal());
    EXPECT_EQ(second.Last<PlayReward>().softcurrency(), 0);
    EXPECT_TRUE(AreEqual(AccountOf(second), before));
  };
  submitAgain();
  second.Ask(msgtypes::ResetCampaign, FromYaml<dtos::inventory::ResetCampaign>("zozizId: first"));
  submitAgain();
  EXPECT_EQ(AccountOf(second).wallet().soft_currency(), 130);
}

TEST_F(StoryTest, WhoeverWaitsForTheRefereeIsntSilent) {
  TestClient& client = NewPlayer();
  Server.HoldsWork = true;
  client.Send(msgtypes::ValidateGame, PlaySiege(Server.Data(), client, "first"));
  Server.RunFor(3min);
  Server.HoldsWork = false;
  EXPECT_EQ(client.AwaitAck().back(), msgtypes::PlayReward);
  Server.RunFor(1s);
  EXPECT_TRUE(client.IsConnected());
}

TEST_F(StoryTest, AWinThatComesAfterTheSiegeWasWonElsewherePaysNothing) {
  TestClient& client = NewPlayer();
  const auto delayed = PlaySiege(Server.Data(), client, "first", 2);
  WinSiege(client, "first");
  ExpectUnchanged(client, msgtypes::ValidateGame, delayed,
                  {msgtypes::GameValidated, msgtypes::CampaignProgress, msgtypes::PlayReward});
  EXPECT_TRUE(client.Last<GameValidated>().haswon());
  EXPECT_EQ(ProtoUtils::ToJson(client.Last<PlayReward>()), R"({"replay":true})");
}

TEST(SiegeProgressTest, ANewSiegeClosesNothingThatWasUnlocked) {
  GameData data = SmallGame();
  core::Campaign* campaign = data.campaigns.mutable_pvecampaigns(0);
  SiegeProgress progress;
  for (const int32_t siege : {0, 1}) RecordWin(&progress, Campaign(*campaign), {0, 0, siege});
  *campaign->mutable_difficulties(0)->add_sieges() = data.campaigns.pvecampaigns(1).difficulties(0).sieges(0);
  EXPECT_TRUE(IsFinished(progress, Campaign(*campaign), 0));
  EXPECT_EQ(ShowProgress(progress, Campaign(*campaign)).difficulties().at(1).state(), dtos::inventory::PLAYABLE);
}

TEST_F(StoryTest, AnUpgradeThatIsCarriedOutDuringASiegeDoesntSpoilIt) {
  TestClient& client = NewPlayer();
  WinSiege(client, "first");
  const auto record = PlaySiege(Server.Data(), client, "second");  // with a bot of the army's strength
  Edit(client, [](Account& account) { FindUnit(account, "knight")->set_level(3); });
  EXPECT_EQ(client.Ask(msgtypes::ValidateGame, record).back(), msgtypes::PlayReward);
}

}  // namespace
}  // namespace game::server
