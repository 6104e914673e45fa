/*
 * Checks colors and vectors against their stored messages, in places down to the serialized bytes,
 * and reads them back.
 */
#include "client/toolkit/stored_values.h"

#include <gtest/gtest.h>

#include <string>

namespace game {
namespace {

TEST(StoredColors, HaveRedInTheTopByte) {
  EXPECT_EQ(ToStored(WHITE).rawcolor(), -1);
  EXPECT_EQ(ToStored(Color{0, 0, 0, 1}).SerializeAsString(), "\x08\xFF\x01");
  const client::SColor orange = ToStored(Color{1, 0.5f, 0, 1});
  // Channels are truncated: 0.5 times 255 is 127.5 and is stored as 127.
  EXPECT_EQ(ToColor(&orange), (Color{1, 127 / 255.0f, 0, 1}));
}

TEST(StoredColors, AreWhiteIfMissingButTransparentIfEmpty) {
  const client::SColor empty;
  EXPECT_EQ(ToColor(&empty), Color());
  EXPECT_EQ(ToColor(nullptr), WHITE);
}

TEST(StoredVectors, LeaveOutZerosOfEitherSign) {
  // The length is given because the string contains zero bytes, which would end it early.
  EXPECT_EQ(ToStored(Vector2(-0.0f, 2.5f)).SerializeAsString(), std::string("\x15\x00\x00\x20\x40", 5));
  EXPECT_EQ(ToVector2(ToStored(Vector2(1, -2))), Vector2(1, -2));
}

}  // namespace
}  // namespace game
