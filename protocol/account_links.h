#pragma once

#include <google/protobuf/message.h>

#include <optional>
#include <string>
#include <utility>

namespace game {

/// The server's response to a request to link the account with the player's platform identity. One class for all
/// platforms.
class LinkNativeAccountResult {
 public:
  /// Returns nullopt if the message isn't such a response.
  static std::optional<LinkNativeAccountResult> Read(const google::protobuf::Message& message);

  bool IsSuccessful() const { return code_ == 0; }
  int32_t GetReturnCode() const { return code_; }
  /// The name of the code, or its number if it has no name.
  const std::string& GetReturnString() const { return name_; }

 private:
  LinkNativeAccountResult(int32_t code, std::string name) : code_(code), name_(std::move(name)) {}

  int32_t code_;
  std::string name_;
};

}  // namespace game
