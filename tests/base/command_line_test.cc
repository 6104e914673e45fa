#include "base/command_line.h"

#include <gmock/gmock.h>

#include <cstdio>
#include <cstdlib>
#include <stdexcept>

namespace game {
namespace {

TEST(RunProgramTest, EndsInGoodOrderEvenIfTheDiskIsTooFullForItsLastWords) {
  const auto fail = [] {
    if (!std::freopen("/dev/full", "w", stderr)) std::exit(9);
    char program[] = "program", argument[] = "argument";
    char* arguments[] = {program, argument};
    std::exit(RunProgram(2, arguments, "", [](const CommandLine&) { throw std::runtime_error("No space"); }));
  };
  EXPECT_EXIT(fail(), testing::ExitedWithCode(1), "");
}

}  // namespace
}  // namespace game
