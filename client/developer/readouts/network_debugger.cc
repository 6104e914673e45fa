/*
 * Lets testers worsen the connection, log its messages and change the server environment. The menu
 * entry restores the saved logging switch when the menu is made, and creates the screen from a
 * template at a click. The screen fills its controls from the server connection in OnStart, and
 * its setters write back to that connection. Logging and environment also go into the settings
 * store, while latency and loss are only set on the connection.
 */
#include "client/developer/readouts/network_debugger.h"

#include <fmt/format.h>

#include "base/log.h"
#include "client/connection/network_manager_service.h"
#include "client/menus/boot/scenes.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "engine/device/settings_store.h"
#include "engine/scene/instantiate.h"
#include "engine/text/label.h"
#include "engine/widgets/button.h"
#include "engine/widgets/slider.h"

namespace game {
namespace {

constexpr char SCREEN_TEMPLATE[] = "menus/testers/network.yaml";
// Holds 1 or 0, and is absent until the switch is first used.
constexpr char LOGGING_KEY[] = "debug_network_logging";

constexpr Color ON_COLOR{0, 1, 0, 1};
constexpr Color OFF_COLOR{1, 0, 0, 1};

SettingsStore& Settings() { return App::Current().GetDevice().Settings(); }

// Switches both connections together, so that one stored setting covers them both.
void SetNetworkLogs(bool isOn) {
  NetworkManagerService& network = Services::Get<NetworkManagerService>();
  network.Connection().SetShowNetworkLogs(isOn);
  network.MultiplayerConnection().SetShowNetworkLogs(isOn);
}

}  // namespace

void DebugScreenUtilsNetwork::SetPermanentParent(SceneObject&) {
  // Without a stored choice the connections keep the state they have.
  if (Settings().Has(LOGGING_KEY)) SetNetworkLogs(Settings().GetInt(LOGGING_KEY) > 0);
}

void DebugScreenUtilsNetwork::Activate(SceneObject& parent) {
  screen_ = Instantiate(*App::Current().GetAssets().Load<SceneObject>(SCREEN_TEMPLATE), &parent);
}

void DebugScreenUtilsNetwork::DeActivate() {
  // The menu calls this at its end too, when the screen may never have been opened.
  if (screen_) screen_->Destroy();
  screen_ = nullptr;
}

void NetworkDebugger::Describe(Fields& fields) {
  fields.Add("latencySlider", latencySlider_);
  fields.Add("latencyText", latencyText_);
  fields.Add("messageDropSlider", messageDropSlider_);
  fields.Add("messageDropText", messageDropText_);
  fields.Add("networkLoggingText", networkLoggingText_);
  fields.Add("networkLoggingButton", networkLoggingButton_);
  fields.Add("ButtonElementTemplate", buttonElementTemplate_);
  fields.Add("EnvironmentsGroup", environmentsGroup_);
  fields.Add("SetNetworkLogging", &NetworkDebugger::SetNetworkLogging);
  fields.Add("SetLatency", &NetworkDebugger::SetLatency);
  fields.Add("SetMessageLoss", &NetworkDebugger::SetMessageLoss);
  fields.Add("Reconnect", &NetworkDebugger::Reconnect);
}

void NetworkDebugger::OnStart() {
  ShowNetworkLogging();
  latencySlider_->SetValue(ServerConnection().DebugArtificialLatency);
  messageDropSlider_->SetValue(static_cast<float>(ServerConnection().DebugMessageDropPercent));
  const std::string chosen = Settings().GetString(RoutingFile::ENV_OVERRIDE_KEY);
  for (const auto& [id, host] : ServerConnection().Environments()) {
    const Ref<SceneObject> element = Instantiate(*buttonElementTemplate_, environmentsGroup_.Get());
    element->GetComponentInChildren<Label>()->SetText(id);
    if (id == chosen) element->GetComponent<Image>()->SetColor(ON_COLOR);
    // A click on the chosen environment passes an empty id, which removes the override, so the
    // same button switches it on and off. The handler holds its own copy of the id and doesn't
    // depend on the loop's references.
    element->GetComponent<Button>()->Clicked.Subscribe(
        this, [this, target = id == chosen ? "" : id] { SetEnvironmentOverride(target); });
  }
}

void NetworkDebugger::ShowNetworkLogging() {
  const bool isOn = ServerConnection().ShowNetworkLogs();
  networkLoggingText_->SetText(isOn ? "ON" : "OFF");
  networkLoggingButton_->SetColor(isOn ? ON_COLOR : OFF_COLOR);
}

// Flips the state that the connection reports, not the stored one. The display comes last because
// ShowNetworkLogging reads the state back from the connection.
void NetworkDebugger::SetNetworkLogging() {
  const bool isOn = !ServerConnection().ShowNetworkLogs();
  SetNetworkLogs(isOn);
  Settings().SetInt(LOGGING_KEY, isOn ? 1 : 0);
  ShowNetworkLogging();
}

void NetworkDebugger::SetLatency(float milliseconds) {
  Log::Info("Setting latency = {}", milliseconds);
  ServerConnection().DebugArtificialLatency = milliseconds;
  latencyText_->SetText(fmt::format("{} ms", milliseconds));
}

void NetworkDebugger::SetMessageLoss(float percent) {
  // The fraction is cut off, so 12.9 becomes 12. The text shows this whole number, which is the
  // value in effect.
  const int wholePercent = static_cast<int>(percent);
  Log::Info("Setting message loss = {}", wholePercent);
  ServerConnection().DebugMessageDropPercent = wholePercent;
  messageDropText_->SetText(fmt::format("{} %", wholePercent));
}

void NetworkDebugger::Reconnect() { ServerConnection().Disconnect("Forced Disconnect", true); }

// An empty id stands for "no override" and deletes the key instead of storing an empty string. The
// setting is changed before the boot scene is loaded, so that the new start finds it.
void NetworkDebugger::SetEnvironmentOverride(const std::string& id) {
  if (id.empty()) {
    Log::Warning("[NetworkDebugger] Removing environment override ");
    Settings().Delete(RoutingFile::ENV_OVERRIDE_KEY);
  } else {
    Log::Warning("[NetworkDebugger] Setting environment override {}", id);
    Settings().SetString(RoutingFile::ENV_OVERRIDE_KEY, id);
  }
  LoadBootScene();
}

}  // namespace game
