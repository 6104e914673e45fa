#pragma once

#include <fmt/format.h>

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/text.h"

namespace game {

/// Reads a program's arguments from left to right. A mistake throws `std::invalid_argument`, with a text for the user.
class CommandLine {
 public:
  explicit CommandLine(std::vector<std::string> arguments) : arguments_(std::move(arguments)) {}

  /// Takes the next argument as the name of an option. False if there is none left.
  bool NextOption();
  bool Is(std::string_view option) const { return option_ == option; }
  [[noreturn]] void RefuseOption() const;

  /// Takes the next argument as a value.
  std::string Text();
  template <class T>
  T Number() {
    const std::optional<T> number = ParseNumber<T>(Text());
    if (!number) Refuse("needs a number that fits");
    return *number;
  }
  template <class T>
  T Number(T min, T max) {
    const T number = Number<T>();
    if (!(min <= number && number <= max)) Refuse(fmt::format("needs a number from {} to {}", min, max));
    return number;
  }

 private:
  [[noreturn]] void Refuse(std::string_view problem) const;

  std::vector<std::string> arguments_;
  size_t next_ = 0;
  std::string option_;
};

/// The whole `main` of a program. Prints the help if "--help" is among the arguments or there are none, and the text of
/// an exception. Returns the exit code.
int RunProgram(int argc, char** argv, const char* help, const std::function<void(CommandLine)>& run);

}  // namespace game
