// Shows developers what is in a captured message.
#include <fmt/format.h>

#include <iostream>
#include <iterator>
#include <string>

#include "base/command_line.h"
#include "tools/message_decoder.h"

namespace game {
namespace {

// A message may hold tokens. So it comes from the standard input, which no history keeps, and goes nowhere else.
constexpr const char* HELP = R"(Usage: decode_message TYPE [OPTIONS]

Reads the bytes of a message from the standard input, as decimal numbers with a space between them, and prints the
message as JSON. TYPE is its full name, such as dtos.account.Login.

  --base64  reads base64 instead
)";

void Run(CommandLine arguments) {
  const std::string type = arguments.Text();
  auto inputType = EditorMessageDecoder::InputType::RawArray;
  while (arguments.NextOption()) {
    if (!arguments.Is("--base64")) arguments.RefuseOption();
    inputType = EditorMessageDecoder::InputType::Base64;
  }
  std::string input(std::istreambuf_iterator<char>(std::cin), {});
  while (input.ends_with('\n')) input.pop_back();
  fmt::print("{}\n", EditorMessageDecoder::Decode(type, input, inputType));
}

}  // namespace
}  // namespace game

int main(int argc, char** argv) { return game::RunProgram(argc, argv, game::HELP, game::Run); }
