#pragma once

#include <google/protobuf/any.pb.h>

#include <memory>
#include <string>
#include <string_view>

namespace game {

/// Messages as bytes and as JSON.
namespace ProtoUtils {

/// Replaces the message by what the bytes hold. Fields that the message doesn't know are dropped.
void Parse(std::string_view bytes, google::protobuf::Message* message);
/// Equal messages give equal bytes.
std::string ToBytes(const google::protobuf::Message& message);
void AppendTo(std::string* bytes, const google::protobuf::Message& message);

/// Unknown fields are an error.
void ParseJson(std::string_view json, google::protobuf::Message* message);
/// Leaves out the fields that hold their default.
std::string ToJson(const google::protobuf::Message& message);

}  // namespace ProtoUtils

/// Messages of any type, packed with the name of their type. An `Any` without a name and one that names the standard
/// Empty message are unset.
namespace AnyUtils {

inline constexpr std::string_view URL_PREFIX = "type.googleapis.com";

std::string GetTypeUrl(const google::protobuf::Descriptor& type);
std::string_view GetTypeName(std::string_view typeUrl);
bool IsSet(const google::protobuf::Any& packed);

/// The type that is named; none if the packed message is unset.
const google::protobuf::Descriptor* GetType(const google::protobuf::Any& packed);

/// A new message, or none if the packed one is unset.
std::unique_ptr<google::protobuf::Message> Get(const google::protobuf::Any& packed);

void Set(google::protobuf::Any* packed, const google::protobuf::Message& message);
google::protobuf::Any Create(const google::protobuf::Message& message);
google::protobuf::Any CreateEmpty();

}  // namespace AnyUtils

}  // namespace game
