#include "client/toolkit/popups/popup.h"

#include "client/toolkit/popups/alert_manager.h"
#include "client/toolkit/popups/popup_trigger.h"
#include "engine/audio/audio_player.h"
#include "engine/autoplay/scripted_player.h"
#include "engine/text/label.h"
#include "tests/client/client_app.h"

namespace game {
namespace {

class RewardTrigger final : public PopupTrigger {
 public:
  int Rewards = 0;
  int Shown = 0;

 private:
  std::string EventName() const override { return "Reward"; }
  bool IsValid() const override { return PopupTrigger::IsValid() && Rewards > 0; }
  void OnBecameActive() override { ++Shown; }
  void OnBecameInactive() override { --Rewards; }
};

class PopupTest : public testing::Test {
 protected:
  /// The texts of the active labels.
  static std::string Read(const SceneMember& root) {
    std::string texts;
    for (const Ref<Label>& label : root.GetComponentsInChildren<Label>()) texts += label->Text() + ";";
    return texts;
  }

  Ref<AlertManager> SpawnAlerts(const std::string& name = "alerts.yaml") {
    return app_.Spawn(name)->GetComponentInChildren<AlertManager>();
  }

  ClientApp app_{
      {{"labels.yaml", R"(
/Title: &label {RectTransform: {}, Label: {}, DynamicLocalize: {term: common_notice}}
/Subtitle: *label
/Message: *label
)"},
       {"plain.yaml", "{use: labels.yaml, Popup: {title: Title, subtitle: Subtitle, message: Message}}"},
       {"parts.yaml",
        "{use: labels.yaml, PopupHeader: {titleLabel: Title, subtitleLabel: Subtitle}, "
        "PopupMessage: {messageLabel: Message}}"},
       {"menu.yaml",
        "{use: kit/screen.yaml, RewardTrigger: {}, /Loading: {Spinner: {}}, "
        "/Audio: {AudioManager: {mixer: sounds/mixer.yaml}}}"},
       {"busy.yaml", "{use: kit/screen.yaml, /A: {RewardTrigger: {}}, /B: {RewardTrigger: {}}}"},
       {"alerts.yaml", "{RectTransform: {}, Canvas: {}, /Alerts: {use: kit/alerts.yaml}}"},
       {"game_time.yaml", "{use: alerts.yaml, /Alerts: {AlertManager: {useRealTime: false}}}"}},
      {.Drawing = Draws::Never, .Register = [](const Registries& all) { all.Classes.Register<RewardTrigger>(); }}};
  ScriptedPlayer player_{*app_};
};

TEST_F(PopupTest, TakesItsTextsFromTheFlowsData) {
  const std::vector<LocalizedString::Variable> three = {{"NUM", 3}};
  const std::string armor = "Each hit does 3 less damage.;";
  const struct {
    const char* Template;
    DataChannel Data;
    std::string Shown;
  } cases[] = {
      {"plain.yaml", {{Popup::TITLE_DATA_KEY, "common_ok"}}, "OK;Notice;"},
      {"plain.yaml",
       {{Popup::SUBTITLE_DATA_KEY, "common_ok"}, {Popup::MESSAGE_DATA_KEY, "common_cancel"}},
       "Notice;OK;Cancel;"},
      {"parts.yaml", {{Popup::MESSAGE_VARIABLES_DATA_KEY, three}, {DataKey<int>{"TITLE"}, 3}}, "Notice;Notice;Notice;"},
      {"parts.yaml", {{Popup::SUBTITLE_DATA_KEY, ""}, {Popup::MESSAGE_DATA_KEY, ""}}, "Notice;"},
      {"parts.yaml", {{PopupHeader::SUBTITLE_DATA_KEY, {"widgets_armor_help", three}}}, "Notice;" + armor + "Notice;"},
      {"parts.yaml",
       {{Popup::MESSAGE_DATA_KEY, "widgets_armor_help"}, {Popup::MESSAGE_VARIABLES_DATA_KEY, three}},
       "Notice;Notice;" + armor},
  };
  for (const auto& [name, data, shown] : cases) {
    const Ref<SceneObject> popup = app_.Spawn(name);
    for (const Ref<PopupTexts>& part : popup->GetComponents<PopupTexts>()) {
      part->RegisterDataChannel(std::make_shared<DataChannel>());
      part->ReceiveInput("Input", std::make_shared<DataChannel>(data));
    }
    EXPECT_EQ(Read(*popup), shown);
  }
}

TEST_F(PopupTest, ATriggerFiresOnceForEachReturnOfItsScreenAndItsPopupsAreHeard) {
  app_.StartFlow(R"(
test:
  Start: {on: {Main-Start: Menu, Reward: Popup}}
  Menu: {do: [screen: menu.yaml]}
  Popup: {push: message}
)");
  player_.Wait(0.5);
  const Ref<RewardTrigger> trigger = OnScreen("menu").FindAll().at(0)->GetComponent<RewardTrigger>();
  const auto isPlaying = [&](const std::string& sound) {
    return std::ranges::any_of(trigger->GetComponentsInChildren<AudioPlayer>(), [&](const Ref<AudioPlayer>& player) {
      return player->Asset() && player->Asset()->Name() == "sounds/ui/" + sound + ".yaml";
    });
  };
  trigger->Rewards = 2;
  for (int shown = 1; shown <= 2; ++shown) {
    player_.WaitUntil(
        "the popup is heard", [&] { return isPlaying("popup_open"); }, 0.2);
    player_.Wait(2);
    EXPECT_EQ(trigger->Shown, shown);
    player_.Tap("Close");
    EXPECT_TRUE(isPlaying("click"));
    EXPECT_TRUE(isPlaying("popup_close"));
  }
  player_.WaitUntilGone("Ribbon", 0.5);
  EXPECT_EQ(trigger->Shown, 2);

  trigger->Rewards = 1;
  player_.WaitUntil("a popup is there", [&] { return app_.Flow().Layers().size() > 1; });
  player_.PressBack();
  player_.Wait(0.1);
  EXPECT_EQ(trigger->Rewards, 0) << "it misses the end of a popup that closes at once";
}

TEST_F(PopupTest, TriggersOfOneScreenTakeTurns) {
  app_.StartFlow(R"(
test:
  Start: {on: {Main-Start: Menu, Reward: Popup}}
  Menu: {do: [screen: busy.yaml]}
  Popup: {push: message}
)");
  player_.Wait(0.5);
  const auto triggers = OnScreen("busy").FindAll().at(0)->GetComponentsInChildren<RewardTrigger>();
  for (const auto& trigger : triggers) trigger->Rewards = 1;
  for (int shown = 1; shown <= 2; ++shown) {
    player_.Wait(1);
    EXPECT_EQ(triggers.at(0)->Shown + triggers.at(1)->Shown, shown);
    player_.Tap("Close");
  }
}

TEST_F(PopupTest, ASpinnerTurnsOnGameTime) {
  const Transform& spinner = app_.Spawn("menu.yaml")->FindChild("Loading")->GetTransform();
  app_.Frames(10, 0.05);
  Time().SetTimeScale(0);
  app_.Frames(10, 0.05);
  EXPECT_NEAR(spinner.LocalEulerAngles().z, 50, 0.01);
}

TEST_F(PopupTest, AnAlertStaysForItsTimeUnlessANewerOneReplacesIt) {
  Time().SetTimeScale(0);
  const Ref<AlertManager> alerts = SpawnAlerts();
  const Alert first = {"common_notice", "common_ok"};
  alerts->Show(first);
  player_.Wait(4.06);
  EXPECT_LT(alerts->GetComponentInChildren<CanvasGroup>()->Alpha(), 1);
  alerts->Show(first);
  player_.Wait(3.9);
  EXPECT_EQ(Read(*alerts), "Notice;OK;");
  player_.Wait(0.3);
  EXPECT_EQ(Read(*alerts), "");

  alerts->Show(first);
  player_.Wait(1);
  alerts->Show({"never", "shown", true});
  alerts->Show({"common_ok", "as it is", true});
  player_.Wait(0.15);
  EXPECT_EQ(Read(*alerts), "common_ok;as it is;");

  alerts->Show(first);
  alerts->ClearAll();
  player_.Wait(0.15);
  EXPECT_EQ(Read(*alerts), "");
}

TEST_F(PopupTest, AnAlertOnGameTimeIsntLostInAPause) {
  Time().SetTimeScale(0);
  const Ref<AlertManager> alerts = SpawnAlerts("game_time.yaml");
  alerts->Show({"common_notice", "common_ok"});
  player_.Wait(10);
  Time().SetTimeScale(1);
  player_.Wait(1);
  EXPECT_TRUE(player_.Sees(OnScreen::Text("Notice")));
}

}  // namespace
}  // namespace game
