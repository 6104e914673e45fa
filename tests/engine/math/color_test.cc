#include "engine/math/color.h"

#include <gtest/gtest.h>

#include <cmath>
#include <stdexcept>

namespace game {
namespace {

TEST(Colors, AreClampedAndRoundedDownToBytes) {
  EXPECT_EQ(ToColor32({0.5f, 0.999f, 1.5f, -0.2f}).Pack(), 0x7FFEFF00u);
  EXPECT_EQ(ToColor32({NAN, INFINITY, 0, 1}).Pack(), 0x00FF00FFu);
  EXPECT_EQ(ToRGBHex({1, 0.5f, 0, 0.3f}), "#FF7F00");
  EXPECT_EQ(ToRGBHex({}), "#000000");
}

TEST(Colors, KeepTheirBytesThroughFloatsAndThroughABlendWithThemselves) {
  for (uint32_t byte = 0; byte < 256; ++byte) {
    const uint32_t bits = byte << 24 | (255 - byte) << 8;
    const Color color = ToColor(Color32::Unpack(bits));
    EXPECT_EQ(ToColor32(Lerp(color, color, 0.3f) * WHITE).Pack(), bits);
  }
}

TEST(Colors, TurnGreyByTheWeightsOfTheEye) {
  EXPECT_EQ(Luminance({1, 0, 0, 0.5f}), (Color{0.3f, 0.3f, 0.3f, 0.5f}));
  EXPECT_FLOAT_EQ(Luminance({0, 1, 0.5f, 1}).r, 0.645f);
}

TEST(Colors, ArePickedBySeed) {
  EXPECT_EQ(ToColor32(GetRandomColor(0)), (Color32{2, 63, 165, 255}));
  EXPECT_EQ(ToRGBHex(GetRandomColor(47)), "#F79C15");
  EXPECT_THROW(GetRandomColor(-1), std::out_of_range);
}

}  // namespace
}  // namespace game
