#include "client/menus/errors/server_error_display.h"

#include "client/connection/network_manager_service.h"
#include "client/content/resource_manager_service.h"
#include "client/menus/boot/scenes.h"
#include "client/platform/current_device.h"
#include "client/platform/links/app_config.h"
#include "client/player/account/main_connection_flow_behavior.h"
#include "client/player/data/player_data_service.h"
#include "client/player/data/player_data_store.h"
#include "engine/assets/codecs.h"

namespace game {

void ServerErrorDisplay::Describe(Fields& fields) {
  fields.Add("unknownError", Panel(UnknownNetworkError::CODE));
  fields.Add("gameUpdateRequired", Panel(UpdateRequiredError::CODE));
  fields.Add("banned", Panel(UserBannedError::CODE));
  fields.Add("maintenanceBreak", Panel(ServerMaintenanceError::CODE));
  fields.Add("connectionProblem", Panel(ConnectionError::CODE));
  fields.Add("configUpdate", Panel(ConfigUpdateRequiredError::CODE));
  fields.Add("gameModelVersionMismatch", Panel(GameModelVersionMismatchError::CODE));
  fields.Add("accountUnknown", Panel(AccountUnknownError::CODE));
  fields.Add("storageProblem", Panel(StorageError::CODE));
  fields.Add("storageFull", Panel(StorageFullError::CODE));
  fields.Add("CloseAllErrors", &ServerErrorDisplay::CloseAllErrors);
  fields.Add("Retry", &ServerErrorDisplay::Retry);
  fields.Add("UpdateGame", &ServerErrorDisplay::UpdateGame);
  fields.Add("RestartGame", &ServerErrorDisplay::RestartGame);
  fields.Add("StartAnew", &ServerErrorDisplay::StartAnew);
}

void ServerErrorDisplay::DisplayServerError(NetworkError error) {
  const bool isKnown = error.Code >= 1 && error.Code <= std::ssize(panels_);
  const Ref<SceneObject> shown = Panel(isKnown ? error.Code : UnknownNetworkError::CODE);
  // A panel that is open already stays untouched. Otherwise each failed attempt would cancel a press on its button.
  for (const Ref<SceneObject>& panel : panels_) panel->SetActive(panel == shown);
}

void ServerErrorDisplay::CloseAllErrors() {
  for (const Ref<SceneObject>& panel : panels_) panel->SetActive(false);
}

void ServerErrorDisplay::DisplayConnectionIssue(bool display) { Panel(ConnectionError::CODE)->SetActive(display); }

void ServerErrorDisplay::Retry() {
  Panel(ServerMaintenanceError::CODE)->SetActive(false);
  Services::Get<NetworkManagerService>().Retry();
  ErrorDisplayClosed.Raise();
}

void ServerErrorDisplay::UpdateGame() {
  CurrentDevice().System().OpenLink(
      ResourceManagerService::LoadEditorAssetConfiguration<AppConfig>()->GetAppStoreUrl());
}

void ServerErrorDisplay::RestartGame() { LoadBootScene(); }

void ServerErrorDisplay::StartAnew() {
  PlayerDataService& player = Services::Get<PlayerDataService>();
  SetPlayerDataAside(player.PlayerServer());
  player.Invalidate();
  LoadBootScene();
}

Routine RestartAfterLogin::AwaitLogin() {
  while (!ServerConnection().AuthDone) co_await NextFrame();
  LoadBootScene();
}

void ServerErrorPopup::Describe(Fields& fields) { fields.Add("serverErrorDisplay", serverErrorDisplay_); }

void ServerErrorPopup::ReceiveInput(const std::string&, const EventData& eventData) {
  if (!eventData->Has(SERVER_ERROR_PARAMETER.ID)) return;
  serverErrorDisplay_->DisplayServerError(eventData->Get(SERVER_ERROR_PARAMETER));
  isShown_ = true;
}

void ServerErrorPopup::OnStart() {
  if (isShown_) return;
  serverErrorDisplay_->DisplayServerError(
      dataChannel_->Get(SERVER_ERROR_PARAMETER, UnknownNetworkError::DefaultInstance));
}

}  // namespace game
