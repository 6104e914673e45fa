#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/locale_utils.h"
#include "client/toolkit/text/localized_string_display.h"
#include "client/toolkit/text/number_text.h"
#include "client/toolkit/text/player_name_display.h"
#include "client/toolkit/text/string_extensions.h"
#include "tests/client/toolkit/text/text_app.h"

namespace game {
namespace {

TEST(Localization, CanonizesKeys) {
  for (const char* key : {"num", "{num", " NUM} ", "{NUM}"}) EXPECT_EQ(CanonizeKey(key), "{NUM}");
  for (const char* key : {"", "  "}) EXPECT_EQ(CanonizeKey(key), "{}");
}

TEST(Localization, FillsVariablesButNeverWhatAPlayerWrote) {
  TextApp app("Label: {}\nDynamicLocalize: {}\nLocalizedStringDisplay: {}");
  const std::pair<LocalizedString, const char*> cases[] = {
      {{"gift", {{"{NAME}", "Ada"}, {"num", -1234567}}}, "Ada sends -1,234,567"},
      {{"gift", {{"NAME", "007"}, {"NUM", "1234"}}}, "007 sends 1234"},
      {{"gift", {{"NAME", "{NUM}"}, {"NUM", 3}}}, "{NUM} sends 3"},
      {{"gift", {{"NAME", "<b>Ada"}}}, "<lt>b>Ada sends {NUM}"},
      {{"gift", {{"NAME", Markup{"<b>{NUM}</b>"}}, {"NUM", 3}}}, "<b>3</b> sends 3"},
      {{"gift", {{"NAME", "coins", true}, {"NUM", 3}}}, "3 coins sends 3"},
      {{"gift", {{"NUM", 3}, {"NAME", "coins", true}}}, "{NUM} coins sends 3"},
      {{"gift", {{"NAME", "no_such_term", true}}}, " sends {NUM}"},
      {{"lower", {{"num", 1}, {"time", 2}}}, "{num} 2"},
  };
  for (const auto& [text, expected] : cases) {
    EXPECT_EQ(ToString(text), expected);
    app.Get<LocalizedStringDisplay>().SetData(text);
    EXPECT_EQ(app.Text(), expected);
  }

  const LocalizedString tagged{"gift", {{"NAME", "<b>"}, {"NUM", 1}}};
  app.Get<Label>().SetRichText(false);
  app.Get<DynamicLocalize>().SetLocalizedString(tagged);
  EXPECT_EQ(app.Text(), "<b> sends 1");
  EXPECT_EQ(ToPlainText(tagged), "<b> sends 1");
  EXPECT_EQ(ToString(LocalizedString{"lost"}), "[lost]");
  EXPECT_EQ(ToString(LocalizedString{"lost", {{"A", "<b>"}, {"B", 2}}}), "[lost -> A: <lt>b>B: 2]");
}

TEST(NumberText, FollowsTheLanguageUntilTheLabelGetsAnotherText) {
  TextApp app("Label: {}");
  Label& label = app.Get<Label>();
  ShowNumbers(label, "{}/{}", {1250, 2000});
  EXPECT_EQ(app.Text(), "1,250/2,000");
  app.SetLanguage("de");
  EXPECT_EQ(app.Text(), "1.250/2.000");
  label.SetText("0.99 XTS");
  app.SetLanguage("en");
  EXPECT_EQ(app.Text(), "0.99 XTS");
}

TEST(DynamicLocalize, FollowsTheLanguageAndWorksOnlyForRealChanges) {
  TextApp app("Label: {}\nDynamicLocalize: {term: coins, variables: {NUM: 12500}}");
  DynamicLocalize& label = app.Get<DynamicLocalize>();
  EXPECT_EQ(app.Text(), "12,500 coins");
  std::vector<std::string> updates;
  label.LocalizationUpdated.Subscribe(&app, [&](const std::string& text) { updates.push_back(text); });

  label.SetVariable("num", 12500);
  label.SetTerm("coins");
  label.SetTerm("");
  label.SetLocalizedString({"coins", {{"NUM", 12500}}});
  label.UnsetVariable("OTHER");
  EXPECT_FALSE(label.RemovePostProcessor(&app, true));
  app.Subject->SetActive(false);
  app.Subject->SetActive(true);
  EXPECT_THAT(updates, testing::IsEmpty());

  app.SetLanguage("de");
  app.Subject->SetActive(false);
  app.SetLanguage("en");
  EXPECT_THAT(updates, testing::ElementsAre("12.500 Münzen"));
  app.Subject->SetActive(true);
  EXPECT_EQ(app.Text(), "12,500 coins");
}

TEST(DynamicLocalize, KeepsItsTermForAnEmptyOneAndItsVariablesInACopy) {
  TextApp app;
  DynamicLocalize& label = app.Get<DynamicLocalize>();
  label.SetVariable("NAME", Term{"house_rage"});
  label.SetTerm("gift");
  EXPECT_EQ(Instantiate(label)->Target().Text(), "Rage sends {NUM}");
  label.SetLocalizedString({"", {{"NUM", 2}}});
  EXPECT_EQ(app.Text(), "{NAME} sends 2");
  label.UnsetVariable("num");
  EXPECT_EQ(app.Text(), "{NAME} sends {NUM}");
}

TEST(DynamicLocalize, LeavesTheLabelAsItIsWhenItFails) {
  TextApp app("Label: {}\nDynamicLocalize: {term: coins, variables: {NUM: 1}}");
  DynamicLocalize& label = app.Get<DynamicLocalize>();
  label.SetTerm("lost");
  label.AddPostProcessor(
      &app, [](const std::string&) -> std::string { throw std::runtime_error("broken"); }, false);
  label.SetTerm("gift");
  EXPECT_EQ(app.Text(), "1 coins");
  EXPECT_THAT(app.TakeErrors(), testing::ElementsAre(testing::HasSubstr("'lost'"), testing::HasSubstr("broken")));
  EXPECT_TRUE(label.RemovePostProcessor(&app, true));
  EXPECT_EQ(app.Text(), "{NAME} sends 1");
}

TEST(RichTextFormatter, StylesVariablesThatWereSetBeforeItWasEnabled) {
  TextApp app(R"(
active: false
Label: {color: "#00FF00"}
DynamicLocalize: {term: gift}
RichTextFormatter: {formatting: other.yaml})",
              R"(
RichTextFormattingGroup:
  formattings:
  - {keys: [NUM], style: {color: [1, 0.5, 0, 0.5], bolded: true}}
  - {keys: ["{NUM}"], style: {color: "#000000"}})");
  app.Get<DynamicLocalize>().SetLocalizedString({"", {{"NAME", "</color>"}, {"NUM", 5}}});
  app.Subject->SetActive(true);
  EXPECT_EQ(app.Text(), "<color=#00FF00><lt>/color></color> sends <b><color=#FF7F00>5</color></b>");
}

TEST(MixedText, PutsEachVariableOverItsOwnSpaceInAnyWordOrder) {
  TextApp app("Label: {size: 36}\nDynamicLocalize: {term: duel}\nMixedText: {engineTextTemplate: other.yaml}",
              "use: kit/labels/name_inset.yaml");
  const auto insetsFromLeft = [&] {
    app.Frames(1);
    std::map<float, std::string> texts;
    const auto& links = app.Get<Label>().Shaped().Links();
    for (const SceneObject* child : app.Subject->Children()) {
      Label& inset = *child->GetComponent<Label>();
      const ShapedText::Link& link = links.at(texts.size());
      const float left = app.Get<Label>().Layout().GetCharacterRect(link.First).x;
      const float right = app.Get<Label>().Layout().GetCharacterRect(link.Last).Max().x;
      EXPECT_NEAR(child->GetTransform().LocalPosition().x, (left + right) / 2, 0.01f);
      EXPECT_NEAR(right - left, inset.PreferredWidth() + 5, 7) << inset.Text();
      texts[left] = inset.Text();
    }
    std::string joined;
    for (const auto& [left, text] : texts) joined += text + "|";
    return joined;
  };

  app.Get<DynamicLocalize>().SetLocalizedString({"", {{"NAME", "{%A}"}, {"A", "<b>Ada"}, {"B", "Bartholomew"}}});
  EXPECT_EQ(insetsFromLeft(), "<b>Ada|Bartholomew|");
  EXPECT_THAT(app.Text(), testing::EndsWith(": {%A}"));
  app.SetLanguage("de");
  EXPECT_EQ(insetsFromLeft(), "Bartholomew|<b>Ada|");
  app.Get<DynamicLocalize>().UnsetVariable("B");
  EXPECT_EQ(insetsFromLeft(), "<b>Ada|");
}

TEST(StringExtensions, InjectsAndSearches) {
  const TestApp app;
  EXPECT_EQ(Inject("v{A}.{B} {B:N0} {:x} {", {{"A", "{B}"}, {"B", 1000}, {":x", "y"}}), "v{B}.1000 1,000 y {");
  EXPECT_THROW(Inject("{C}", {}), std::out_of_range);
  EXPECT_TRUE(ContainsIgnoreCase("Die Häuser", "HÄUS"));
  EXPECT_FALSE(ContainsIgnoreCase("Die Häuser", "haus"));
}

TEST(IsoLanguage, IsTheCodeThatTheServerKnows) {
  const std::pair<const char*, const char*> cases[] = {{"de", "de"}, {"he", "iw"},      {"be", "by"},
                                                       {"nb", "no"}, {"hi", "unknown"}, {"", "unknown"}};
  for (const auto& [language, code] : cases) {
    DeviceFacts device;
    device.Language = language;
    EXPECT_EQ(IsoLanguage(device), code);
  }
}

TEST(PlayerNameDisplay, ShowsCapitalsAndNoTags) {
  ClientApp app({{"name.yaml", "{RectTransform: {}, Label: {}, PlayerNameDisplay: {}}"}}, {.Drawing = Draws::Never});
  const auto display = app.Spawn("name.yaml")->GetComponent<PlayerNameDisplay>();
  display->SetPlayerName("<b>Jörg");
  EXPECT_EQ(display->PlayerName(), "<B>JÖRG");
  EXPECT_FALSE(display->TextComponent().IsRichText());
}

}  // namespace
}  // namespace game
