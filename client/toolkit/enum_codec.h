#pragma once

#include <google/protobuf/descriptor.h>
#include <google/protobuf/generated_enum_reflection.h>

#include "engine/assets/codecs.h"

namespace game {

/// An enumeration of the schemas is written by name.
template <class Enum>
requires google::protobuf::is_proto_enum<Enum>::value struct Codec<Enum> {
  static void Read(const YamlNode& node, Enum& value, AssetReader&) {
    const google::protobuf::EnumDescriptor* type = google::protobuf::GetEnumDescriptor<Enum>();
    const google::protobuf::EnumValueDescriptor* named = type->FindValueByName(node.AsText());
    if (!named) node.FailExpecting("a value of " + type->name());
    value = static_cast<Enum>(named->number());
  }
};

}  // namespace game
