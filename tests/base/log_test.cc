#include "base/log.h"

#include <gmock/gmock.h>

namespace game {
namespace {

TEST(Log, GoesToTheNewestRedirectWhoseHandlerMayLogItself) {
  std::vector<std::string> lines;
  const LogRedirect outer([&](LogType, const std::string& text) { lines.push_back(text); });
  {
    const LogRedirect inner([](LogType, const std::string& text) { Log::Info("passed on: {}", text); });
    Log::Warning("{1} {0}", 1, 2);
    Log::Error("again");
  }
  Log::Error("direct");
  EXPECT_THAT(lines, testing::ElementsAre("passed on: 2 1", "passed on: again", "direct"));
}

}  // namespace
}  // namespace game
