#pragma once

#include <google/protobuf/message.h>

#include <concepts>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

#include "protocol/received.h"
#include "schemas/protocol/message_kinds.pb.h"

namespace game {

/// A message as it travels: its kind in two bytes, the lower one first, then the body.
class NetworkMessage {
 public:
  NetworkMessage(msgtypes::MsgType type, std::unique_ptr<const google::protobuf::Message> body, UtcTime received)
      : msgType(type), data(std::move(body)), msgReceived(received) {}

  /// One to be sent.
  template <std::derived_from<google::protobuf::Message> Body>
  NetworkMessage(msgtypes::MsgType type, Body body)
      : NetworkMessage(type, std::make_unique<const Body>(std::move(body)), std::chrono::system_clock::now()) {}

  msgtypes::MsgType msgType;
  std::unique_ptr<const google::protobuf::Message> data;
  UtcTime msgReceived;

  /// The body, for those who know what the kind holds.
  template <std::derived_from<google::protobuf::Message> Body>
  const Body& As() const {
    return dynamic_cast<const Body&>(*data);
  }

  std::string Serialize() const;

  /// It is an UnknownMessageError if the client doesn't know what such a message holds, and another error if the bytes
  /// are none at all.
  static NetworkMessage Deserialize(std::string_view payload, UtcTime received);
  static std::unique_ptr<google::protobuf::Message> BuildProtoMessage(msgtypes::MsgType type, std::string_view body);
};

/// A message that nobody here can read. Those behind it still can be read.
class UnknownMessageError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// Which messages go first.
enum class Priority : int32_t { PRIMARY = 0, SECONDARY = 1 };

/// A message that waits to be sent. It travels behind the last two bytes of its number.
struct OutgoingNetworkMessage {
  int32_t msgId;
  NetworkMessage msg;
  Priority priority;

  std::string Serialize() const;
};

/// What a log may say of a message: all but its secrets.
std::string ToLogText(const google::protobuf::Message& message);

}  // namespace game
