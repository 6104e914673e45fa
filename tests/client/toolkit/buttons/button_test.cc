#include "client/toolkit/buttons/button_disabler.h"
#include "client/toolkit/buttons/button_event_sender.h"
#include "client/toolkit/buttons/button_validator.h"
#include "client/toolkit/buttons/limited_input_fields.h"
#include "client/toolkit/displays/animated_progress.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/unused/event_button.h"
#include "client/toolkit/unused/toggle_state_events.h"
#include "engine/widgets/slider.h"
#include "engine/widgets/toggle.h"
#include "tests/client/battle/audio/playing_sounds.h"
#include "tests/client/client_app.h"
#include "tests/client/toolkit/page_app.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class SettableValidator final : public ButtonValidator {
 public:
  std::optional<Refusal> Reason;

 private:
  std::string DefaultOutput() const override { return "Go"; }
  std::optional<Refusal> GetValidationError() override { return Reason; }
};

/// One object from its YAML, in a client that notes the events of its senders.
class OneWidget {
 public:
  explicit OneWidget(const std::string& yaml)
      : App({{"widget.yaml", yaml}}, {.Drawing = Draws::Never, .Register = [](const Registries& all) {
                                        all.Classes.Register<SettableValidator>("Validator");
                                      }}) {}

  template <class T>
  T& Get() {
    return *Root->GetComponent<T>();
  }

  void Connect() {
    const auto channel = std::make_shared<EventChannel>();
    channel->EventFired.Subscribe(&App, [this](const std::string& name, const EventData& data) {
      Notes.push_back(name);
      for (const std::string& id : data->Entries())
        Notes.back() += " " + id + "=" + data->Get(DataKey<std::string>{id});
    });
    Get<IEventSender>().RegisterEventChannel(channel);
  }

  void Note(WiredEvent<>& event, const std::string& note) {
    event.Subscribe(&App, [this, note] { Notes.push_back(note); });
  }

  ClientApp App;
  Ref<SceneObject> Root = App.Spawn("widget.yaml");
  std::vector<std::string> Notes;
};

TEST(ButtonBehaviourTest, ASenderNeedsAChannelAndAName) {
  OneWidget widget("{Button: {}, ButtonEventSender: {eventName: Go}, ButtonHapticFeedback: {intensity: Success}}");
  widget.App.Frames(1);
  widget.Note(widget.Get<ButtonEventSender>().OnClick, "click");
  widget.Get<Button>().Clicked.Raise();
  widget.Connect();
  widget.Get<Button>().Clicked.Raise();
  widget.Get<ButtonEventSender>().SetEventName("");
  widget.Get<Button>().Clicked.Raise();
  EXPECT_THAT(widget.Notes, ElementsAre("click", "click", "Go", "click"));
  EXPECT_EQ(widget.App->GetDevice().StandIns().Haptics.Calls().size(), 3u);
}

TEST(ButtonBehaviourTest, EnterIsHeardWhereItDoesSomething) {
  PageApp app(R"(
/Sounds: {AudioManager: {mixer: sounds/mixer.yaml}}
/Choice: {use: kit/option_box.yaml, RectTransform: {position: [0, 200]}}
/Go: {use: kit/button_red.yaml}
)");
  for (const char* widget : {"Choice", "Go"}) {
    app.Get<Selectable>(widget).Select();
    app.Player.PressKey(Key::Enter);
    app.Frames(1);
  }
  EXPECT_THAT(ListPlayingSounds(app.Find("Sounds")), ElementsAre("click"));
}

TEST(ButtonBehaviourTest, AFacadeWithoutAButtonSaysSo) {
  OneWidget widget(R"(
ButtonFacade: {}
/Held: {ProfabHolder: {template: kit/button_profab.yaml}, ButtonFacade: {profabSettingID: Other}}
)");
  widget.App.Frames(1);
  EXPECT_THAT(widget.App.TakeErrors(), ElementsAre(HasSubstr("Unable to locate button"), HasSubstr("(Held) does not")));
}

TEST(ButtonBehaviourTest, AValidatorSendsOnlyTheTextsThatItsErrorHas) {
  OneWidget widget("{Button: {}, Validator: {}}");
  SettableValidator& validator = widget.Get<SettableValidator>();
  widget.Get<Button>().Clicked.Raise();
  widget.Connect();
  const std::optional<Refusal> refusals[] = {std::nullopt, {{"", "", ""}}, {{"", "", "b"}}, {{"t", "m", ""}}};
  for (const auto& refusal : refusals) {
    validator.Reason = refusal;
    validator.SetEnabled(true);
    widget.Get<Button>().Clicked.Raise();
    validator.SetEnabled(false);
    widget.Get<Button>().Clicked.Raise();
  }
  EXPECT_THAT(widget.Notes, ElementsAre("Go", "ShowNotificationPopup", "ShowNotificationPopup CONFIRM=b",
                                        "ShowNotificationPopup MESSAGE=m TITLE=t"));
}

TEST(ButtonBehaviourTest, AButtonLooksLockedForAsLongAsItWouldRefuse) {
  OneWidget widget("{use: kit/button_gold.yaml, Validator: {reason: Text}}");
  const Ref<SceneObject> padlock = widget.Root->FindChild("Icon");
  std::vector<bool> looksLocked;
  for (const auto& reason : {std::optional<Refusal>(), {{"common_notice"}}, {}}) {
    widget.Get<SettableValidator>().Reason = reason;
    widget.App.Frames(10);
    looksLocked.push_back(padlock->IsActive());
  }
  EXPECT_THAT(looksLocked, ElementsAre(false, true, false));
  EXPECT_EQ(widget.Root->FindChild("Text")->GetComponent<DynamicLocalize>()->GetTerm(), "common_notice");
}

TEST(ButtonBehaviourTest, ADisablerHoldsItsButtonOnUnscaledTime) {
  OneWidget widget(
      "{RectTransform: {}, EventButton: {}, ButtonDisabler: {disabledDuration: 2, graphicsTemplate: "
      "kit/button_wait.yaml}}");
  EventButton& button = widget.Get<EventButton>();
  widget.Note(button.InteractableOnEvent, "on");
  widget.Note(button.InteractableOffEvent, "off");
  Time().SetTimeScale(0);
  widget.App.Frames(10, 0.1);
  widget.Get<ButtonDisabler>().SetDisabledDuration(3);
  widget.App.Frames(29, 0.1);
  EXPECT_FALSE(button.IsInteractable());
  EXPECT_EQ(widget.Root->GetComponentsInChildren<AnimatedProgressBase>().size(), 1u);
  widget.App.Frames(1, 0.1);
  EXPECT_TRUE(button.IsInteractable());
  EXPECT_TRUE(widget.Root->Children().empty());

  widget.Get<ButtonDisabler>().SetDisabledDuration(3);
  widget.App.Frames(1);
  EXPECT_THAT(widget.Notes, ElementsAre("on", "off", "off", "on"));
}

TEST(SmallWidgetTest, ANameFieldShowsAValidNameOrMakesOneUp) {
  OneWidget widget(
      "{use: kit/name_field.yaml, /Plain: {use: kit/name_field.yaml, "
      "NameInputField: {capitalizeName: false, randomizeIfEmpty: false, text: old}}}");
  widget.App.Frames(1);
  NameInputField& field = widget.Get<NameInputField>();
  EXPECT_FALSE(field.IsInteractable());
  field.InitNameInput(3, 5, "Jäger");
  EXPECT_EQ(field.Text(), "JÄGER");
  EXPECT_FALSE(field.IsNameValidLength("Jägers"));
  EXPECT_TRUE(field.IsInteractable());
  field.InitNameInput(6, 16, "Jo");
  EXPECT_THAT(field.Text(), testing::MatchesRegex("[A-Z0-9 ]{6,16}"));
  static_cast<LimitedInputField&>(field).SetText("Bears");
  EXPECT_EQ(field.Text(), "BEARS");

  NameInputField& plain = *widget.Root->FindChild("Plain")->GetComponent<NameInputField>();
  plain.InitNameInput(3, 16, "Jo");
  EXPECT_EQ(plain.Text(), "old");
  EXPECT_TRUE(plain.IsInteractable());
}

TEST(SmallWidgetTest, ADescriptionFieldShowsOnlyATextThatFits) {
  OneWidget widget("use: kit/description_field.yaml");
  DescriptionInputField& field = widget.Get<DescriptionInputField>();
  field.InitNameInput(0, 4, "Hold");
  field.InitNameInput(0, 4, "Charge");
  widget.App.Frames(1);
  EXPECT_EQ(field.Text(), "Hold");
  EXPECT_TRUE(field.IsInteractable());
}

TEST(SmallWidgetTest, ToggleEventsRepeatAStateOnlyIfAsked) {
  for (const bool always : {false, true}) {
    OneWidget widget(fmt::format(R"(
Toggle: {{}}
ToggleStateEvents: {{sendInitialState: true, alwaysInvoke: {}, turnedOff: [{{Page.SetActive: false}}]}}
/Page: {{}}
)",
                                 always));
    EXPECT_FALSE(widget.Root->FindChild("Page")->IsActive());
    widget.Note(widget.Get<ToggleStateEvents>().TurnedOn, "on");
    widget.Get<Toggle>().SetOn(true);
    widget.Get<Toggle>().ValueChanged.Raise(true);
    EXPECT_EQ(widget.Notes.size(), always ? 2u : 1u);
  }
}

TEST(SmallWidgetTest, ObjectsFollowASliderAndEachOther) {
  OneWidget widget(R"(
Slider: {value: 1}
HideObjectsOnMaxSliderValue: {objectsToHide: [More]}
/More: {ToggleSetActive: {coupledObject: Done, invert: true}}
/Done: {}
)");
  const auto activity = [&] {
    return std::pair(widget.Root->FindChild("More")->IsActive(), widget.Root->FindChild("Done")->IsActive());
  };
  widget.App.Frames(1);
  EXPECT_EQ(activity(), std::pair(false, true));
  widget.Get<Slider>().SetValue(0.999f);
  EXPECT_EQ(activity(), std::pair(true, false));
}

}  // namespace
}  // namespace game
