#pragma once

#include <google/protobuf/message.h>

#include <string>
#include <string_view>

namespace game {

/// Parses a game data document, such as "sieges", into the message. Throws if the bytes are corrupt or belong to
/// another kind of document. Unknown fields from later versions are dropped.
void ReadDocument(const std::string& name, std::string_view bytes, google::protobuf::Message* message);

template <class Message>
Message ReadDocument(const std::string& name, std::string_view bytes) {
  Message message;
  ReadDocument(name, bytes, &message);
  return message;
}

}  // namespace game
