#include "base/text.h"

#include <gmock/gmock.h>

#include <cmath>

namespace {

using namespace game;

TEST(ParseNumber, TakesOnlyWholeTextsThatFit) {
  EXPECT_EQ(ParseNumber<int8_t>("-128"), -128);
  EXPECT_EQ(ParseNumber<double>("-1.5e3"), -1500);
  EXPECT_EQ(ParseNumber<float>(".5"), 0.5f);
  EXPECT_EQ(ParseNumber<float>("-inf"), -INFINITY);
  EXPECT_EQ(ParseNumber<int8_t>("128"), std::nullopt);
  for (const char* text : {"", " 1", "1 ", "+1", "1,5", "0x10", "1e", "1e39", "-", "1.2.3"}) {
    EXPECT_EQ(ParseNumber<float>(text), std::nullopt) << text;
    EXPECT_EQ(ParseNumber<int>(text), std::nullopt) << text;
  }
}

}  // namespace
