#include "client/menus/settings/account_popups.h"
#include "client/menus/settings/change_name_popup.h"
#include "client/platform/notifications/notification_service.h"
#include "client/platform/settings/game_settings.h"
#include "client/platform/settings/quality_settings.h"
#include "client/player/data/player_data_service.h"
#include "engine/audio/audio_mixer.h"
#include "engine/graphics/graphics.h"
#include "engine/models/live_shadows.h"
#include "engine/models/model_quality.h"
#include "engine/text/label.h"
#include "engine/widgets/input_field.h"
#include "tests/client/menus/game_user.h"

namespace game {
namespace {

/// Somebody who works the settings.
class SettingsUser : public GameUser {
 public:
  /// All phones are signed in to the same platform account.
  explicit SettingsUser(OnlineGame& game, Platform platform = Platform::Desktop)
      : GameUser(game, {.Setup = [=](AppOptions& app) { app.Device.Facts.Platform = platform; }}) {
    SwitchOnGameServices();
  }

  void Open(const std::string& tab) {
    ReachMenu();
    Tap("MainMenu/Settings");
    Tap(tab);
  }
  void Restart() {
    Relaunch();
    SwitchOnGameServices();
  }
  void Slide(const std::string& row, float pixels) {
    const Vector2 knob = Player().Locate(row + "/Knob");
    Player().Drag(knob, knob + Vector2(pixels, 0));
  }
  void OpenLink(const std::string& side) {
    Tap("Accounts");
    Tap("Link");
    Tap(side);
    Player().Wait(0.4);  // for the code
  }

 private:
  void SwitchOnGameServices() {
    Device& device = Client.Use()->GetDevice();
    device.StandIns().GameServices.Works = device.Facts().Platform != Platform::Desktop;
  }
};

class SettingsTest : public testing::Test {
 protected:
  OnlineGame game_;
  SettingsUser user_{game_};
};

/// What the engine does with the player's choices.
std::vector<float> GetEffects() {
  const Ref<AudioMixer> mixer = App::Current().GetAssets().Load<AudioMixer>("sounds/mixer.yaml");
  return {mixer->GetGain(*mixer->FindGroup("Music")),
          mixer->GetGain(*mixer->FindGroup("Effects")),
          static_cast<float>(CurrentScreen().TargetFrameRate()),
          static_cast<float>(CurrentScreen().Size().x),
          static_cast<float>(ModelQuality::Current().AllowsFineDetail),
          static_cast<float>(Graphics::Current().Globals().HasKeyword("EXTREME_LOW_QUALITY")),
          static_cast<float>(ShadowQuality::Current().IsOn),
          static_cast<float>(GameSettings::Get<PostEffectsSetting>().PostEffectsEnabled()),
          static_cast<float>(NotificationService::KeyNotificationsEnabled()),
          static_cast<float>(NotificationService::EventNotificationsEnabled()),
          static_cast<float>(NotificationService::LeagueNotificationsEnabled())};
}

TEST_F(SettingsTest, EachChoiceTakesEffectAtOnceAndIsThereAtTheNextStart) {
  const auto slide = [&](const char* row, float pixels) {
    const std::vector<float> before = GetEffects();
    user_.Slide(row, pixels);
    EXPECT_NE(GetEffects(), before) << row;
  };
  user_.Open("GameTab");
  user_.TakePicture("settings_game");
  for (const char* row : {"Master", "Music", "Effects", "Audio"}) slide(row, -150);
  for (const char* row : {"NotifyKeys", "NotifyEvents", "NotifySeason"}) slide(row, -300);
  user_.Tap(OnScreen::Text("Deutsch"));
  user_.Expect("Einstellungen");

  user_.Tap("GraphicsTab");
  slide("Quality", -300);
  slide("Quality", 300);
  for (const char* row : {"FrameRate", "Models", "Shaders", "Shadows", "PostEffects", "Resolution"}) slide(row, -300);
  EXPECT_TRUE(user_.Player().Sees(OnScreen::Text("Aus").Inside("Shadows")));
  const std::vector<float> chosen = GetEffects();

  user_.Restart();
  user_.Open("GraphicsTab");
  user_.Expect("Einstellungen");
  EXPECT_EQ(GetEffects(), chosen);
  slide("Battery", 300);
  user_.Restart();
  user_.Open("GraphicsTab");
  EXPECT_NE(GetEffects(), chosen);
  slide("Battery", -300);
  EXPECT_EQ(GetEffects(), chosen);

  user_.Tap("Reset");
  for (IQualitySetting* setting : GameSettings::GetAll<IQualitySetting>()) EXPECT_TRUE(setting->UseDefaultSetting());
  user_.TakePicture("settings_graphics_de");
  user_.Player().PressBack();
  user_.Player().WaitFor("MainMenu");
}

TEST_F(SettingsTest, RenamingTellsOfEachRefusalAndAcceptsAnotherScript) {
  user_.Open("AccountTab");
  user_.TakePicture("settings_account");
  user_.Tap("Rename");
  user_.TakePicture("settings_rename");
  const auto expectRefusal = [&](const std::string& name, const std::string& message) {
    user_.Enter("NameField", name);
    user_.Tap(OnScreen::Text("Rename"));
    user_.Expect(message);
    user_.Tap(OnScreen::Text("OK"));
  };
  expectRefusal("  Al  ", "A name has 3 to 16 characters.");
  expectRefusal("Sir S h i T", "This name contains a word that isn't allowed.");
  user_.Enter("NameField", "Bartholomew the Longest");
  EXPECT_EQ(user_.Player().Find("NameField")->GetComponent<InputField>()->Text(), "Bartholomew the ");

  const auto setChanges = [&](int count) {
    game_.Server.Game().EditAccount(user_.Data().PlayerID(),
                                    [=](auto& account) { account.set_timesnamechanged(count); });
  };
  setChanges(1);  // only the server knows
  expectRefusal("Ashkeeper", "You have no name changes left.");
  setChanges(0);

  const std::string widest = "ЮЮЮЮ WWWWWWWWW 城";
  user_.Enter("NameField", widest);
  user_.Tap(OnScreen::Text("Rename"));
  user_.Player().WaitUntilGone("NameField");
  EXPECT_EQ(game_.Server.GetAccount(user_.Data().PlayerID()).name(), widest);
  EXPECT_THROW(user_.Player().Tap("Rename"), ScriptedPlayerError) << "no change is left";
  user_.Player().PressBack();
  user_.Player().WaitFor(OnScreen::Text(widest).Inside("MainMenu"));
  EXPECT_FALSE(user_.Player().Find("MainMenu/Player/Name")->GetComponent<Label>()->Layout().Overflows());
  user_.Player().Wait(0.5);
  user_.TakePicture("settings_renamed");
}

TEST_F(SettingsTest, ARenameStopsWaitingWhenTheConnectionEndsAndStillArrives) {
  user_.Open("AccountTab");
  user_.Tap("Rename");
  user_.Enter("NameField", "Ashkeeper");
  user_.Client.Network->IsOffline = true;
  user_.Player().Tap(OnScreen::Text("Rename"));
  user_.Client.CutLinks();
  user_.Expect("Connection lost");
  EXPECT_FALSE(user_.Player().Sees("Waiting"));
  // The button is back before the answer, and a second press must not cost a second change.
  const size_t requests = ServerConnection().UnacknowledgedRequests().size();
  CurrentScene().FindComponents<ChangeNamePopup>().at(0)->Confirm();
  EXPECT_EQ(ServerConnection().UnacknowledgedRequests().size(), requests);
  user_.Client.Network->IsOffline = false;
  user_.Expect("ASHKEEPER");
  user_.Player().WaitUntilGone("NameField");
  user_.Client.Use().TakeErrors();
}

TEST_F(SettingsTest, ARefusalThatCameAfterTheDialogWasClosedIsToldByTheNextOne) {
  user_.Open("AccountTab");
  game_.Server.Game().EditAccount(user_.Data().PlayerID(), [](auto& account) { account.set_timesnamechanged(1); });
  user_.Tap("Rename");
  user_.Enter("NameField", "Ashkeeper");
  game_.Server.Network().Faults = {.MinDelay = std::chrono::seconds(1), .MaxDelay = std::chrono::seconds(1)};
  user_.Player().Tap(OnScreen::Text("Rename"));
  user_.Player().PressBack();
  user_.Player().WaitUntilGone("NameField");
  game_.RunFor(4);
  for (const bool isNew : {true, false}) {
    user_.Tap("Rename");
    user_.Player().Wait(1);
    EXPECT_EQ(user_.Player().Sees(OnScreen::Text("You have no name changes left.")), isNew);
    if (isNew) user_.Tap(OnScreen::Text("OK"));
    user_.Player().PressBack();
    user_.Player().WaitUntilGone("NameField");
  }
}

TEST(PhoneKeyboardTest, OneTapConfirmsTheNameThoughThePanelStandsHigherWhileItIsTyped) {
  OnlineGame game;
  SettingsUser user(game, Platform::Android);
  user.Open("AccountTab");
  user.Tap("Rename");
  user.Enter("NameField", "Ashkeeper");
  user.Tap(OnScreen::Text("Rename"));
  user.Player().WaitUntilGone("NameField");
  EXPECT_EQ(game.Server.GetAccount(user.Data().PlayerID()).name(), "Ashkeeper");
}

TEST(PhoneKeyboardTest, ACodeIsTypedInTheUpperHalfOfTheScreen) {
  OnlineGame game;
  SettingsUser user(game, Platform::Android);
  user.Open("AccountTab");
  user.OpenLink("New");
  user.Tap("CodeField");
  user.Player().Wait(0.1);
  EXPECT_GT(user.Player().Locate("CodeField").y, 0.6f * static_cast<float>(CurrentScreen().Size().y));
}

TEST_F(SettingsTest, ACodeTakesTheGameToAnotherDeviceOnceAndAWrongOneChangesNothing) {
  SettingsUser other(game_);
  user_.Open("AccountTab");
  const std::string account = user_.Data().PlayerID();
  const auto fetchCode = [&] {
    user_.OpenLink("Old");
    const std::string code = user_.Player().Find("OwnCode")->GetComponent<Label>()->Text();
    user_.TakePicture("settings_link_code");
    user_.Player().PressBack();
    user_.Player().WaitUntilGone("OwnCode");
    return code;
  };
  const std::string expired = fetchCode();
  game_.RunFor(601);
  game_.Server.Game().EditAccount(account, [](auto& saved) { saved.mutable_wallet()->set_soft_currency(777); });

  other.Open("AccountTab");
  const std::string ownAccount = other.Data().PlayerID();
  other.OpenLink("New");
  const auto expectRefusal = [&](const std::string& code, const std::string& message) {
    other.Enter("CodeField", code);
    other.Tap("Submit");
    other.Expect(message);
    EXPECT_EQ(other.Data().PlayerID(), ownAccount);
  };
  expectRefusal("ABC", "A code has 8 characters.");
  expectRefusal("AAAAAAAA", "This code is wrong, used or too old.");
  expectRefusal(expired, "This code is wrong, used or too old.");
  other.TakePicture("settings_link_refused");

  const std::string used = fetchCode();
  other.Enter("CodeField", " " + used + " ");
  other.Tap("Submit");
  other.Expect("Another game was found through your code. Loading it replaces the game on this device.");
  other.TakePicture("settings_load_save");
  other.Tap("Keep");
  EXPECT_FALSE(other.Data().Data().NativeAccountForcedDisconnected()) << "the platform account found nothing";
  other.OpenLink("New");
  expectRefusal(used, "This code is wrong, used or too old.");

  const std::string code = fetchCode();
  EXPECT_EQ(user_.Data().PlayerID(), account);
  other.Enter("CodeField", code);
  other.Client.Network->IsOffline = true;
  other.Player().Tap("Submit");
  other.Client.CutLinks();
  other.Expect("Connection lost");
  EXPECT_FALSE(other.Player().Sees("Waiting"));
  other.Client.Network->IsOffline = false;
  other.Tap("Load");  // the request was repeated
  other.Expect("777");
  EXPECT_EQ(other.Data().PlayerID(), account);
  user_.Expect("Playing elsewhere");

  // Its own code leads a device nowhere.
  other.Open("AccountTab");
  other.OpenLink("Old");
  const std::string own = other.Player().Find("OwnCode")->GetComponent<Label>()->Text();
  other.Player().PressBack();
  other.OpenLink("New");
  other.Enter("CodeField", own);
  other.Tap("Submit");
  other.Player().WaitUntilGone("CodeField");
  EXPECT_EQ(other.Data().PlayerID(), account);
  EXPECT_THAT(other.Client.LogLines, testing::Each(testing::Not(testing::HasSubstr(code))));
}

TEST_F(SettingsTest, ADesktopOffersNoSignInAndAdmitsThatItHasNoSupport) {
  user_.Open("AccountTab");
  user_.Tap("Contact");
  user_.Expect("Support isn't available");
  for (const char* button : {"Rate", "Like", "Invite"}) {
    user_.Tap(button);
    user_.Expect("That doesn't work here");
    user_.Player().WaitUntilGone(OnScreen::Text("That doesn't work here"));
  }
  user_.Tap("Accounts");
  EXPECT_FALSE(user_.Player().Sees("SignIn"));
  user_.Tap("Link");
  user_.TakePicture("settings_link");
}

TEST(PlatformAccountTest, OffersTheOtherGameOnlyWhereItIsInNobodysWay) {
  OnlineGame game;
  SettingsUser first(game, Platform::Android);
  first.ReachMenu();
  SettingsUser second(game, Platform::Android);
  DeviceStandIns& platform = second.Client.Use()->GetDevice().StandIns();
  platform.GameServices.Works = false;
  second.Tap("MainMenu/Army");
  second.Player().WaitUntilGone("MainMenu");
  platform.GameServices.Works = true;
  second.Client.Use()->GetDevice().GameServices().Connect();
  game.RunFor(5);
  EXPECT_FALSE(second.Player().Sees(OnScreen::Text("Game found")));
  second.Player().PressBack();
  second.Expect("Game found");
}

TEST(PlatformAccountTest, LeadsASecondPhoneToTheGameUnlessThePlayerDeclines) {
  OnlineGame game;
  SettingsUser first(game, Platform::Android);
  first.Open("AccountTab");
  first.Tap("Accounts");
  first.TakePicture("settings_accounts");
  first.Tap(OnScreen::Text("Sign out"));
  first.Expect("Sign in");

  SettingsUser second(game, Platform::Android);
  second.Expect("Game found");
  second.Tap("Keep");
  second.Restart();
  second.Open("AccountTab");  // it isn't offered again
  second.Tap("Accounts");
  second.Tap(OnScreen::Text("Sign in"));
  second.Expect("Sign out");

  second.Restart();
  second.Expect("Game found");
  for (int i = 0; i < 10; ++i) {  // the offer outlasts a bad network
    second.Client.CutLinks();
    game.RunFor(5);
  }
  second.Tap("Load");
  second.Open("AccountTab");
  EXPECT_EQ(second.Data().PlayerID(), first.Data().PlayerID());
}

TEST(TextCheckTest, FindsWhatOnlyAnotherLanguageBreaks) {
  ClientApp app({{"page.yaml", R"(
use: kit/screen.yaml
/Tight: {RectTransform: {size: [90, 30]}, Label: {size: 20, wrap: false}, DynamicLocalize: {term: settings_title}}
/Empty: {RectTransform: {size: [900, 30]}, Label: {size: 20}, DynamicLocalize: {term: menu_hero_level}})"}},
                {.Drawing = Draws::Never, .LoadsContent = false});
  app.Spawn("page.yaml");
  app.Frames(1);
  EXPECT_THAT(FindTextProblems(*app),
              testing::UnorderedElementsAre(testing::HasSubstr("Tight in German doesn't fit"),
                                            testing::HasSubstr("in English lacks its variables"),
                                            testing::HasSubstr("in German lacks its variables")));
}

}  // namespace
}  // namespace game
