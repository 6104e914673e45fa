#include "tools/message_decoder.h"

#include <fmt/format.h>
#include <google/protobuf/stubs/strutil.h>

#include <cstdint>
#include <stdexcept>

#include "base/text.h"
#include "simulation/entities/any_utils.h"

namespace game::EditorMessageDecoder {

std::string GetData(std::string_view input, InputType type) {
  std::string bytes;
  if (type == InputType::Base64) {
    if (!google::protobuf::Base64Unescape(std::string(input), &bytes)) {
      throw std::invalid_argument("[EditorMessageDecoder] The input is no base64");
    }
    return bytes;
  }
  for (const std::string_view piece : Split(input, ' ')) {
    const auto byte = ParseNumber<uint8_t>(piece);
    if (!byte) throw std::invalid_argument(fmt::format("[EditorMessageDecoder] '{}' is no byte", piece));
    bytes += static_cast<char>(*byte);
  }
  return bytes;
}

std::string Decode(const std::string& typeName, std::string_view input, InputType type) {
  google::protobuf::Any packed;
  packed.set_type_url(fmt::format("{}/{}", AnyUtils::URL_PREFIX, typeName));
  packed.set_value(GetData(input, type));
  const auto message = AnyUtils::Get(packed);
  if (!message) throw std::invalid_argument("[EditorMessageDecoder] The type has no fields");
  return ProtoUtils::ToJson(*message);
}

}  // namespace game::EditorMessageDecoder
