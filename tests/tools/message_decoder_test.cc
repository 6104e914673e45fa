#include "tools/message_decoder.h"

#include <gmock/gmock.h>

namespace game {
namespace {

using namespace EditorMessageDecoder;

TEST(EditorMessageDecoder, ReadsBothFormsOfAMessage) {
  const std::string type = "dtos.inventory.DebugUnitsLevelUp";
  EXPECT_EQ(Decode(type, "8 1", InputType::RawArray), R"({"levels":1})");
  EXPECT_EQ(Decode(type, "CAE=", InputType::Base64), R"({"levels":1})");
  for (const char* input : {"8  1", "8 256", "8 x", "8"}) EXPECT_ANY_THROW(Decode(type, input, InputType::RawArray));
  EXPECT_ANY_THROW(Decode(type, "CA?=", InputType::Base64));
  EXPECT_ANY_THROW(Decode("dtos.Unknown", "8 1", InputType::RawArray));
}

}  // namespace
}  // namespace game
