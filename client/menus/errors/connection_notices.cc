#include "client/menus/errors/connection_notices.h"

#include <fmt/format.h>

#include "client/connection/network_manager_service.h"
#include "client/connection/version.h"
#include "client/menus/boot/scenes.h"
#include "client/player/account/main_connection_flow_behavior.h"
#include "client/toolkit/profabs/profab_holder.h"
#include "client/toolkit/profabs/text_settings.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"

namespace game {
namespace {

const char* GetReasonName(dtos::listener::DisconnectReason reason) {
  if (reason == dtos::listener::DUPLICATE_PLAYER) return "duplicate_player";
  return reason == dtos::listener::MAINTENANCE ? "maintenance" : "unknown";
}

}  // namespace

Routine ConnectionErrorPopup::AwaitConnection() {
  while (ServerConnection().Status() != ConnectionStatus::eConnected || !ServerConnection().AuthDone) {
    co_await NextFrame();
  }
  SendEvent(CLOSE_EVENT);
}

void DisconnectedPopup::Describe(Fields& fields) {
  fields.Add("title", title_);
  fields.Add("content", content_);
  fields.Add("RestartGame", &DisconnectedPopup::RestartGame);
}

void DisconnectedPopup::ReceiveInput(const std::string&, const EventData& eventData) {
  const char* reason = GetReasonName(eventData->Get(DISCONNECT_REASON_PARAMETER));
  ServerConnection().Disconnect(reason, false);
  title_->Get<TextProfabSetting>("title")->SetText(fmt::format("popup_disconnected_{}_title", reason), false);
  content_->SetTerm(fmt::format("popup_disconnected_{}_content", reason));
}

void DisconnectedPopup::RestartGame() { LoadBootScene(); }

std::optional<Refusal> WhyNoBattles() {
  const MaintenanceStatus& maintenance = Services::Get<NetworkManagerService>().GetMaintenanceStatus();
  if (maintenance.CurrentStatus() != MaintenanceStatus::Status::FeatureRestrictions) return std::nullopt;
  return Refusal{"popup_disabledformaintenance_title", "popup_disabledformaintenance_message", "",
                 MAINTENANCE_EVENTNAME};
}

void AppAlertManager::OnStart() {
  Services::Get<NetworkManagerService>()
      .GetMaintenanceStatus()
      .MaintenanceStatusChanged.Subscribe<&AppAlertManager::OnMaintenanceStatusChanged>(this);
}

void AppAlertManager::OnMaintenanceStatusChanged(const MaintenanceStatus& maintenance) {
  if (maintenance.CurrentStatus() == MaintenanceStatus::Status::Scheduled) {
    Show({"maintenance_notification_generic_title", "maintenance_notification_generic_description"});
  } else if (maintenance.CurrentStatus() == MaintenanceStatus::Status::FeatureRestrictions) {
    Show({"maintenance_notification_starting_title", "maintenance_notification_starting_description"});
  }
}

void VersionText::OnStart() {
  Services::Get<NetworkManagerService>().RequestConfigurationVersion(
      this, [this](const std::string& version) { Show(version); });
}

void VersionText::Show(const std::string& configurationVersion) {
  const Ref<DynamicLocalize> label = GetComponent<DynamicLocalize>();
  if (!label) return;
  label->SetVariable(
      "VERSION", fmt::format("v{}.{}.{}.{} {}", Version::GetMajorVersion(), Version::GetMinorVersion(),
                             Version::GetPatchVersion(), Version::GetBuildNumber(), configurationVersion.substr(0, 7)));
}

}  // namespace game
