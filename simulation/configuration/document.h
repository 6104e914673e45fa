#pragma once

#include <google/protobuf/message.h>

#include <string>
#include <string_view>

namespace game {

/// Reads a document of game data, such as "sieges", into a new message. It is an error if the bytes are damaged or
/// can't be such a document. Fields of later versions are left out.
void ReadDocument(const std::string& name, std::string_view bytes, google::protobuf::Message* message);

template <class Message>
Message ReadDocument(const std::string& name, std::string_view bytes) {
  Message message;
  ReadDocument(name, bytes, &message);
  return message;
}

}  // namespace game
