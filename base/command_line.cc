#include "base/command_line.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <stdexcept>

namespace game {

bool CommandLine::NextOption() {
  if (next_ == arguments_.size()) return false;
  option_ = arguments_[next_++];
  return true;
}

void CommandLine::RefuseOption() const {
  throw std::invalid_argument("There is no option " + option_ + "; see --help");
}

std::string CommandLine::Text() {
  if (next_ == arguments_.size()) Refuse("needs another value");
  return arguments_[next_++];
}

void CommandLine::Refuse(std::string_view problem) const {
  throw std::invalid_argument(fmt::format("{} {}; see --help", option_.empty() ? "The program" : option_, problem));
}

int RunProgram(int argc, char** argv, const char* help, const std::function<void(CommandLine)>& run) {
  const std::vector<std::string> arguments(argv + 1, argv + argc);
  if (arguments.empty() || std::ranges::count(arguments, "--help") > 0) {
    fmt::print("{}", help);
    return arguments.empty() ? 2 : 0;
  }
  try {
    run(CommandLine(arguments));
    return 0;
  } catch (const std::exception& error) {
    // fmt::print would throw if the error output is a file on a full disk, and so end the program without a word.
    std::fputs(fmt::format("{}\n", error.what()).c_str(), stderr);
    return 1;
  }
}

}  // namespace game
