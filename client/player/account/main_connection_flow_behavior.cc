#include "client/player/account/main_connection_flow_behavior.h"

#include <utility>

#include "base/log.h"
#include "client/connection/network_manager_service.h"
#include "client/player/data/player_data_service.h"
#include "protocol/message_kinds.h"

namespace game {

void MainConnectionFlowBehavior::Initialize() {
  network_ = &Services::Get<NetworkManagerService>();
  network_->ErrorCallbacks.Subscribe<&MainConnectionFlowBehavior::OnServerError>(this);
  network_->LoadGameAvailable.Subscribe<&MainConnectionFlowBehavior::OnLoadGameAvailable>(this);
  initializationServices_ = Services::GetInitializationServices();

  // A queued message is handled at once, and its event may end this node. The others then stay queued.
  const auto subscribe = [this](msgtypes::MsgType kind, std::function<void(IncomingMessage)> handler) {
    if (IsAlive()) network_->Connection().Subscribe(kind, this, std::move(handler));
  };
  subscribe(msgtypes::ServiceError,
            [this](const dtos::listener::ServiceError& error) { OnFatalMessage("Service exception", error.msg()); });
  subscribe(msgtypes::DuplicateMessageError,
            [this](IncomingMessage) { OnFatalMessage("Out of sync", "Duplicate message received! Out of sync. "); });
  subscribe(msgtypes::NewGameConfig, [this](IncomingMessage) { OnNewGameConfig(); });
  subscribe(msgtypes::DisconnectPlayer, [this](IncomingMessage notice) { OnDisconnectPlayer(notice); });
}

void MainConnectionFlowBehavior::Update(bool active) {
  if (serverError_ || !network_) return;
  // A screen that came by itself, such as a battle after its loading, has closed the notice.
  if (active && !wasActive_) disconnected_ = false;
  wasActive_ = active;
  if (network_->Connection().AuthDone && !isInitialized_ && AllInitializationServicesInitialized()) SendLoaded();
  if (IsAlive()) WatchStatus();
}

bool MainConnectionFlowBehavior::AllInitializationServicesInitialized() {
  for (const Ref<IInitializationService>& service : initializationServices_) {
    if (!service->IsInitialized()) {
      if (std::exchange(awaitedService_, service) != service) {
        Log::Info("[SERVICES] Waiting for initialization of {}...", service.Target()->DebugName());
      }
      return false;
    }
    if (service == awaitedService_) Log::Info("[SERVICES] {} initialized.", service.Target()->DebugName());
  }
  if (std::exchange(awaitedService_, nullptr)) Log::Info("[SERVICES] All services initialized.");
  return true;
}

void MainConnectionFlowBehavior::SendLoaded() {
  isInitialized_ = true;
  SendEvent(LOADED_EVENT);
  if (!IsAlive()) return;
  if (const std::string token = network_->Auth().LoadGameAuthTokenAvailable; !token.empty()) {
    Log::Info("LoadGameAuthToken pending, sending LoadGameAvailableEvent");
    OnLoadGameAvailable(token);
  }
}

void MainConnectionFlowBehavior::WatchStatus() {
  if (network_->Connection().Status() != ConnectionStatus::eDisconnected) {
    // Until then the notice stays on screen, and an attempt that breaks before its login is still the same loss.
    if (network_->Connection().AuthDone) disconnected_ = false;
    return;
  }
  const bool isInPvpMatch = dataChannel_->Has("Game") && dataChannel_->Has("pvpConnection");
  if (isInPvpMatch || std::exchange(disconnected_, true)) return;
  SendEvent(DISCONNECTED_EVENT, {{DataKey<std::string>{"TITLE"}, "connection_error_popup_title"},
                                 {DataKey<std::string>{"MESSAGE"}, "connection_error_popup_message"}});
}

void MainConnectionFlowBehavior::OnServerError(NetworkError error) {
  if (error.Code == ConnectionError::CODE) return;
  serverError_ = true;
  SendEvent(SERVER_ERROR_EVENT, {{SERVER_ERROR_PARAMETER, error}});
}

void MainConnectionFlowBehavior::OnFatalMessage(std::string_view disconnectReason, std::string_view logText) {
  network_->Connection().Disconnect(disconnectReason, false);
  Log::Error("[Server Exception]: {}", logText);
  OnServerError(UnknownNetworkError::DefaultInstance);
}

void MainConnectionFlowBehavior::OnNewGameConfig() {
  Log::Error("[Server Exception]: Configuration update required message received.");
  OnServerError(ConfigUpdateRequiredError::DefaultInstance);
}

void MainConnectionFlowBehavior::OnDisconnectPlayer(const dtos::listener::DisconnectPlayer& notice) {
  Log::Warning("Server sent disconnect message with reason '{}'", ToText(notice.reason()));
  serverError_ = true;  // the connection stays closed, so no popup may wait for its return
  SendEvent(LOGGED_IN_ELSEWHERE_EVENT, {{DISCONNECT_REASON_PARAMETER, notice.reason()}});
}

void MainConnectionFlowBehavior::OnLoadGameAvailable(const std::string& authToken) {
  if (!isInitialized_) return;
  if (authToken == Services::Get<PlayerDataService>().Data().AuthToken()) {
    return Log::Info("[NetworkManagerService] Token is the same as the one already loaded. Do nothing.");
  }
  Log::Info("LoadGameAuthToken available, sending LoadGameAvailableEvent.");
  SendEvent(LOAD_GAME_AVAILABLE_EVENT, {{TOKEN_PARAMETER, authToken}});
}

}  // namespace game
