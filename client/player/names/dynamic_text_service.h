#pragma once

#include <string>

#include "engine/core/object.h"

namespace game {

/// Makes up names for players and bots, such as "grim falcon". The server applies the same text filter as the client,
/// so `ProfanityCheck`, `HasProfanity` and `TrimText` are in protocol/player_names.h.
class DynamicTextService final : public Object {
 public:
  /// As a length: the limit of the game data.
  static constexpr int CONFIGURED_LENGTH = -1;

  /// An adjective and a noun, or only a noun if at most 10 characters are allowed. Digits fill it up to the minimum. A
  /// maximum of 0 means no limit.
  std::string AutogenerateUserName(int minLength, int maxLength) const;
  std::string AutogenerateBotName(int minLength, int maxLength) const {
    return AutogenerateUserName(minLength, maxLength);
  }
};

}  // namespace game
