#include "engine/localization/translations.h"

#include <gmock/gmock.h>

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "base/yaml.h"
#include "engine/localization/translation_check.h"

namespace game {
namespace {

class TranslationTable : public testing::Test {
 protected:
  TranslationTable() {
    translations_.ImportCsv("Key,English [en],German [de]\nyes,Yes,Ja\nnew,New,\nblank,,\n", "texts.csv");
    translations_.Changed.Add<&TranslationTable::OnChanged>(this);
  }
  void OnChanged() { ++changes_; }

  Translations translations_;
  int changes_ = 0;
};

TEST_F(TranslationTable, FallsBackToTheFirstLanguage) {
  EXPECT_EQ(translations_.Translate("yes"), "Yes");
  translations_.SetCurrentLanguage("German");
  EXPECT_EQ(translations_.Translate("yes"), "Ja");
  EXPECT_EQ(translations_.Translate("new"), "New");
  EXPECT_EQ(translations_.Translate("blank"), std::nullopt);
  EXPECT_EQ(translations_.Translate("unknown"), std::nullopt);
  EXPECT_TRUE(translations_.HasTerm("blank"));
  EXPECT_FALSE(translations_.HasTerm("Key"));
}

TEST_F(TranslationTable, ReadsWhatSpreadsheetsWrite) {
  translations_.ImportCsv(
      "\xEF\xBB\xBF\"Key\",English [en]\r\n"
      "quoted,\"Say \"\"hi\"\",\r\n\r\nthen go\"\r\n"
      ",\r\n\r\n"
      "plain, <link=\"a\">Grüße</link>",
      "texts.csv");
  EXPECT_EQ(translations_.Translate("quoted"), "Say \"hi\",\n\nthen go");
  EXPECT_EQ(translations_.Translate("plain"), " <link=\"a\">Grüße</link>");
}

TEST_F(TranslationTable, ReplacesTextsByLanguageCodeAndKeepsTheRest) {
  translations_.SetCurrentLanguage("de");
  translations_.ImportCsv("Key,French [fr],Deutsch [de]\nyes,Oui,Jawohl\nno,Non,Nein", "update.csv");
  EXPECT_EQ(changes_, 2);
  EXPECT_EQ(translations_.CurrentLanguage().OwnName, "Deutsch");
  EXPECT_EQ(translations_.Languages().at(2).OwnName, "français");
  EXPECT_EQ(translations_.Terms(), (Translations::Table{{"blank", {"", "", ""}},
                                                        {"new", {"New", "", ""}},
                                                        {"no", {"", "Nein", "Non"}},
                                                        {"yes", {"Yes", "Jawohl", "Oui"}}}));
}

TEST_F(TranslationTable, PrefersTheExactLanguageAndThenIgnoresTheRegion) {
  translations_.ImportCsv("Key,English (Canada) [en-CA],Portuguese (Brazil) [pt-BR]", "more.csv");
  changes_ = 0;
  for (const auto& [wanted, code] : {std::pair("en-CA", "en-CA"),
                                     {"English (India)", "en"},
                                     {"de-AT", "de"},
                                     {"Portuguese", "pt-BR"},
                                     {"pt", "pt-BR"}}) {
    EXPECT_TRUE(translations_.SetCurrentLanguage(wanted));
    EXPECT_EQ(translations_.CurrentLanguage().Code, code) << wanted;
  }
  EXPECT_FALSE(translations_.SetCurrentLanguage("Port"));
  EXPECT_FALSE(translations_.SetCurrentLanguage(""));
  EXPECT_EQ(changes_, 4);
}

TEST_F(TranslationTable, NamesTheLineOfAMistakeAndChangesNothing) {
  const std::string start = "Key,Dutch [nl]\nyes,\"Ja,\r\nzeker\"\n";
  const std::pair<std::string, std::string> cases[] = {
      {"", "1: the table is empty"},
      {"yes,Yes", "1: the first row"},
      {"\nKey,English", "2: 'English' is not a language"},
      {"Key,English [en_US]", "1: 'en_US' is not a language code"},
      {"Key,English []", "1: '' is not a language code"},
      {"Key,English [en],British [en]", "1: the language 'British [en]' is listed twice"},
      {start + "no,Nee, nooit", "4: expected 2 fields, found 3"},
      {start + "no", "4: expected 2 fields, found 1"},
      {start + ",Nee", "4: the term is missing"},
      {start + "no,\"Nee\nmore,Meer\n", "4: a quote is never closed"},
      {start + "no,\"Nee\"!", "4: text after a closing quote"},
      {start + "one,\xE9\xE9n", "4: the text is not UTF-8"},
  };
  const Translations::Table before = translations_.Terms();
  for (const auto& mistake : cases) {
    EXPECT_THAT([&] { translations_.ImportCsv(mistake.first, "bad.csv"); },
                testing::ThrowsMessage<SourceError>(testing::StartsWith("bad.csv:" + mistake.second)));
  }
  EXPECT_EQ(translations_.Terms(), before);
  EXPECT_EQ(translations_.Languages().size(), 2u);
  EXPECT_EQ(changes_, 0);
}

TEST(TranslationCheck, ListsEveryFindingWithItsLine) {
  const std::string table =
      "Key,English [en],Deutsch [de]\n"
      "fine,{A} of {B},{B}: {A} {A}\n"
      "half,,{A}\n"
      "typo,{NAME},{Name}\n"
      "fine,Again,{A}\n";
  EXPECT_THAT(CheckTranslations(table, "t.csv"),
              testing::ElementsAre("t.csv:3: 'half' has no text in English",
                                   "t.csv:4: 'typo' has {NAME} in English, but {Name} in Deutsch",
                                   "t.csv:5: 'fine' is already defined in line 2",
                                   "t.csv:5: 'fine' has no variables in English, but {A} in Deutsch"));
  EXPECT_THAT(CheckTranslations(table + "\"", "t.csv"), testing::ElementsAre("t.csv:6: a quote is never closed"));
}

}  // namespace
}  // namespace game
