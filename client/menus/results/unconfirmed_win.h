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

  /// The main menu waits for the answer, but not for long. Before that, it would offer the siege that is already won.
  bool IsInitialized() const override;

 private:
  static constexpr double PATIENCE = 10;  // in real seconds

  void Submit(const std::string& configurationVersion);

  std::filesystem::path file_;
  std::filesystem::path submitted_;  // has been sent once, but not been answered
  ServerRequest request_;
  double submitTime_ = 0;
};

}  // namespace game
