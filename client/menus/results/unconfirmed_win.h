#pragma once

#include <filesystem>
#include <string>

#include "client/connection/server_request.h"
#include "engine/app/services.h"

namespace dtos::validation {
class ValidateGame;
}

namespace game {

class NetworkManagerService;

/// Keeps the last match that was won on the disk until the server has confirmed it. If the client ends before that, it
/// is submitted after the next login, and the player finds the reward in the menu.
class UnconfirmedWin final : public Object, public IInitializationService {
 public:
  explicit UnconfirmedWin(NetworkManagerService& network);

  void Keep(const dtos::validation::ValidateGame& win) const;
  void Forget() const;

  /// It is one of these services only so that it is there after every login.
  bool IsInitialized() const override { return true; }

 private:
  void Submit(const std::string& configurationVersion);

  std::filesystem::path file_;
  ServerRequest request_;
};

}  // namespace game
