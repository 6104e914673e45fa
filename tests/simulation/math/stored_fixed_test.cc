#include "simulation/math/stored_fixed.h"

#include <gmock/gmock.h>
#include <google/protobuf/util/json_util.h>
#include <gtest/gtest.h>

namespace game {
namespace {

TEST(StoredFixedTest, KeepsItsBytes) {
  EXPECT_EQ(ToStored(Fixed(0)).SerializeAsString(), "");
  EXPECT_EQ(ToStored(Fixed(3)).rawvalue(), 12884901888);
  EXPECT_EQ(ToStored(Fixed(-1)).SerializeAsString(), "\x08\x80\x80\x80\x80\xF0\xFF\xFF\xFF\xFF\x01");
  EXPECT_EQ(ToStored(Fixed2(0, Fixed::Epsilon)).SerializeAsString(), std::string("\x0A\0\x12\x02\x08\x01", 6));

  const Fixed3 value(1, -2, Fixed::MinValue);
  EXPECT_EQ(ToFixed(ToStored(value)), value);
}

TEST(StoredFixedTest, ReadsWhatIsMissingAsZeroWithoutAddingIt) {
  core::SFixed3 stored;
  ASSERT_TRUE(google::protobuf::util::JsonStringToMessage(R"({"Y": {"rawValue": "4294967296"}})", &stored).ok());
  EXPECT_EQ(ToFixed(stored), Fixed3::Up);
  std::string json;
  ASSERT_TRUE(google::protobuf::util::MessageToJsonString(stored, &json).ok());
  EXPECT_EQ(json, R"({"Y":{"rawValue":"4294967296"}})");
}

}  // namespace
}  // namespace game
