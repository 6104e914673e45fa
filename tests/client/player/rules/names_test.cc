#include <regex>
#include <set>

#include "client/player/device/device_utils.h"
#include "client/player/names/dynamic_text_service.h"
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
  const std::tuple<int, int, std::regex> CASES[] = {
      {4, 13, std::regex("(?=.{7,13}$)[a-z]+ [a-z]+")},
      {-1, -1, std::regex("(?=.{7,16}$)[a-z]+ [a-z]+")},
      {11, 11, std::regex("(?=.{11}$)[a-z]+ [a-z]+[1-9]*")},
      {8, 0, std::regex("[a-z]{7,8} [a-z]{7,8}")},
      {0, 4, std::regex("[a-z]{3,4}")},
      {10, 10, std::regex("guardian[1-9]{2}")},
      {2, 2, std::regex("[1-9]{2}")},
      {0, 2, std::regex("")},
  };
  for (const auto& [min, max, form] : CASES) {
    for (int i = 0; i < 200; ++i) {
      const std::string name = names.AutogenerateUserName(min, max);
      ASSERT_TRUE(std::regex_match(name, form)) << min << " to " << max << ": " << name;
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

}  // namespace
}  // namespace game
