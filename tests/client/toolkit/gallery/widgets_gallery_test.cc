/*
 * Tries out buttons, input fields, tooltips and popups in English and German. The fixture starts a
 * flow whose events push the popups, and it records the last event fired along with its data. The
 * tests open a popup either by a tap or by sending its event, answer it through the scripted
 * player and compare the recorded event. Expected texts come from the app's own translations, so
 * one test body serves both languages. Taps that must be impossible are expected to throw.
 */
#include "client/toolkit/buttons/button_validator.h"
#include "client/toolkit/buttons/limited_input_fields.h"
#include "client/toolkit/popups/popup.h"
#include "client/toolkit/popups/text_selection_popup.h"
#include "client/toolkit/tooltips/tooltip.h"
#include "engine/autoplay/scripted_player.h"
#include "engine/canvas/canvas_group.h"
#include "engine/text/label.h"
#include "engine/widgets/slider.h"
#include "engine/widgets/toggle.h"
#include "tests/client/client_app.h"

namespace game {
namespace {

// Decides whether a click on its button counts. While IsArmyComplete is false, the click yields a
// Refusal with the terms for title, message and button of a popup. An empty result lets the click
// through, and the button then sends the default output, Fight.
class GalleryArmyValidator final : public ButtonValidator {
 public:
  bool IsArmyComplete = false;

 private:
  std::string DefaultOutput() const override { return "Fight"; }
  std::optional<Refusal> GetValidationError() override {
    if (IsArmyComplete) return std::nullopt;
    return Refusal{"widgets_army_title", "widgets_army_message", "widgets_army_button"};
  }
};

/// The parameter is the language.
class WidgetsGalleryTest : public testing::TestWithParam<std::string> {
 protected:
  // The flow is already running at this point, because events_ starts it while the members are
  // initialized. The language is set before the wait, so the tests begin with a usable page in the
  // right language.
  WidgetsGalleryTest() {
    app_->GetTranslations().SetCurrentLanguage(GetParam());
    events_.EventFired.Subscribe(&app_, [this](const std::string& name, const EventData& data) {
      lastEvent_ = name;
      lastData_ = data;
    });
    player_.WaitUntilUsable("Fight");
  }

  // Translates at the time of the call. The term has to exist, because the result is dereferenced.
  OnScreen Translated(const char* term) { return OnScreen::Text(*app_->GetTranslations().Translate(term)); }

  void TakePicture(const std::string& page) {
    player_.Wait(0.3);
    app_.TakePicture("gallery_" + page + (GetParam() == "en" ? "" : "_" + GetParam()));
  }

  ClientApp app_{{}, {.Register = [](const Registries& all) { all.Classes.Register<GalleryArmyValidator>(); }}};
  // Main-Start leads to the page. The other events each push a popup, except Found, which goes to
  // the Close of the waiting spinner. The backKey entry ties the back key to the Back event, and
  // that event leaves the page. The member order matters: the flow needs app_, and the
  // constructor's subscription needs events_.
  EventChannel& events_ = *app_.StartFlow(R"(
test:
  Start:
    on: {Main-Start: Page, ShowNotificationPopup: Message, Ask: Question, Pick: Choice, Search: Wait, Found: Wait/Close}
  Page: {do: [screen: gallery/widgets.yaml, backKey: Back], on: {Back: Gone}}
  Gone: {}
  Message: {push: message}
  Question: {push: confirmation}
  Choice: {push: selection}
  Wait: {push: spinner}
)")
                               .GetEventChannel();
  ScriptedPlayer player_{*app_};
  // Holds only the latest event, so a test has to check it before it causes another one.
  std::string lastEvent_;
  EventData lastData_;
};

TEST_P(WidgetsGalleryTest, ThePlayerWorksEveryWidget) {
  EXPECT_THROW(player_.Tap("Rename"), ScriptedPlayerError);
  EXPECT_THROW(player_.Tap("Name"), ScriptedPlayerError);
  player_.Find("Name")->GetComponent<NameInputField>()->InitNameInput(3, 12, "Ashkeeper");
  player_.Wait(1);
  TakePicture("widgets");

  player_.Press("House");
  player_.Wait(0.2);
  // The button shrinks while it is pressed, sends its event on release and is back at full size
  // 0.4 seconds later.
  EXPECT_LT(player_.Find("House")->GetTransform().LocalScale().x, 0.95f);
  player_.Release();
  EXPECT_EQ(lastEvent_, "PickHouse");
  player_.Wait(0.4);
  EXPECT_FLOAT_EQ(player_.Find("House")->GetTransform().LocalScale().x, 1);

  player_.Tap(Translated("widgets_notifications"));
  EXPECT_TRUE(player_.Find("Notifications")->GetComponent<Toggle>()->IsOn());
  // The target is at the right edge of the screen, beyond the slider's end, so the value has to
  // stop at 1.
  player_.Drag("Volume/Knob", Vector2(1279, 300));
  EXPECT_EQ(player_.Find("Volume")->GetComponent<Slider>()->Value(), 1);
  player_.Tap("Query");
  player_.Type("Old Thistle");
  player_.PressKey(Key::Enter);
  EXPECT_TRUE(player_.Sees(OnScreen::Text("Old Thistle")));
  player_.WaitUntilUsable("Rename");

  player_.Tap("Claim");
  player_.Tap("Trophy/Help");
  TakePicture("hints");
  // The tap hides the help on trophies at once, while the other text gets up to 0.2 seconds to go.
  player_.Tap(Translated("widgets_full_help"));
  EXPECT_FALSE(player_.Sees(Translated("widgets_trophies_help")));
  player_.WaitUntilGone(Translated("widgets_full"), 0.2);

  // Set before the tooltip opens, so that its text already contains the 12.
  player_.Find("Lesson")->GetComponent<Tooltip>()->ContentData()->TextVariables = {{"NUM", 12}};
  player_.Tap("Lesson");
  player_.Wait(1);
  TakePicture("lesson");
  EXPECT_THAT(player_.Find("tooltip_body/Text")->GetComponent<Label>()->Text(), testing::HasSubstr("12"));
  // The open tooltip keeps Back from being tapped. The tap near the corner closes it, and then
  // Back works.
  EXPECT_THROW(player_.Tap("Back"), ScriptedPlayerError);
  player_.Tap(Vector2(10, 10));

  player_.Tap("Back");
  player_.WaitUntilGone("Fight");
}

TEST_P(WidgetsGalleryTest, ARefusedClickOpensAMessageThatTheBackKeyCloses) {
  player_.Tap("Fight");
  player_.WaitUntilUsable(Translated("widgets_army_button"));
  EXPECT_TRUE(player_.Sees(Translated("widgets_army_title")));
  EXPECT_TRUE(player_.Sees(Translated("widgets_army_message")));
  EXPECT_THROW(player_.Tap("Back"), ScriptedPlayerError);
  TakePicture("message");

  // The back key closes just the message and doesn't leave the page, as Fight can be tapped again
  // below.
  player_.PressBack();
  EXPECT_TRUE(player_.Sees("Ribbon")) << "It fades out";
  player_.WaitUntilGone("Ribbon", 0.5);

  // With the same button and a complete army, the click now sends its event instead of opening the
  // message.
  player_.Find("Fight")->GetComponent<GalleryArmyValidator>()->IsArmyComplete = true;
  player_.Tap("Fight");
  EXPECT_EQ(lastEvent_, "Fight");
}

TEST_P(WidgetsGalleryTest, AConfirmationReportsTheAnswer) {
  // Cancel and Close have to report the same event, and only Confirm differs.
  const std::pair<const char*, const char*> answers[] = {
      {"Confirm/Text", "P_Confirmed"}, {"Cancel", "P_Close"}, {"Close", "P_Close"}};
  for (const auto& [button, event] : answers) {
    events_.SendEvent("Ask", {{Popup::MESSAGE_DATA_KEY, "widgets_leave_message"},
                              {Popup::SUBTITLE_DATA_KEY, "widgets_leave"},
                              {Popup::MESSAGE_VARIABLES_DATA_KEY, {{"NAME", "Old Thistle"}}}});
    player_.WaitUntilUsable(button);
    EXPECT_THAT(player_.Find("Body/Message")->GetComponent<Label>()->Text(), testing::HasSubstr("Old Thistle"));
    // Comparing the pointers is enough, since button comes from this very array. The picture is
    // taken in the first round only.
    if (button == answers[0].first) TakePicture("confirmation");
    player_.Tap(button);
    EXPECT_EQ(lastEvent_, event);
    // The popup has to be gone before the next round, or the wait there could find a button of the
    // old one.
    player_.WaitUntilGone("Ribbon");
  }
}

TEST_P(WidgetsGalleryTest, ASelectionReportsTheChoice) {
  const auto houses = MakeList<LocalizedString>({{"widgets_rage"},
                                                 {"widgets_will"},
                                                 {"widgets_spirit"},
                                                 {"widgets_locked"},
                                                 {"widgets_armor"},
                                                 {"widgets_entropy"}});
  // The list opens with the second entry selected. Choosing the last of the six has to report
  // index 5.
  events_.SendEvent(
      "Pick", {{TextSelectionPopup::OPTIONS_PARAMETER, houses}, {TextSelectionPopup::SELECTION_INDEX_PARAMETER, 1}});
  player_.WaitUntilUsable(Translated("widgets_rage"));
  TakePicture("selection");
  player_.ScrollTo(Translated("widgets_entropy"));
  player_.Tap(Translated("widgets_entropy"));
  EXPECT_EQ(lastEvent_, "P_Selected");
  EXPECT_EQ(lastData_->Get(TextSelectionPopup::SELECTION_INDEX_PARAMETER), 5);
}

TEST_P(WidgetsGalleryTest, ASpinnerStaysUntilItsOwnerClosesItAndOnlyTheTopPopupDims) {
  events_.SendEvent("Search", {{SpinnerPopup::REASON_FOR_LOADING_DATA_KEY, "widgets_waiting"}});
  player_.WaitFor("Dim");
  // Kept from before the second popup opens, so the later checks concern the spinner's own Dim.
  const Ref<CanvasGroup> dim = player_.Find("Dim")->GetComponent<CanvasGroup>();
  // Has no effect on a spinner: its text must still be there afterwards.
  player_.PressBack();
  TakePicture("spinner");
  EXPECT_TRUE(player_.Sees(Translated("widgets_waiting")));

  events_.SendEvent("ShowNotificationPopup");
  player_.WaitUntilUsable(Translated("common_ok"));
  // With a message on top, the spinner stops dimming, and it dims again once the message is gone.
  EXPECT_EQ(dim->Alpha(), 0);
  player_.Tap(Translated("common_ok"));
  player_.WaitUntilGone("Ribbon");
  EXPECT_EQ(dim->Alpha(), 1);

  events_.SendEvent("Found");
  player_.WaitUntilGone("Spinner");
}

INSTANTIATE_TEST_SUITE_P(Languages, WidgetsGalleryTest, testing::Values("en", "de"));

}  // namespace
}  // namespace game
