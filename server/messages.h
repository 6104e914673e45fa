// Reading what clients send, and writing what they receive.
#pragma once

#include <google/protobuf/message.h>

#include <stdexcept>
#include <string>
#include <string_view>

#include "schemas/protocol/message_kinds.pb.h"

namespace game::server {

/// Thrown for a message that an honest client wouldn't send. The text is for the log and for the client.
class Refusal : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

inline void Require(bool isMet, const char* problem) {
  if (!isMet) throw Refusal(problem);
}

/// Throws `Refusal` if the bytes are malformed, or are so dense that the parsed message would need far more memory
/// than they do.
void ParseUntrusted(std::string_view bytes, google::protobuf::Message* message);

template <class Message>
Message ParseUntrusted(std::string_view bytes) {
  Message message;
  ParseUntrusted(bytes, &message);
  return message;
}

/// The message as a frame, ready to be written to a link.
std::string ToFrame(msgtypes::MsgType type, const google::protobuf::Message& body);

/// Compares all fields.
bool AreEqual(const google::protobuf::Message& a, const google::protobuf::Message& b);

}  // namespace game::server
