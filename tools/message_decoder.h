#pragma once

#include <string>
#include <string_view>

namespace game::EditorMessageDecoder {

/// How a captured message is written down.
enum class InputType {
  RawArray,  // its bytes as decimal numbers, with one space between them
  Base64,
};

/// Throws if the text isn't of that kind.
std::string GetData(std::string_view input, InputType type);

/// The message as JSON. Throws if there is no such type, such as "dtos.account.Login", or the bytes aren't of it.
std::string Decode(const std::string& typeName, std::string_view input, InputType type);

}  // namespace game::EditorMessageDecoder
