#include "tests/server/server_fixture.h"

namespace game::server {
namespace {

using dtos::account::ConnectToExistingGameResult;

class AccountsTest : public ServerTest {
 protected:
  static std::string GetLinkCode(TestClient& client) {
    client.Ask(msgtypes::StartDeviceLink, dtos::account::StartDeviceLink());
    return client.Last<dtos::account::DeviceLinkToken>().token();
  }

  static ConnectToExistingGameResult ConnectWith(TestClient& client, const std::string& yaml) {
    client.Ask(msgtypes::ConnectToExistingGame, FromYaml<dtos::account::ConnectToExistingGame>(yaml));
    return client.Last<ConnectToExistingGameResult>();
  }
  static ConnectToExistingGameResult TypeCode(TestClient& client, const std::string& code) {
    return ConnectWith(client, "deviceLinkToken: '" + code + "'");
  }

  std::string GetPlayerOf(const std::string& token) {
    TestClient& device = Connect();
    device.Token = token;
    device.LogIn();
    return device.PlayerId;
  }
};

TEST_F(AccountsTest, ChangesNamesByTheClientsRules) {
  using dtos::account::ChangeNameFailed;
  TestClient& client = Connect();
  client.LogIn(std::string(1000, 'x'));
  EXPECT_EQ(client.Last<dtos::account::LoggedIn>().username(), "commander");
  const auto rename = [&](const std::string& name) {
    return client.Ask(msgtypes::ChangeName, FromYaml<dtos::account::Name>("name: " + name));
  };
  rename("ab");
  EXPECT_EQ(client.Last<ChangeNameFailed>().reason(), ChangeNameFailed::WRONGLENGHT);
  EXPECT_THAT(rename("Arthur"), ElementsAre(msgtypes::NameChanged));
  EXPECT_EQ(client.Last<dtos::account::NameChanged>().timesnamechanged(), 1);
  rename("Merlin");
  EXPECT_EQ(client.Last<ChangeNameFailed>().reason(), ChangeNameFailed::ENOUGHTIMES);

  Edit(client, [](Account& account) { account.add_tags("tester"); });
  const auto login = client.Last<dtos::account::LoggedIn>();
  EXPECT_EQ(login.username(), "Arthur");
  EXPECT_EQ(login.timesnamechanged(), 1);
  EXPECT_THAT(login.tags(), ElementsAre("Allow-Alliances", "tester"));
  client.Ask(msgtypes::SupportTagsRequest, dtos::account::StartSupportTagsRequest());
  EXPECT_THAT(client.Last<dtos::account::SupportTags>().tags(), ElementsAre("Allow-Alliances", "tester"));
}

TEST_F(AccountsTest, KeepsALimitedAmountOfClientData) {
  using dtos::account::ClientDataSet;
  TestClient& client = NewPlayer();
  EXPECT_THAT(client.Ask(msgtypes::ClientDataSet, FromYaml<ClientDataSet>("{key: Story, value: one}")), IsEmpty());
  client.Ask(msgtypes::ClientDataDel, FromYaml<dtos::account::ClientDataDel>("key: OnGoingCampaign"));
  Reconnect(client);
  EXPECT_EQ(ProtoUtils::ToJson(client.Last<dtos::account::ClientData>()), R"({"data":{"Story":"one"}})");

  ClientDataSet entry;
  entry.set_value(std::string(40'000, 'x'));
  ExpectRefused(client, msgtypes::ClientDataSet, entry, "too large");
  for (int i = 1; i < 64; ++i) client.Ask(msgtypes::ClientDataSet, FromYaml<ClientDataSet>(fmt::format("key: {}", i)));
  ExpectRefused(client, msgtypes::ClientDataSet, FromYaml<ClientDataSet>("key: more"), "too large");
}

TEST_F(AccountsTest, ALinkCodeGivesANewTokenOnceAndLeavesNoSecretBehind) {
  TestClient& owner = NewPlayer();
  TestClient& other = NewPlayer();
  EXPECT_EQ(TypeCode(owner, GetLinkCode(owner)).authtoken(), owner.Token);

  const std::string code = GetLinkCode(owner);
  EXPECT_EQ(code.size(), 8);
  const std::string token = TypeCode(other, code).authtoken();
  EXPECT_NE(token, owner.Token);

  std::string stored;
  for (const auto& table : Server.Game().Db().Query("SELECT name FROM sqlite_master WHERE type = 'table'")) {
    for (const auto& row : Server.Game().Db().Query("SELECT * FROM " + table.Text(0))) {
      for (const std::string& column : row.Columns) stored += column;
    }
  }
  for (const auto& [type, text] : Server.LogLines) stored += text;
  EXPECT_THAT(stored, HasSubstr(owner.PlayerId));
  for (const std::string& secret : {code, token, owner.Token}) EXPECT_EQ(stored.find(secret), std::string::npos);

  Reconnect(other);
  other.AskAgain();
  EXPECT_EQ(other.Last<ConnectToExistingGameResult>().authtoken(), token);
  EXPECT_EQ(TypeCode(other, code).result(), ConnectToExistingGameResult::INVALID_ID);
  EXPECT_EQ(GetPlayerOf(token), owner.PlayerId);
  EXPECT_EQ(GetPlayerOf(owner.Token), owner.PlayerId);
}

TEST_F(AccountsTest, LinkCodesExpireAndCantBeGuessed) {
  TestClient& owner = NewPlayer();
  const std::string code = GetLinkCode(owner);
  const auto guess = [&](TestClient& guesser) {
    for (int i = 0; i < 5; ++i) TypeCode(guesser, "AAAAAAAA");
  };
  const auto isAccepted = [&](TestClient& client, const std::string& typed) {
    return !TypeCode(client, typed).authtoken().empty();
  };
  TestClient& guesser = NewPlayer("cafe");
  guess(guesser);
  EXPECT_FALSE(isAccepted(guesser, code));
  for (int i = 1; i < 50; ++i) guess(NewPlayer("cafe"));
  EXPECT_TRUE(isAccepted(NewPlayer("cafe"), code));  // others there can still link their devices
  for (int i = 50; i < 200; ++i) guess(NewPlayer("cafe"));
  EXPECT_FALSE(isAccepted(NewPlayer("cafe"), GetLinkCode(owner)));
  EXPECT_TRUE(isAccepted(NewPlayer("home"), GetLinkCode(owner)));

  const std::string old = GetLinkCode(owner);
  Server.Step(10min);
  EXPECT_FALSE(isAccepted(NewPlayer("home"), old));
  EXPECT_TRUE(isAccepted(NewPlayer("cafe"), GetLinkCode(NewPlayer())));
}

TEST_F(AccountsTest, LinksEachPlatformIdentityToOneAccount) {
  using Result = dtos::account::LinkGoogleAccountResult;
  TestClient& owner = NewPlayer();
  TestClient& other = NewPlayer();
  const auto link = [](TestClient& client, const std::string& proof) {
    client.Ask(msgtypes::LinkGoogle,
               FromYaml<dtos::account::LinkGoogleAccount>("account: {authCode: '" + proof + "'}"));
    return client.Last<Result>().result();
  };
  EXPECT_EQ(ConnectWith(owner, "googleAccount: {authCode: 'stand-in:ann:1'}").result(),
            ConnectToExistingGameResult::GAME_NOT_FOUND);
  EXPECT_EQ(link(owner, "stand-in:ann:1"), Result::INVALID_AUTH_CODE);  // used up
  EXPECT_EQ(link(owner, "ann"), Result::INVALID_AUTH_CODE);
  EXPECT_EQ(link(owner, "stand-in:ann:2"), Result::OK);
  EXPECT_EQ(link(other, "stand-in:ann:3"), Result::GOOGLE_ACCOUNT_ALREADY_LINKED);
  EXPECT_EQ(link(owner, "stand-in:bob:4"), Result::GAME_ALREADY_LINKED_TO_ANOTHER_GOOGLE_ACCOUNT);
  EXPECT_EQ(ConnectWith(owner, "googleAccount: {authCode: 'stand-in:ann:5'}").authtoken(), owner.Token);

  // A signature can be used again, but only for its own player. This one is "stand-in:ann:1".
  const std::string signature = "signature: c3RhbmQtaW46YW5uOjE=";
  other.Ask(msgtypes::LinkGameCenter,
            FromYaml<dtos::account::LinkGameCenterAccount>("account: {playerID: ann, " + signature + "}"));
  EXPECT_EQ(ConnectWith(owner, "gameCenterAccount: {playerID: bob, " + signature + "}").result(),
            ConnectToExistingGameResult::INVALID_ID);
  EXPECT_EQ(GetPlayerOf(ConnectWith(owner, "gameCenterAccount: {playerID: ann, " + signature + "}").authtoken()),
            other.PlayerId);

  Server.Settings.TrustStandIns = false;
  Server.Restart();
  EXPECT_EQ(ConnectWith(NewPlayer(), "googleAccount: {authCode: 'stand-in:ann:6'}").authtoken(), "");
}

TEST_F(AccountsTest, StoresArmiesAndChargesUpgrades) {
  TestClient& client = NewPlayer();
  Give(client, "witch", 1);
  const auto update = FromYaml<dtos::inventory::ArmyUpdate>(
      "army: {id: spare, name: Coven, slots: [{slotRule: HERO}, {slotRule: HERO, unitId: witch}]}");
  EXPECT_THAT(client.Ask(msgtypes::ArmyUpdate, update), IsEmpty());
  Give(client, "knight", 15);
  Give(client, "spark", 4);
  Edit(client, [](Account& account) { AddCurrency(account, {.Gold = 260}); });
  EXPECT_TRUE(AreEqual(client.Last<dtos::inventory::Armies>().armies(1), update.army()));

  client.Ask(msgtypes::UnitLevelUp, FromYaml<dtos::inventory::UnitLevelUp>("unit_id: knight"));
  client.Ask(msgtypes::UnitRankUp, FromYaml<dtos::inventory::UnitRankUp>("unit_id: knight"));
  EXPECT_EQ(client.GetUnit("knight").level(), 3);
  EXPECT_EQ(client.GetUnit("knight").xp(), 1);
  EXPECT_EQ(client.GetUnit("spark").xp(), 1);
  EXPECT_EQ(client.Last<dtos::inventory::WalletBalance>().soft_currency(), 0);
}

TEST_F(AccountsTest, UpgradesThatComeTooLateOrTooEarlyChangeNothing) {
  TestClient& client = NewPlayer();
  const auto expectNoUpgrade = [&](bool isRankUp, const std::string& unit) {
    SCOPED_TRACE(unit);
    ExpectUnchanged(client, isRankUp ? msgtypes::UnitRankUp : msgtypes::UnitLevelUp,
                    FromYaml<dtos::inventory::UnitLevelUp>("unit_id: " + unit),
                    {msgtypes::WalletBalance, msgtypes::Units});
  };
  expectNoUpgrade(false, "knight");  // lacks experience
  Give(client, "knight", 100);
  Give(client, "spark", 3);
  expectNoUpgrade(false, "spark");  // has no further level
  expectNoUpgrade(true, "knight");  // needs the other kind of upgrade
  Edit(client, [](Account& account) { FindUnit(account, "knight")->set_level(2); });
  expectNoUpgrade(false, "knight");
  expectNoUpgrade(true, "knight");  // lacks soft currency
  Edit(client, [](Account& account) {
    AddCurrency(account, {.Gold = 1000});
    FindUnit(account, "spark")->set_xp(2);
  });
  expectNoUpgrade(true, "knight");  // lacks catalysts
  Edit(client, [](Account& account) { FindUnit(account, "knight")->set_level(3); });
  expectNoUpgrade(false, "knight");
}

TEST_F(AccountsTest, AnArmyThatBreaksTheRulesIsReplacedByTheStoredOne) {
  TestClient& client = NewPlayer();
  Give(client, "witch", 1);
  const char* armies[] = {
      "{id: spare, slots: [{slotRule: HERO, unitId: knight}, {slotRule: HERO, unitId: knight}]}",
      "{id: spare, slots: [{slotRule: HERO, unitId: knight}, {slotRule: HERO, unitId: witch}]}",
      "{id: spare, slots: [{slotRule: HERO, unitId: totem}, {slotRule: HERO}]}",
      "{id: spare, slots: [{slotRule: HERO, unitId: dragon}, {slotRule: HERO}]}",
      // not owned
      "{id: main, slots: [{slotRule: HERO}, {slotRule: HERO}, {slotRule: BASICUNIT, unitId: shrine}]}",
  };
  // The client applies its unacknowledged updates to the armies that it receives.
  client.OnMessage = [&](const NetworkMessage& message) {
    EXPECT_EQ(client.IsAcknowledged(), message.msgType == msgtypes::Armies);
  };
  for (const char* army : armies) {
    SCOPED_TRACE(army);
    const auto update = FromYaml<dtos::inventory::ArmyUpdate>(fmt::format("army: {}", army));
    ExpectUnchanged(client, msgtypes::ArmyUpdate, update, {msgtypes::Armies});
  }
}

TEST_F(AccountsTest, AnAccountOfAnEarlierBuildGetsWhatNewOnesHave) {
  TestClient& client = NewPlayer();
  WinSiege(client, "first");  // a key lies in the first forge
  const Account before = AccountOf(client);
  Edit(client, [](Account& account) {
    account.mutable_forges()->RemoveLast();
    account.mutable_armies()->RemoveLast();
    account.mutable_armies(0)->set_name("Army 1");
    account.clear_arena();
  });
  EXPECT_TRUE(AreEqual(AccountOf(client), before)) << AccountOf(client).DebugString();

  // A unit that the game data doesn't have any more.
  Edit(client, [](Account& account) { account.mutable_armies(1)->mutable_slots(1)->set_unitid("lost"); });
  EXPECT_TRUE(AreEqual(AccountOf(client), before)) << AccountOf(client).DebugString();
}

}  // namespace
}  // namespace game::server
