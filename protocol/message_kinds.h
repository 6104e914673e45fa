#pragma once

#include <google/protobuf/message.h>

#include <span>
#include <string>

#include "schemas/protocol/message_kinds.pb.h"

namespace game {

/// A kind of message that the client exchanges with a server.
struct MessageKind {
  msgtypes::MsgType Type;
  const google::protobuf::Message* Prototype;  // an empty one
  bool IsSent;                                 // by the client
  bool IsReceived;
  bool IsAwaited;  // somebody in the client wants to have it
};

/// In the order of their numbers.
std::span<const MessageKind> GetMessageKinds();
/// None if the client doesn't exchange such messages.
const MessageKind* GetMessageKind(msgtypes::MsgType type);

/// The value's name, or its number if it has none.
template <class Enum>
std::string ToText(Enum value) {
  const auto* named = google::protobuf::GetEnumDescriptor<Enum>()->FindValueByNumber(value);
  return named ? named->name() : std::to_string(static_cast<int32_t>(value));
}

}  // namespace game
