#pragma once

#include <optional>
#include <string>

#include "client/flow/screen_parts.h"
#include "client/toolkit/buttons/button_validator.h"
#include "client/toolkit/popups/alert_manager.h"
#include "engine/scene/scene_component.h"

namespace game {

class DynamicLocalize;
class MaintenanceStatus;
class ProfabHolder;

/// Sends "Close" as soon as the connection and the login are back.
///
///     ConnectionErrorPopup: {}
class ConnectionErrorPopup final : public SceneComponent, public IEventSender {
 public:
  static constexpr char CLOSE_EVENT[] = "Close";

 private:
  void OnStart() override { Start(AwaitConnection()); }
  Routine AwaitConnection();
};

/// Says why the server has sent the player away, and keeps the connection closed. Its button calls `RestartGame`.
///
///     DisconnectedPopup: {title: Title, content: Message}    # the title is a profab with the text setting "title"
class DisconnectedPopup final : public SceneComponent, public IInputReceiver {
 public:
  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;
  void RestartGame();

 private:
  Ref<ProfabHolder> title_;
  Ref<DynamicLocalize> content_;
};

inline constexpr char MAINTENANCE_EVENTNAME[] = "Maintenance";
/// Why nobody can begin a battle now: the server is about to close.
std::optional<Refusal> WhyNoBattles();

/// An `AlertManager` that announces maintenance.
class AppAlertManager final : public AlertManager {
 private:
  void OnStart() override;
  void OnMaintenanceStatusChanged(const MaintenanceStatus& maintenance);
};

/// Sets {VERSION} of the `DynamicLocalize` beside it to the versions of the client and its content, once that is known.
///
///     VersionText: {}
class VersionText final : public SceneComponent {
 private:
  void OnStart() override;
  void Show(const std::string& configurationVersion);
};

}  // namespace game
