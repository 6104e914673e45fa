/*
 * Turns packed commands into a typed variant and back, and reads the fields that the kinds share.
 * ReadCommand checks the size and the URL prefix, then tries the variant's message types until one
 * has the given name. The accessors visit the variant, so every kind of command in it needs a
 * time, while an entity is optional.
 */
#include "simulation/match/game_command.h"

#include <google/protobuf/stubs/logging.h>

#include <string_view>
#include <utility>

#include "simulation/entities/any_utils.h"
#include "simulation/math/stored_fixed.h"

namespace game {
namespace {

/// Parses the bytes if `type` names this Message. Returns whether the type matched, even if parsing failed.
template <class Message>
bool Read(std::string_view type, const std::string& bytes, std::optional<GameCommand>* command) {
  if (type != Message::descriptor()->full_name()) return false;
  Message message;
  if (message.ParseFromString(bytes)) *command = std::move(message);
  return true;
}

// The unnamed pointer only lets the compiler deduce the message types. The fold stops at the first
// matching name, so a message that fails to parse leaves the result empty.
template <class... Messages>
std::optional<GameCommand> ReadAny(std::string_view type, const std::string& bytes, std::variant<Messages...>*) {
  std::optional<GameCommand> command;
  (Read<Messages>(type, bytes, &command) || ...);
  return command;
}

}  // namespace

std::optional<GameCommand> ReadCommand(const google::protobuf::Any& packed) {
  if (packed.value().size() > MAX_COMMAND_SIZE) return std::nullopt;
  const google::protobuf::LogSilencer silencer;  // the parser would print a line for every id that isn't UTF-8
  const std::string_view url = packed.type_url();
  const size_t prefix = AnyUtils::URL_PREFIX.size();
  // Once the prefix has matched, substr can't throw: a URL that ends there gives an empty string,
  // which is rejected.
  if (!url.starts_with(AnyUtils::URL_PREFIX) || url.substr(prefix, 1) != "/") return std::nullopt;
  return ReadAny(url.substr(prefix + 1), packed.value(), static_cast<GameCommand*>(nullptr));
}

google::protobuf::Any PackCommand(const GameCommand& command) {
  return std::visit([](const auto& message) { return AnyUtils::Create(message); }, command);
}

Fixed FrameProgress(const GameCommand& command) {
  return std::visit([](const auto& message) { return ToFixed(message.stime()); }, command);
}

void SetFrameProgress(GameCommand* command, Fixed progress) {
  std::visit([&](auto& message) { *message.mutable_stime() = ToStored(progress); }, *command);
}

// The pointer leads into the command, so it must not outlive it.
const std::string* EntityID(const GameCommand& command) {
  return std::visit(
      [](const auto& message) -> const std::string* {
        if constexpr (requires { message.sentity(); }) {
          return &message.sentity();
        } else {
          return nullptr;
        }
      },
      command);
}

}  // namespace game
