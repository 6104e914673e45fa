#include <filesystem>
#include <set>

#include "base/files.h"
#include "client/player/device/device_utils.h"
#include "client/player/names/dynamic_text_service.h"
#include "engine/localization/translations.h"
#include "protocol/player_names.h"
#include "tests/client/player/offline_player.h"

namespace game {
namespace {

using testing::MatchesRegex;

using NamesTest = OfflinePlayerTest;

TEST_F(NamesTest, GeneratedNamesFitTheirLimits) {
  const DynamicTextService& names = Services::Get<DynamicTextService>();
  EXPECT_THROW(names.AutogenerateBotName(-1, -1), std::logic_error);
  LoadGameData();
  const std::tuple<int, int, size_t, size_t, const char*> CASES[] = {
      {4, 13, 7, 13, "[a-z]+ [a-z]+"},
      {-1, -1, 7, 16, "[a-z]+ [a-z]+"},
      {11, 11, 11, 11, "[a-z]+ [a-z]+[1-9]*"},
      {8, 0, 0, 99, "[a-z]{7,8} [a-z]{7,8}"},
      {0, 4, 0, 99, "[a-z]{3,4}"},
      {10, 10, 0, 99, "guardian[1-9]{2}"},
      {2, 2, 0, 99, "[1-9]{2}"},
      {0, 2, 0, 0, ".*"},
  };
  for (const auto& [min, max, shortest, longest, form] : CASES) {
    for (int i = 0; i < 200; ++i) {
      const std::string name = names.AutogenerateUserName(min, max);
      ASSERT_THAT(name, testing::MatchesRegex(form)) << min << " to " << max;
      ASSERT_THAT(name.size(), testing::AllOf(testing::Ge(shortest), testing::Le(longest))) << name;
    }
  }
}

TEST_F(NamesTest, NoPairOfWordsIsCaughtByTheFilter) {
  std::set<std::string> all;
  for (int i = 0; i < 50'000; ++i) all.insert(Services::Get<DynamicTextService>().AutogenerateUserName(0, 0));
  EXPECT_EQ(all.size(), 40u * 58);
  for (const std::string& name : all) EXPECT_FALSE(ProfanityCheck(name)) << name;
}

TEST_F(NamesTest, TrimsEveryKindOfWhiteSpaceAndNothingElse) {
  const std::string text = "\u3000 à\u00A0😀\t";  // the last byte of "à" is that of a no-break space
  EXPECT_EQ(TrimText(text, true, false, false), "à\u00A0😀\t");
  EXPECT_EQ(TrimText(text, false, true, false), "\u3000 à\u00A0😀");
  EXPECT_EQ(TrimText(text, true, true, true), "à😀");
  EXPECT_EQ(TrimText("  ", false, true, false), "");
}

TEST_F(NamesTest, TheDeviceIdStaysAndSecretsDoNot) {
  EXPECT_THAT(DeviceUtils::DeviceID(), testing::AllOf(MatchesRegex("[0-9a-f]{32}"), DeviceUtils::DeviceID()));
  EXPECT_THAT(SecretGenerator::GenerateSecret(),
              testing::AllOf(MatchesRegex("[A-Za-z0-9]{43}"), testing::Ne(SecretGenerator::GenerateSecret())));
}

/// What players write is made of the same words.
TEST(TextFilter, RefusesNoTextOfTheGameInAnyLanguage) {
  Translations translations;
  for (const auto& entry : std::filesystem::directory_iterator(SourceFolder() / "content/translations")) {
    translations.ImportCsv(ReadFile(entry.path()), entry.path().filename().string());
  }
  for (const auto& [term, texts] : translations.Terms()) {
    for (const std::string& text : texts) EXPECT_TRUE(IsValidText(text)) << term << ": " << text;
  }
}

}  // namespace
}  // namespace game
