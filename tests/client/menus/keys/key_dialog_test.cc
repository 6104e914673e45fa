#include "client/content/documents.h"
#include "client/menus/keys/key_crafting_screen.h"
#include "engine/autoplay/scripted_player.h"
#include "master_data/key_contents.h"
#include "master_data/reward_keys.h"
#include "tests/client/client_app.h"

namespace game {
namespace {

class KeyDialogTest : public testing::Test {
 protected:
  /// As `OpenKeyInspector` and the store do. One dialog shows all keys in turn.
  void Show(const std::string& keyId, int price = -1) {
    flow_.GetEventChannel()->SendEvent("InspectKey", std::make_shared<DataChannel>(DataChannel{
                                                         {KeyCraftingScreen::KEY_PARAMETER, PlayerKeys::GetKey(keyId)},
                                                         {KeyCraftingScreen::BUY_COST_PARAMETER, price}}));
    app_.Frames(20);
  }
  size_t CountChildren(const std::string& row) { return player_.Find(row)->Children().size(); }

  ClientApp app_{{}, {.Drawing = Draws::Never}};
  FlowLayer& flow_ = app_.StartFlow(
      "test: {Start: {on: {InspectKey: Dialog}}, Dialog: {do: [screen: menus/keys/key_dialog.yaml], on: {Close: "
      "back}}}");
  ScriptedPlayer player_{*app_};
};

TEST_F(KeyDialogTest, TellsWhatEachKeyHolds) {
  for (const core::GachaKey& key : GetDocument<core::KeysConfig>()->keys()) {
    SCOPED_TRACE(key.id());
    Show(key.id());
    EXPECT_THAT(FindTextProblems(*app_), testing::IsEmpty());
    EXPECT_EQ(CountChildren("Rarities"), static_cast<size_t>(key.unitrewards_size()));
    size_t icons = 0;
    for (const KeyUnits& units :
         GetKeyUnits(key, *GetDocument<core::CampaignLibrary>(), *GetDocument<EntityLibrary>())) {
      icons += units.Houses.size() + (icons > 0);
    }
    EXPECT_EQ(CountChildren("Houses"), icons);
    EXPECT_EQ(player_.Sees("Catalysts"), key.catalystchance() != core::GachaKey::None);
    EXPECT_EQ((player_.Sees("Body/NextSiege") || player_.Sees("Body/NextBattle")), key.type() == core::Bonus);
    EXPECT_FALSE(player_.Sees("Body/Charge") || player_.Sees("Body/Rush"));
  }
}

TEST_F(KeyDialogTest, SellsAKey) {
  Show("arena_1_omega", 300);
  EXPECT_TRUE(player_.Sees(OnScreen::Text("Buy").Inside("Rush")));
  EXPECT_TRUE(player_.Sees(OnScreen::Text("300").Inside("Rush")));
  EXPECT_TRUE(player_.Sees(OnScreen::Text("Arena 1")));
}

}  // namespace
}  // namespace game
