#include "base/md5.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(MD5, GivesTwoLowerCaseDigitsForEachByteAndKeepsAnEmptyTextEmpty) {
  EXPECT_EQ(ToMD5("a"), "0cc175b9c0f1b6a831c399e269772661");
  EXPECT_EQ(ToMD5(""), "");
}

}  // namespace
}  // namespace game
