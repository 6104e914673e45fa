#pragma once

#include <google/protobuf/message.h>

#include <concepts>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

#include "protocol/received.h"
#include "schemas/protocol/message_kinds.pb.h"

namespace game {

/// A message on the wire: its type as two little-endian bytes, then the body.
class NetworkMessage {
 public:
  NetworkMessage(msgtypes::MsgType type, std::unique_ptr<const google::protobuf::Message> body, UtcTime received)
      : msgType(type), data(std::move(body)), msgReceived(received) {}

  /// Creates a message for sending. It has no time of receipt.
  template <std::derived_from<google::protobuf::Message> Body>
  NetworkMessage(msgtypes::MsgType type, Body body)
      : NetworkMessage(type, std::make_unique<const Body>(std::move(body)), UtcTime()) {}

  msgtypes::MsgType msgType;
  std::unique_ptr<const google::protobuf::Message> data;
  UtcTime msgReceived;

  /// The body as its concrete type. Throws std::bad_cast if `Body` is the wrong type.
  template <std::derived_from<google::protobuf::Message> Body>
  const Body& As() const {
    return dynamic_cast<const Body&>(*data);
  }

  std::string Serialize() const;

  /// Throws UnknownMessageError for a type that the client doesn't receive, and std::runtime_error if the bytes are
  /// malformed.
  static NetworkMessage Deserialize(std::string_view payload, UtcTime received);
  static std::unique_ptr<google::protobuf::Message> BuildProtoMessage(msgtypes::MsgType type, std::string_view body);
};

/// Thrown for a message of an unknown type. Later messages can still be read.
class UnknownMessageError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// Whether the player waits for the answer. Then the screens tell when the connection is gone.
enum class Priority : int32_t { PRIMARY = 0, SECONDARY = 1 };

/// A message waiting to be sent. On the wire it is preceded by the low two bytes of its id.
struct OutgoingNetworkMessage {
  int32_t msgId;
  NetworkMessage msg;
  Priority priority;

  std::string Serialize() const;
};

/// The payload that a server sends for a body that is serialised already.
std::string MakePayload(msgtypes::MsgType type, std::string_view body);

/// An `OutgoingNetworkMessage` as a server receives it, with its body not parsed yet.
struct ClientMessage {
  uint16_t Id;
  msgtypes::MsgType Type;  // may be a number without a name
  std::string Body;

  /// Returns nullopt if the payload is too short to have an id and a type.
  static std::optional<ClientMessage> Deserialize(std::string payload);
};

/// The message as text for logs, without the fields that are marked secret.
std::string ToLogText(const google::protobuf::Message& message);

}  // namespace game
