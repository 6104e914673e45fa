#include "client/player/account/authentication.h"

#include <fmt/format.h>

#include <utility>

#include "base/disk_space.h"
#include "base/log.h"
#include "client/connection/network_manager_service.h"
#include "client/connection/server_clock.h"
#include "client/connection/version.h"
#include "client/platform/analytics.h"
#include "client/platform/current_device.h"
#include "client/player/data/player_data_service.h"
#include "client/player/data/player_data_store.h"
#include "client/player/device/device_utils.h"
#include "client/player/names/dynamic_text_service.h"
#include "client/player/support/support_service.h"
#include "client/toolkit/text/locale_utils.h"
#include "client/toolkit/text/string_extensions.h"
#include "engine/text/unicode.h"
#include "protocol/message_kinds.h"
#include "schemas/protocol/account.pb.h"

namespace game {
namespace {

// The game data has the real limits, but it is downloaded only after the login.
constexpr int MIN_FIRST_NAME_LENGTH = 4;
constexpr int MAX_FIRST_NAME_LENGTH = 13;

/// In bytes. An account needs less, but file systems round up.
constexpr uintmax_t SPACE_FOR_ACCOUNT = 64 * 1024;

const std::string& GetDeviceName(const DeviceFacts& facts) {
  return ToLowerCase(facts.Name).find("unknown") == std::string::npos ? facts.Name : facts.Model;
}

dtos::account::Login MakeLogin(const std::string& authToken) {
  App& app = App::Current();
  const DeviceFacts& facts = CurrentDevice().Facts();
  dtos::account::Login login;
  login.set_authtoken(authToken);
  login.set_gameversion(Version::GetVersion());
  login.set_applanguage(app.GetTranslations().CurrentLanguage().Code);
  login.set_deviceid(DeviceUtils::DeviceID());
  login.set_devicemodel(ToValidUtf8(facts.Model));
  login.set_devicename(ToValidUtf8(GetDeviceName(facts)));
  login.set_deviceos(ToValidUtf8(facts.OperatingSystem));
  login.set_devicelanguage(facts.Language.empty() ? IsoLanguage(facts) : ToValidUtf8(facts.Language));
  login.set_country(ToValidUtf8(facts.Region));
  login.set_deviceresolution(fmt::format("{}x{}", app.GetScreen().Size().x, app.GetScreen().Size().y));
  if (facts.Platform == Platform::Android) login.set_devicetype("android");
  if (facts.Platform == Platform::Ios) login.set_devicetype("ios");
  return login;
}

void TakeOverIdentity(const dtos::account::LoggedIn& loggedIn) {
  LocalPlayerData& data = Services::Get<PlayerDataService>().Data();
  data.SetPlayerID(loggedIn.playerid());
  data.UserName = loggedIn.username();
  data.TimesUserNameChanged = loggedIn.timesnamechanged();
  data.SetTags({loggedIn.tags().begin(), loggedIn.tags().end()});
  data.SetProfileURL(loggedIn.profileurl());
}

}  // namespace

void Authentication::Attach(NetworkManagerService& network) {
  network_ = &network;
  MainConnection& connection = network.Connection();
  linker_.emplace(connection, Services::Get<NativeAccountService>());
  linker_->GameFound.Subscribe<&Authentication::OnGameFound>(this);
  connection.ConnectionOpened.Subscribe<&Authentication::ServerConnectionOpened>(this);
  connection.Subscribe<&Authentication::OnLoggedIn>(msgtypes::LoggedIn, this);
  connection.Subscribe<&Authentication::OnLoginFailed>(msgtypes::LoginFailed, this);
  connection.Subscribe<&Authentication::OnRegistered>(msgtypes::Registered, this);
  connection.Subscribe<&Authentication::OnRegisterFailed>(msgtypes::RegisterFailed, this);
}

void Authentication::RequestConfigurationVersion(Object* owner, std::function<void(const std::string&)> callback) {
  if (configVersion_) return callback(*configVersion_);
  configurationVersionRequest_.Subscribe(owner, std::move(callback));
}

void Authentication::ServerConnectionOpened() {
  PlayerDataService& player = Services::Get<PlayerDataService>();
  Log::Info("[AuthenticationService] ServerConnectionOpened");
  if (player.PlayerServer() != network_->CurrentServer()) {
    if (configVersion_) return StartOverOnNewServer();
    player.Invalidate();
  }
  if (!player.Data().AuthToken().empty()) return LogIn(player.Data().AuthToken());
  if (CanStoreToken()) return Register();
  // A new account would be lost with this run, and might hide one that only can't be read.
  Log::Error("[AuthenticationService] This device can't keep an account, so no new one is registered.");
  const bool isFull = !HasSpace(CurrentDevice().Folders().Persistent, SPACE_FOR_ACCOUNT);
  ServerErrorCallbacks.Raise(isFull ? StorageFullError::DefaultInstance : StorageError::DefaultInstance);
  network_->Connection().Disconnect("No account", true);
}

// The waiting requests, the services and the screens all belong to the previous server's account. A restart drops them.
void Authentication::StartOverOnNewServer() {
  Log::Info("[AuthenticationService] The routing names another server, so the client starts over.");
  network_->Connection().Disconnect("The server has changed", false);
  ReloadRequested.Raise();
}

// ---- Registration

void Authentication::Register() {
  dtos::account::Register registration;
  registration.set_name(
      Services::Get<DynamicTextService>().AutogenerateUserName(MIN_FIRST_NAME_LENGTH, MAX_FIRST_NAME_LENGTH));
  registration.set_gameversion(Version::GetVersion());
  Log::Info("[AuthenticationService] Send register {}", ToLogText(registration));
  network_->Connection().SendMsg(msgtypes::Register, registration);
}

void Authentication::OnRegistered(const dtos::account::Registered& registered) {
  Log::Info("RegistrationSuccess: playerId: [{}]", registered.player());
  if (registered.authid().empty()) {
    return Log::Warning("[AuthenticationService] Registration with empty AuthToken! Cannot login.");
  }
  PlayerDataService& player = Services::Get<PlayerDataService>();
  if (!player.Data().AuthToken().empty()) {
    return Log::Warning("[AuthenticationService] The registration is ignored, because this device has an account.");
  }
  Log::Info("[AuthenticationService] Registration successful {}", registered.player());
  player.Data().SetAuthToken(registered.authid());
  player.Data().SetPlayerID(registered.player());
  player.SaveLocalPlayerData();
  LogIn(registered.authid());
}

void Authentication::OnRegisterFailed(const dtos::account::RegisterFailed& failure) {
  Log::Warning("[AuthenticationService] RegisterFailed {}", ToText(failure.reason()));
  ServerErrorCallbacks.Raise(UnknownNetworkError::DefaultInstance);
}

// ---- Login

void Authentication::LogIn(const std::string& authToken) {
  dtos::account::Login login = MakeLogin(authToken);
  login.set_testerkey(network_->Connection().TesterKey());
  network_->Connection().SendMsg(msgtypes::Login, login);
}

void Authentication::OnLoggedIn(const dtos::account::LoggedIn& loggedIn) {
  Log::Info("[AuthenticationService] Login Succesful");
  if (loggedIn.fullreload()) return ReloadRequested.Raise();

  MainConnection& connection = network_->Connection();
  if (configVersion_ && *configVersion_ != loggedIn.configurationversion()) {
    ServerErrorCallbacks.Raise(ConfigUpdateRequiredError::DefaultInstance);
    connection.Disconnect("Cofiguration update required", false);
  }
  configVersion_ = loggedIn.configurationversion();
  Log::Info("Assets root: {}, Config version: {}", loggedIn.assetsroot(), *configVersion_);
  network_->AssetRootUrl = loggedIn.assetsroot();
  connection.AuthDone = true;
  if (loggedIn.servertime() > 0) {
    App::Current().Global<ServerClock>().Ahead =
        FromEpochSeconds(static_cast<double>(loggedIn.servertime())) - Time().UtcNow();
  }
  TakeOverIdentity(loggedIn);

  configurationVersionRequest_.RaiseGuarded("RequestConfigurationVersion", *configVersion_);
  configurationVersionRequest_.Clear();
  linker_->OnPlayerLoggedIn();
  Analytics::SetUserIdentifier(loggedIn.playerid());
  Analytics::SetUserName(loggedIn.username());
  Services::Get<SupportService>().Login();
}

void Authentication::OnLoginFailed(const dtos::account::LoginFailed& failure) {
  Log::Warning("[AuthenticationService] LoginFailure {}", ToText(failure.reason()));
  const auto getError = [&]() -> NetworkError {
    switch (failure.reason()) {
      case dtos::account::LoginFailed::PLAYERBANNED:
        return UserBannedError::DefaultInstance;
      case dtos::account::LoginFailed::TOOOLDGAME:
        return UpdateRequiredError::DefaultInstance;
      case dtos::account::LoginFailed::AUTHTOKEN_REVOKED:
        return AccountUnknownError::DefaultInstance;
      default:
        return UnknownNetworkError::DefaultInstance;
    }
  };
  ServerErrorCallbacks.Raise(getError());
}

void Authentication::OnGameFound(const std::string& authToken, bool isByCode) {
  IsLoadGameFoundByCode = isByCode;
  LoadGameAuthTokenAvailable = authToken;
  LoadGameAvailable.Raise(authToken);
}

}  // namespace game
