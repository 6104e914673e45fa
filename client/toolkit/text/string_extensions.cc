/*
 * Helpers for plain text: a search that ignores case, lower-casing of A to Z, and the filling of
 * named placeholders.
 */
#include "client/toolkit/text/string_extensions.h"

#include <stdexcept>

#include "engine/localization/number_format.h"
#include "engine/text/unicode.h"

namespace game {

bool ContainsIgnoreCase(std::string_view source, std::string_view part) {
  return ToUpperCase(source).find(ToUpperCase(part)) != std::string::npos;
}

std::string ToLowerCase(std::string text) {
  for (char& c : text) c = c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
  return text;
}

std::string Inject(std::string_view format, const std::map<std::string, std::variant<std::string, int64_t>>& values) {
  std::string text;
  for (size_t open = format.find('{'); open != std::string_view::npos; open = format.find('{')) {
    // The search begins two past the opening brace, so a name has at least one character: in "{}}"
    // the name is "}".
    const size_t close = format.find('}', open + 2);
    // From an unclosed brace on, the format is appended as it stands.
    if (close == std::string_view::npos) break;
    const std::string name(format.substr(open + 1, close - open - 1));
    const size_t colon = name.find(':', 1);
    const bool isGrouped = colon != std::string::npos;
    if (isGrouped && name.substr(colon) != ":N0") throw std::invalid_argument("[Inject] Unknown format in " + name);
    const auto value = values.find(name.substr(0, colon));
    if (value == values.end()) throw std::out_of_range("[Inject] No value for " + name);

    text += format.substr(0, open);
    if (const int64_t* number = std::get_if<int64_t>(&value->second)) {
      text += isGrouped ? FormatNumber(*number) : std::to_string(*number);
    } else {
      text += std::get<std::string>(value->second);
    }
    // Only what follows the placeholder is searched again, so braces inside an inserted value are
    // not expanded.
    format.remove_prefix(close + 1);
  }
  return text += format;
}

}  // namespace game
