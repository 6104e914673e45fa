/*
 * Spawns small YAML scenes in a test app and checks how a holder turns its template into an
 * instance and passes overrides to the settings in it, which write them into labels, buttons,
 * images and rectangles. Two plain tests build an app for each case, to see which nested override
 * wins and which files are refused. The fixture's tests share one set of templates: they store or
 * clear overrides by id, respawn the instance or switch objects off, and then read the components.
 * Logged errors are collected with TakeErrors.
 */
#include "client/toolkit/buttons/button_disabler.h"
#include "client/toolkit/buttons/button_event_sender.h"
#include "client/toolkit/profabs/profab_holder.h"
#include "client/toolkit/profabs/text_settings.h"
#include "client/toolkit/sequence_action.h"
#include "client/toolkit/tooltips/tooltip.h"
#include "client/toolkit/unused/object_settings.h"
#include "engine/canvas/image.h"
#include "engine/text/label.h"
#include "engine/widgets/button.h"
#include "tests/client/client_app.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

constexpr char CAPTION[] = "{Profab: {}, /Text: {RectTransform: {}, Label: {text: own}, TextProfabSetting: {id: A}}}";

// Doubled braces are literal ones for fmt. The result ends in a comma so that more keys, such as
// exposes or template, can follow it in the same map.
std::string TextOverride(const std::string& id, const std::string& text) {
  return fmt::format("overrides: [{{id: {}, data: {{TextProfabSettingData: {{sText: {}}}}}}}],", id, text);
}

std::string FirstText(const SceneMember& root) { return root.GetComponentInChildren<Label>(Inactive::Include)->Text(); }

client::TextProfabSettingData TextData(const std::string& text) {
  client::TextProfabSettingData data;
  data.set_stext(text);
  return data;
}

TEST(ProfabHolderTest, TheInnermostOverrideOnTheChainOfExposesWins) {
  const std::string exposed = "exposes: [{settingID: A, exposeID: B}],";
  // An outer holder reaches setting A only under the name that the inner one exposes. With A
  // exposed as B, an override of B shows "outer", unless the inner holder overrides A itself.
  // Exposing B again as C changes no text. In the last row nothing is exposed, so the outer
  // override of A misses the nested caption.
  const struct {
    std::string Inner, Outer, Shown;
  } cases[] = {
      {TextOverride("A", "inner") + exposed, TextOverride("B", "outer"), "inner"},
      {exposed, TextOverride("B", "outer"), "outer"},
      {exposed, "exposes: [{settingID: B, exposeID: C}],", "own"},
      {"exposes: [{settingID: A, exposeID: ''}],", TextOverride("A", "outer"), "own"},
      {"", TextOverride("A", "outer"), "own"},
  };
  for (const auto& [inner, outer, shown] : cases) {
    // Other has a setting A of its own, so that an outer override of A fits card.yaml and isn't
    // refused. FirstText still reads the label in Inner, which comes first.
    ClientApp app({{"caption.yaml", CAPTION},
                   {"card.yaml", "{Profab: {}, /Inner: {ProfabHolder: {" + inner +
                                     " template: caption.yaml}}, /Other: {Label: {}, TextProfabSetting: {id: A}}}"},
                   {"screen.yaml", "ProfabHolder: {" + outer + " template: card.yaml}"}},
                  {.Drawing = Draws::Never, .LoadsContent = false});
    EXPECT_EQ(FirstText(*app.Spawn("screen.yaml")), shown) << inner << outer;
  }
}

TEST(ProfabHolderTest, AFileIsRefusedIfItsOverridesDontFitTheTemplate) {
  const std::pair<std::string, std::string> cases[] = {
      {"template: caption.yaml, " + TextOverride("a", "x"), "no setting 'a'"},
      {"template: caption.yaml, exposes: [{settingID: Z, exposeID: B}]", "no setting 'Z'"},
      {"template: caption.yaml, overrides: [{id: A, data: {ButtonProfabSettingData: {}}}]", "takes a TextProfab"},
      {"template: caption.yaml, overrides: [{id: A, data: {Text: {}}}]", "no setting that takes a 'Text'"},
      {"template: caption.yaml, overrides: [{id: A, data: {TextProfabSettingData: {size: 3}}}]", "size"},
      {"template: caption.yaml, overrides: [{id: A}]", "an override is written as"},
      {"template: kit/button_profab.yaml, " + TextOverride("Text", "no_such_term"), "no term 'no_such_term'"},
      {"template: kit/spinner.yaml", "has no Profab"},
      {"template: screen.yaml", "can't contain the holder itself"},
  };
  for (const auto& [holder, problem] : cases) {
    ClientApp app({{"caption.yaml", CAPTION}, {"screen.yaml", "Profab: {}\nProfabHolder: {" + holder + "}"}},
                  {.Drawing = Draws::Never, .LoadsContent = false});
    // Terms must be required before Spawn loads the file. Otherwise no_such_term would be accepted
    // as plain text, like "inner" in the test above.
    app->GetAssets().RequireTerms(&app->GetTranslations());
    EXPECT_THAT([&] { app.Spawn("screen.yaml"); },
                testing::ThrowsMessage<SourceError>(testing::AllOf(HasSubstr("screen.yaml:2"), HasSubstr(problem))));
  }
}

class ProfabTest : public testing::Test {
 protected:
  /// An instance of that template in a parent of 200 x 100.
  Ref<ProfabHolder> Hold(const std::string& name) {
    const Ref<SceneObject> object = SceneObject::Create<RectTransform>("Holder");
    GetRectTransform(*object).SetSizeDelta({200, 100});
    const Ref<ProfabHolder> holder = object->AddComponent<ProfabHolder>();
    holder->SetTemplate(app_->GetAssets().Load<SceneObject>(name));
    holder->SpawnInstance();
    return holder;
  }

  ClientApp app_{
      {{"caption.yaml", CAPTION},
       {"card.yaml",
        "{Profab: {}, /Inner: {ProfabHolder: {template: caption.yaml, exposes: [{settingID: A, exposeID: B}]}}}"},
       {"all.yaml", R"(
Profab: {}
/Text:
  active: false
  RectTransform: {}
  Label: {size: 20, align: Right, color: "#FF0000"}
  DynamicLocalize: {term: common_cancel}
  TextProfabSetting: {id: Text}
  TextAlignProfabSetting: {id: Align}
  ColorProfabSetting: {id: Color}
  SceneObjectProfabSetting: {id: Shown}
/Button:
  RectTransform: {}
  Button: {}
  ButtonDisabler: {disabledDuration: 1}
  ButtonEventSender: {eventName: Own}
  Tooltip: {contentData: {text: common_ok}}
  ButtonProfabSetting: {id: Usable}
  ButtonDisablerProfabSetting: {id: Wait}
  ButtonEventSenderProfabSetting: {id: Event}
  TooltipProfabSetting: {id: Help}
)"},
       {"set.yaml", R"(
ProfabHolderEventChannel: {}
ProfabHolder:
  template: all.yaml
  overrides:
    - {id: Text, data: {TextProfabSettingData: {sText: common_confirm, fontSize: 30, disable: true}}}
    - {id: Align, data: {TextAlignProfabSettingData: {horizontalAlignment: Right, verticalAlignment: Bottom, geometryAligned: true}}}
    - {id: Color, data: {ColorProfabSettingData: {color: "#00FF00"}}}
    - {id: Usable, data: {ButtonProfabSettingData: {}}}
    - {id: Wait, data: {ButtonDisablerProfabSettingData: {disabledDuration: 2}}}
    - {id: Event, data: {ButtonEventSenderProfabSettingData: {eventName: Set}}}
    - {id: Help, data: {TooltipProfabSettingData: {sTooltipTerm: common_notice}}}
)"},
       {"box.yaml",
        "{Profab: {}, RectTransform: {anchors: [0.1, 0.2, 0.6, 0.7], size: [10, 20]}, "
        "RectTransformProfabSetting: {}}"},
       {"picture.yaml", "{Profab: {}, RectTransform: {}, Image: {}, ResourceImageProfabSetting: {}}"},
       {"hint.yaml",
        "{ProfabHolder: {template: caption.yaml}, "
        "UpdateProfabTextOverride: {profabHolder: ., textOverrideId: A, textValue: later}, "
        "TextProfabSettingOverrideFromData: {dataKey: K, profabSettingID: Missing}}"}},
      {.Drawing = Draws::Never}};
};

TEST_F(ProfabTest, CodeWritesIntoTheLiveInstanceOfANestedHolderUntilItRespawns) {
  const Ref<ProfabHolder> holder = Hold("card.yaml");
  // The override is kept by the holder, while SetText changes just the live setting. The written
  // text survives switching the holder off and on and is copied with it, but the template stays as
  // it was, so another holder shows "own".
  holder->OverrideSetting("B", TextData("stored"));
  holder->Get<TextProfabSetting>("B")->SetText("written", true);
  holder->Owner().SetActive(false);
  holder->Owner().SetActive(true);
  EXPECT_EQ(FirstText(*holder), "written");
  EXPECT_EQ(FirstText(*Instantiate(*holder)), "written");
  EXPECT_EQ(FirstText(*Hold("card.yaml")), "own");
  EXPECT_FALSE(holder->Get<TextProfabSetting>("b"));
  EXPECT_FALSE(holder->Get<SceneObjectProfabSetting>());

  // A respawn replaces the old instance and applies the stored override, so the text written by
  // hand is lost.
  holder->SpawnInstance();
  EXPECT_EQ(holder->Owner().Children().size(), 1u);
  EXPECT_EQ(FirstText(*holder), "stored");
  holder->ClearOverride("B");
  EXPECT_EQ(FirstText(*holder), "own");

  // Having no template leaves no instance and isn't an error. A template without a Profab leaves
  // none either, but is logged.
  holder->SetTemplate(nullptr);
  holder->SpawnInstance();
  EXPECT_FALSE(holder->Instance());
  EXPECT_FALSE(Hold("kit/spinner.yaml")->Instance());
  EXPECT_THAT(app_.TakeErrors(), ElementsAre(HasSubstr("Profab template (spinner) is missing a 'Profab'")));
}

TEST_F(ProfabTest, EachSettingTakesItsDataAndFallsBackToTheTemplate) {
  const Ref<ProfabHolder> holder = app_.Spawn("set.yaml")->GetComponent<ProfabHolder>();
  const Ref<Label> label = holder->GetComponentInChildren<Label>(Inactive::Include);
  const Ref<Button> button = holder->GetComponentInChildren<Button>();
  // Overrides go into the live instance, so these refs stay valid throughout. The green channel is
  // enough to tell the override (1) from the template's red (0).
  const auto state = [&] {
    return std::tuple(label->Text(), label->FontSize(), label->IsEnabled(), label->Alignment(), label->GetColor().g,
                      button->IsInteractable(), button->GetComponent<ButtonDisabler>()->DisabledDuration(),
                      button->GetComponent<ButtonEventSender>()->EventName(),
                      button->GetComponent<Tooltip>()->ContentData()->TooltipTextTerm.Key);
  };
  // The geometry flag beats the vertical alignment: Right and Bottom with geometryAligned give
  // CaplineRight. The button's data is empty, and its unset flag counts as false, so the button
  // isn't interactable.
  EXPECT_THAT(state(), testing::FieldsAre("Confirm", 30, false, TextAlignment::CaplineRight, 1, false, 2, "Set",
                                          "common_notice"));

  // Clearing brings back the template's values except for the event name, which stays "Set"
  // although the template says Own. The text object is still inactive because nothing has
  // overridden Shown.
  for (const char* id : {"Text", "Align", "Color", "Usable", "Wait", "Event", "Help"}) holder->ClearOverride(id);
  EXPECT_THAT(state(), testing::FieldsAre("Cancel", 20, true, TextAlignment::Right, 0, true, 1, "Set", "common_ok"));
  EXPECT_FALSE(label->Owner().IsActive());

  client::SceneObjectProfabSettingData shown;
  shown.set_sactive(true);
  holder->OverrideSetting("Shown", shown);
  // What a left-out field means depends on the setting: the font size stays at the template's 20,
  // the color becomes white instead of the template's red, and a tooltip without a term is
  // disabled.
  holder->OverrideSetting("Text", TextData("common_ok"));
  holder->OverrideSetting("Color", client::ColorProfabSettingData());
  holder->OverrideSetting("Help", client::TooltipProfabSettingData());
  EXPECT_TRUE(label->Owner().IsActive());
  EXPECT_EQ(label->FontSize(), 20);
  EXPECT_EQ(label->GetColor(), WHITE);
  EXPECT_FALSE(button->GetComponent<Tooltip>()->IsEnabled());
  EXPECT_THROW(holder->Get<TextProfabSetting>()->SetData(shown), std::invalid_argument);
}

TEST_F(ProfabTest, DamagedDataLeavesTheOtherSettingsAlone) {
  const Ref<ProfabHolder> holder = app_.Spawn("set.yaml")->GetComponent<ProfabHolder>();
  // Tooltip data under the id of a color setting is logged, not thrown. The label loses the green
  // from set.yaml and returns to the template's red, while the button keeps its override.
  client::TooltipProfabSettingData noColor;
  noColor.set_stooltipterm("\x08");
  holder->OverrideSetting("Color", noColor);
  EXPECT_THAT(app_.TakeErrors(), ElementsAre(HasSubstr("'Color'")));
  EXPECT_EQ(holder->GetComponentInChildren<Label>(Inactive::Include)->GetColor().g, 0);
  EXPECT_FALSE(holder->GetComponentInChildren<Button>()->IsInteractable());
}

TEST_F(ProfabTest, AnUntranslatedTextOutlastsActivationAndAChangeOfLanguage) {
  const Ref<ProfabHolder> holder = Hold("all.yaml");
  const Ref<TextProfabSetting> text = holder->Get<TextProfabSetting>();
  // The label also has a DynamicLocalize, whose term could replace the text on activation or a
  // change of language. True marks the text as literal, so it even keeps its English comma; false
  // has it looked up as a term, here in German.
  text->SetText("1,200", true);
  text->Owner().SetActive(true);
  app_->GetTranslations().SetCurrentLanguage("de");
  EXPECT_EQ(FirstText(*holder), "1,200");
  text->SetText("common_cancel", false);
  EXPECT_EQ(FirstText(*holder), "Abbrechen");
}

TEST_F(ProfabTest, ALateInstanceGetsTheEventChannelThroughTheCompanion) {
  const Ref<ProfabHolder> holder = app_.Spawn("set.yaml")->GetComponent<ProfabHolder>();
  const auto channel = std::make_shared<EventChannel>();
  int sent = 0;
  channel->Subscribe("Set", &app_, [&](const EventData&) { ++sent; });
  // The channel is registered before the respawn, so the clicked button didn't exist yet. Its
  // event arrives only if the companion passes the channel on to the new instance.
  holder->GetComponent<ProfabHolderEventChannel>()->RegisterEventChannel(channel);
  holder->SpawnInstance();
  app_.Frames(1);
  holder->GetComponentInChildren<Button>()->Clicked.Raise();
  EXPECT_EQ(sent, 1);
}

TEST_F(ProfabTest, ARectangleIsPlacedByItsModeAndRestoredExactly) {
  using Data = client::RectTransformProfabSettingData;
  // Stretching one axis leaves the other as in the template. Aligning gives a rectangle of size
  // zero at that point of the parent, and an unknown mode such as 99 stretches fully.
  const std::pair<int, Rect> cases[] = {
      {Data::StretchFully, {-100, -50, 200, 100}},
      {Data::StretchWidth, {-100, -39, 200, 70}},
      {Data::StretchHeight, {-83.5f, -50, 110, 100}},
      {Data::AlignedTopLeft, {-100, 50, 0, 0}},
      {Data::AlignedMiddleRight, {100, 0, 0, 0}},
      {Data::AlignedBottomCenter, {0, -50, 0, 0}},
      {99, {-100, -50, 200, 100}},
  };
  const Ref<ProfabHolder> holder = Hold("box.yaml");
  const auto expectRect = [&](const Rect& wanted) {
    const auto corners = GetRectTransform(*holder->Instance()).WorldCorners();
    EXPECT_LT(glm::distance(Vector2(corners[0]), wanted.Min()) + glm::distance(Vector2(corners[2]), wanted.Max()),
              0.01);
  };
  for (const auto& [mode, rect] : cases) {
    SCOPED_TRACE(mode);
    Data data;
    data.set_mode(static_cast<Data::Mode>(mode));
    holder->OverrideSetting("", data);
    expectRect(rect);
    holder->ClearOverride("");
    // The parent reaches from -100 to 100, so the anchors 0.1 and 0.6 lie at -80 and 20. The extra
    // width of 10 is split at 0.35, midway between the anchors, which gives -83.5 to 26.5. The
    // same sum for the height, split at 0.45, gives -39 to 31. Checking this after each mode shows
    // that none leaves a trace.
    expectRect({-83.5f, -39, 110, 70});
  }
}

TEST_F(ProfabTest, OnlyTheLastPictureIsShownAndItsLoadSurvivesDeactivation) {
  const Ref<ProfabHolder> holder = Hold("picture.yaml");
  const Ref<Image> image = holder->GetComponentInChildren<Image>();
  const auto show = [&](const std::string& name) {
    client::ResourceImageProfabSettingData data;
    data.set_simage(name);
    data.set_ssetnativesize(true);
    holder->OverrideSetting("", data);
  };
  // The second call replaces the first before the gem has loaded, so the gem must not turn up
  // later.
  show("ui/icons/gem.svg");
  show("");
  app_.Frames(5);
  EXPECT_FALSE(image->GetSprite());

  // Clearing the override must also drop a load requested while inactive, or the gem would appear
  // after reactivation.
  holder->Owner().SetActive(false);
  show("ui/icons/gem.svg");
  holder->ClearOverride("");
  holder->Owner().SetActive(true);
  app_.Frames(5);
  EXPECT_FALSE(image->GetSprite());

  // Nothing is shown while the holder is inactive, but the last request isn't forgotten. The final
  // size is the ribbon's own, because show asks for the native size.
  show("ui/icons/gem.svg");
  show("ui/ribbon.svg");
  holder->Owner().SetActive(false);
  app_.Frames(5);
  EXPECT_FALSE(image->GetSprite());
  holder->Owner().SetActive(true);
  app_.Frames(5);
  EXPECT_EQ(GetRectTransform(*image).Size(), Vector2(128, 48));
}

TEST_F(ProfabTest, ComponentsWriteTermsIntoAHolder) {
  const Ref<SceneObject> hint = app_.Spawn("hint.yaml");
  hint->GetComponent<ISequenceAction>()->Execute();
  EXPECT_EQ(FirstText(*hint), "later");

  // With no value under K the first call does nothing. The second finds one, but the template has
  // no setting called Missing, which is logged once.
  const auto data = std::make_shared<DataChannel>();
  hint->GetComponent<IInputReceiver>()->ReceiveInput("", data);
  data->Set(DataKey<std::string>{"K"}, "term");
  hint->GetComponent<IInputReceiver>()->ReceiveInput("", data);
  EXPECT_THAT(app_.TakeErrors(), ElementsAre(HasSubstr("ProfabHolder (hint) does not contain a 'TextProfabSetting'")));
}

}  // namespace
}  // namespace game
