#pragma once

#include <google/protobuf/message.h>

#include <span>
#include <string>

#include "schemas/protocol/message_kinds.pb.h"

namespace game {

/// A kind of message that the client exchanges with a server.
struct MessageKind {
  msgtypes::MsgType Type;
  const google::protobuf::Message* Prototype;  // the default instance
  bool IsSent;                                 // by the client
  bool IsReceived;
  bool IsAwaited;  // the client subscribes to this kind, so it is queued until then
};

/// Sorted by type number.
std::span<const MessageKind> GetMessageKinds();
/// Returns null if the client neither sends nor receives this type.
const MessageKind* GetMessageKind(msgtypes::MsgType type);

/// The enum value's name, or its number if it has no name.
template <class Enum>
std::string ToText(Enum value) {
  const auto* named = google::protobuf::GetEnumDescriptor<Enum>()->FindValueByNumber(value);
  return named ? named->name() : std::to_string(static_cast<int32_t>(value));
}

}  // namespace game
