#include "simulation/entities/any_utils.h"

#include <gmock/gmock.h>

#include "schemas/entities.pb.h"
#include "schemas/physics.pb.h"
#include "simulation/entities/type_cache.h"
#include "simulation/physics/transform_component.h"

namespace game {

class ZozizEngineComponent;

namespace {

using google::protobuf::Any;
using testing::ThrowsMessage;

Any Packed(const std::string& typeUrl) {
  Any packed;
  packed.set_type_url(typeUrl);
  return packed;
}

TEST(AnyUtils, UnpacksByTheNameOfTheType) {
  core::CloneComponent origin;
  origin.set_soriginalentityuid("wall");
  const auto message = AnyUtils::Get(AnyUtils::Create(origin));
  EXPECT_EQ(message->GetTypeName(), "game.core.CloneComponent");
  EXPECT_EQ(message->SerializeAsString(), origin.SerializeAsString());

  for (const char* unset :
       {"", "type.googleapis.com/google.protobuf.Empty", "type.googleapis.com/GOOGLE.protobuf.empty"}) {
    EXPECT_EQ(AnyUtils::Get(Packed(unset)), nullptr) << unset;
  }
  EXPECT_FALSE(AnyUtils::IsSet(AnyUtils::CreateEmpty()));

  for (const std::string wrong : {"game.core.Entity", "example.com/game.core.Entity", "type.googleapis.com/a/b"}) {
    EXPECT_THAT([&] { AnyUtils::Get(Packed(wrong)); }, ThrowsMessage<std::runtime_error>("Invalid type url: " + wrong));
  }
  Any broken = AnyUtils::Create(origin);
  broken.set_value("\x0A\xFF");
  EXPECT_THROW(AnyUtils::Get(broken), std::runtime_error);
}

TEST(TypeCache, KnowsTheNamesInGameData) {
  EXPECT_EQ(TypeCache::Get("Game.Core.TransformComponent"), &component_type<TransformComponent>);
  EXPECT_TRUE(component_type<TransformComponent>.Is(*TypeCache::Get("Game.Core.IObservable")));
  EXPECT_FALSE(component_type<TransformComponent>.Is(*TypeCache::Get("Game.Core.IUnit")));
  for (const char* name : {"IAimGroupMember", "IAttacker"}) {
    const ComponentType* type = TypeCache::Get(std::string("Game.Core.") + name);
    ASSERT_NE(type, nullptr) << name;
    EXPECT_TRUE(component_type<ZozizEngineComponent>.Is(*type)) << name;
  }
  for (const char* unknown : {"", "TransformComponent", "game.core.TransformComponent", "Game.Core.Entity"}) {
    EXPECT_EQ(TypeCache::Get(unknown), nullptr) << unknown;
  }
}

TEST(ProtoUtils, DropsWhatTheMessageDoesNotKnow) {
  core::TransformComponent stored;
  stored.mutable_sscale();
  core::CloneComponent origin;
  ProtoUtils::Parse(stored.SerializeAsString(), &origin);  // field 3, which CloneComponent doesn't have
  EXPECT_EQ(ProtoUtils::ToBytes(origin), "");
}

TEST(ProtoUtils, WritesJson) {
  core::Entity entity;
  core::TransformComponent transform;
  transform.mutable_sposition()->mutable_x()->set_rawvalue(1LL << 32);
  AnyUtils::Set(entity.add_scomponents(), transform);
  const std::string json =
      R"({"sComponents":[{"@type":"type.googleapis.com/game.core.TransformComponent","sPosition":{"X":{"rawValue":"4294967296"}}}]})";
  EXPECT_EQ(ProtoUtils::ToJson(entity), json);
  core::Entity read;
  ProtoUtils::ParseJson(json, &read);
  EXPECT_EQ(ProtoUtils::ToBytes(read), ProtoUtils::ToBytes(entity));
  EXPECT_EQ(ProtoUtils::ToJson(core::Entity()), "{}");
  EXPECT_THROW(ProtoUtils::ParseJson(R"({"unknown":1})", &read), std::runtime_error);
}

}  // namespace
}  // namespace game
