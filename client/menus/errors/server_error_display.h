#pragma once

#include <array>

#include "client/connection/network_error.h"
#include "client/flow/screen_parts.h"
#include "engine/core/signal.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Has a panel for each kind of network error, whose buttons call the methods below.
/// menus/errors/server_errors.yaml shows its fields.
class ServerErrorDisplay final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  /// Hides the other panels.
  void DisplayServerError(NetworkError error);
  void CloseAllErrors();
  /// Leaves the other panels as they are.
  void DisplayConnectionIssue(bool display);

  /// Makes one new attempt to connect.
  void Retry();
  /// Opens the game's page in the store.
  void UpdateGame();
  void RestartGame();
  /// Leaves this device's account for a new one.
  void StartAnew();

  /// Raised by `Retry`.
  Signal<> ErrorDisplayClosed;

 private:
  Ref<SceneObject>& Panel(int code) { return panels_[static_cast<size_t>(code - 1)]; }

  std::array<Ref<SceneObject>, 10> panels_;  // by error code, from 1
};

/// Starts the game over as soon as the server has let the player in again.
///
///     RestartAfterLogin: {}
class RestartAfterLogin final : public SceneComponent {
 private:
  void OnStart() override { Start(AwaitLogin()); }
  Routine AwaitLogin();
};

/// Shows the error that the flow hands over as "ServerError".
///
///     ServerErrorPopup: {serverErrorDisplay: Errors}
class ServerErrorPopup final : public SceneComponent, public IDataInteractor, public IInputReceiver {
 public:
  void Describe(Fields& fields) override;
  /// For a screen that is a node of the layer in which the error came, rather than a layer of its own.
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;

 private:
  void OnStart() override;

  Ref<ServerErrorDisplay> serverErrorDisplay_;
  bool isShown_ = false;
};

}  // namespace game
