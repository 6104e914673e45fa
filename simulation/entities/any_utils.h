#pragma once

#include <google/protobuf/any.pb.h>

#include <memory>
#include <string>
#include <string_view>

namespace game {

/// Serialises messages to and from bytes and JSON.
namespace ProtoUtils {

/// Replaces the message's content with the parsed bytes and drops unknown fields. Throws if the bytes are invalid.
void Parse(std::string_view bytes, google::protobuf::Message* message);
/// Deterministic: equal messages give equal bytes.
std::string ToBytes(const google::protobuf::Message& message);
void AppendTo(std::string* bytes, const google::protobuf::Message& message);

/// Throws on invalid JSON and on unknown fields.
void ParseJson(std::string_view json, google::protobuf::Message* message);
/// Omits fields that have their default value.
std::string ToJson(const google::protobuf::Message& message);

}  // namespace ProtoUtils

/// Helpers for `Any`, a message packed with its type name. An `Any` counts as unset if it has no type name or holds the
/// standard Empty message.
namespace AnyUtils {

inline constexpr std::string_view URL_PREFIX = "type.googleapis.com";

std::string GetTypeUrl(const google::protobuf::Descriptor& type);
std::string_view GetTypeName(std::string_view typeUrl);
bool IsSet(const google::protobuf::Any& packed);

/// The type of the packed message, or null if it is unset. Throws if the type is unknown.
const google::protobuf::Descriptor* GetType(const google::protobuf::Any& packed);

/// Unpacks into a new message. Returns null if the packed message is unset.
std::unique_ptr<google::protobuf::Message> Get(const google::protobuf::Any& packed);

void Set(google::protobuf::Any* packed, const google::protobuf::Message& message);
google::protobuf::Any Create(const google::protobuf::Message& message);
google::protobuf::Any CreateEmpty();

}  // namespace AnyUtils

}  // namespace game
