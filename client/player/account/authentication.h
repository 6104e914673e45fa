#pragma once

#include <functional>
#include <optional>
#include <string>

#include "client/connection/authenticator.h"
#include "client/player/account/account_linker.h"

namespace dtos::account {
class LoggedIn;
class LoginFailed;
class RegisterFailed;
class Registered;
}  // namespace dtos::account

namespace game {

/// Each time the main connection opens, logs in with the stored account token. A device without one registers first.
class Authentication final : public Authenticator {
 public:
  void Attach(NetworkManagerService& network) override;
  void RequestConfigurationVersion(Object* owner, std::function<void(const std::string&)> callback) override;

 private:
  void ServerConnectionOpened();
  void StartOverOnNewServer();
  void Register();
  void OnRegistered(const dtos::account::Registered& registered);
  void OnRegisterFailed(const dtos::account::RegisterFailed& failure);
  void LogIn(const std::string& authToken);
  void OnLoggedIn(const dtos::account::LoggedIn& loggedIn);
  void OnLoginFailed(const dtos::account::LoginFailed& failure);
  void OnGameFound(const std::string& authToken, bool isByCode);

  Ref<NetworkManagerService> network_;
  std::optional<AccountLinker> linker_;
  std::optional<std::string> configVersion_;  // of the last login
  Signal<const std::string&> configurationVersionRequest_;
};

}  // namespace game
