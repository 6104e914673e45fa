#pragma once

#include <google/protobuf/message.h>

#include <optional>
#include <string>
#include <utility>

namespace game {

/// How the server answered the wish to link the game with the player's identity on the platform. All platforms have it
/// in common.
class LinkNativeAccountResult {
 public:
  /// None if the message is no such answer.
  static std::optional<LinkNativeAccountResult> Read(const google::protobuf::Message& message);

  bool IsSuccessful() const { return code_ == 0; }
  int32_t GetReturnCode() const { return code_; }
  /// The name of the code; its number if it has none.
  const std::string& GetReturnString() const { return name_; }

 private:
  LinkNativeAccountResult(int32_t code, std::string name) : code_(code), name_(std::move(name)) {}

  int32_t code_;
  std::string name_;
};

}  // namespace game
