#pragma once

#include <memory>
#include <string>

#include "engine/app/services.h"

namespace game {

class ResourceManagerService;

namespace core {
class GameConfig;
}

/// Makes up names for players and bots, such as "grim falcon". The server applies the same text filter as the client,
/// so `ProfanityCheck`, `HasProfanity` and `TrimText` are in protocol/player_names.h.
class DynamicTextService final : public Object, public IInitializationService, public IDisposable {
 public:
  /// As a length: the limit of the game data. Using it before the service is initialised throws.
  static constexpr int CONFIGURED_LENGTH = -1;

  explicit DynamicTextService(ResourceManagerService& resources);

  /// An adjective and a noun, or only a noun if at most 10 characters are allowed. Digits fill it up to the minimum. A
  /// maximum of 0 means no limit.
  std::string AutogenerateUserName(int minLength, int maxLength) const;
  std::string AutogenerateBotName(int minLength, int maxLength) const {
    return AutogenerateUserName(minLength, maxLength);
  }

  bool IsInitialized() const override { return gameConfig_ != nullptr; }
  void Dispose() override { gameConfig_.reset(); }

 private:
  const core::GameConfig& RequireConfig() const;

  std::shared_ptr<const core::GameConfig> gameConfig_;
};

}  // namespace game
