#include "client/connection/network_manager_service.h"

#include <utility>

#include "base/log.h"
#include "engine/app/app.h"

namespace game {

NetworkManagerService::NetworkManagerService(const ClientSettings& settings, const std::shared_ptr<ILinkOpener>& links,
                                             Authenticator& auth)
    : connection_("main", true, settings, links),
      maintenanceStatus_(connection_),
      multiplayerConnection_("multiplayer", true, links),
      auth_(&auth) {
  App::Current().Quitting.Subscribe<&NetworkManagerService::Dispose>(this);
  connection_.ConnectionOpenFailed.Subscribe<&NetworkManagerService::OnError>(this);
  auth_->ServerErrorCallbacks.Subscribe<&NetworkManagerService::OnError>(this);
  auth_->LoadGameAvailable.Subscribe<&NetworkManagerService::OnLoadGameAvailable>(this);
  auth_->ReloadRequested.Subscribe(this, [] { App::Current().GetScene().LoadScene(0); });
  auth_->Attach(*this);
  connection_.Connect();
}

// The connections stay, closed, so that other services can still unsubscribe from them.
void NetworkManagerService::Dispose() {
  connection_.Dispose();
  multiplayerConnection_.Dispose();
}

void NetworkManagerService::RequestConfigurationVersion(Object* owner,
                                                        std::function<void(const std::string&)> callback) {
  auth_->RequestConfigurationVersion(owner, std::move(callback));
}

void NetworkManagerService::OnError(NetworkError error) { ErrorCallbacks.RaiseGuarded("ErrorCallbacks", error); }

void NetworkManagerService::OnLoadGameAvailable(const std::string& authToken) {
  Log::Info("[NetworkManagerService] LoadGame available.");
  LoadGameAvailable.Raise(authToken);
}

}  // namespace game
