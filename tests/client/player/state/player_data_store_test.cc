#include "client/player/data/player_data_store.h"

#include "schemas/client/local_player_data.pb.h"
#include "tests/engine/test_app.h"

namespace game {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

class PlayerDataStoreTest : public testing::Test {
 protected:
  static client::LocalPlayerData MakeAccount(const std::string& id, const std::string& token) {
    client::LocalPlayerData data;
    data.set_playerid(id);
    data.set_authtoken(token);
    return data;
  }
  static std::string Load(const char* server) {
    const client::LocalPlayerData data = LoadPlayerData(server);
    return data.playerid() + " " + data.authtoken();
  }
  SettingsStore& Settings() { return app_->GetDevice().Settings(); }

  TestApp app_;
};

TEST_F(PlayerDataStoreTest, KeepsServersApartAndTheTokenOutOfTheSettings) {
  SavePlayerData("a", MakeAccount("ann", "secret"));
  SavePlayerData("b", MakeAccount("bob", "other"));
  EXPECT_EQ(Settings().GetString("LocalPlayerData-a"), R"({"playerID":"ann"})");
  SavePlayerData("a", MakeAccount("ann", ""));
  DeletePlayerData("b");
  EXPECT_EQ(Load("a"), "ann secret");
  EXPECT_EQ(Load("b"), "Player1 ");
}

TEST_F(PlayerDataStoreTest, MovesATokenOutOfAnOldDocument) {
  Settings().SetString("LocalPlayerData-a", R"({"playerID":"ann","AuthToken":"secret"})");
  SavePlayerData("a", LoadPlayerData("a"));
  EXPECT_THAT(Settings().GetString("LocalPlayerData-a"), Not(HasSubstr("secret")));
  EXPECT_EQ(Load("a"), "ann secret");
}

TEST_F(PlayerDataStoreTest, WithoutItsTokenAnAccountIsSetAsideAndTheNextOneInheritsNothing) {
  client::LocalPlayerData linked = MakeAccount("ann", "secret");
  linked.set_nativeaccountid("platform");
  SavePlayerData("a", linked);
  EXPECT_EQ(LoadPlayerData("a").nativeaccountid(), "platform");
  app_->GetDevice().Credentials().Delete("LocalPlayerData-a");
  EXPECT_EQ(LoadPlayerData("a").nativeaccountid(), "");
  EXPECT_EQ(Load("a"), "Player1 ");
  SavePlayerData("a", MakeAccount("bob", "other"));
  EXPECT_THAT(Settings().GetString("LocalPlayerData-a.damaged"), HasSubstr("ann"));
}

TEST_F(PlayerDataStoreTest, ADamagedDocumentIsSetAsideAndCostsNoToken) {
  for (const char* document : {R"({"playerID":"an)", R"({"fromANewerClient":1})", R"({"AuthToken":"secret" ?})"}) {
    SavePlayerData("a", MakeAccount("ann", "secret"));
    Settings().SetString("LocalPlayerData-a", document);
    EXPECT_EQ(Load("a"), "Player1 secret");
    EXPECT_THAT(app_.TakeErrors(), ElementsAre(AllOf(HasSubstr("Unable to load player data"), Not(HasSubstr("ret")))));
    EXPECT_EQ(Settings().GetString("LocalPlayerData-a.damaged"), document);
  }
}

TEST_F(PlayerDataStoreTest, EveryAccountThatAServerHasForgottenIsKept) {
  for (const char* token : {"first", "second"}) {
    SavePlayerData("a", MakeAccount("ann", token));
    SetPlayerDataAside("a");
    EXPECT_EQ(Load("a"), "Player1 ");
  }
  EXPECT_EQ(app_->GetDevice().Credentials().Get("LocalPlayerData-a.aside-1"), "first");
  EXPECT_EQ(app_->GetDevice().Credentials().Get("LocalPlayerData-a.aside-2"), "second");
}

}  // namespace
}  // namespace game
