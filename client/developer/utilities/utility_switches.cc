#include "client/developer/utilities/utility_switches.h"

#include <fmt/format.h>

#include <iterator>
#include <optional>

#include "client/connection/main_connection.h"
#include "client/menus/widgets/platform_widgets.h"
#include "client/platform/current_device.h"
#include "engine/graphics/screen.h"

namespace game {
namespace {

constexpr int FRAME_RATES[] = {-1, 60, 30, 20, 10, 5, 2};

/// Survives a restart of the client, which sets the rate of the player's settings again.
struct ChosenFrameRate {
  std::optional<int> Rate;
};

}  // namespace

std::string DebugScreenUtilsBypassMaintenance::ElementName() const {
  return fmt::format("Bypass Maintenance {}", OnOrOff(MainConnection::BypassMaintenance()));
}

void DebugScreenUtilsBypassMaintenance::Activate(SceneObject&) {
  DeviceSettings().SetInt("DebugBypassMaintenance", MainConnection::BypassMaintenance() ? 0 : 1);
}

std::string DebugScreenUtilsDisablePlatformLimitations::ElementName() const {
  return fmt::format("Platform Limitations {}", OnOrOff(!isActive_));
}

void DebugScreenUtilsDisablePlatformLimitations::Activate(SceneObject&) {
  isActive_ = !isActive_;
  HideOnPlatform::Override() = isActive_;
}

DebugScreenUtilsFpsTarget::DebugScreenUtilsFpsTarget() {
  const std::optional<int> chosen = App::Current().Global<ChosenFrameRate>().Rate;
  if (chosen) CurrentScreen().SetTargetFrameRate(*chosen);
}

std::string DebugScreenUtilsFpsTarget::ElementName() const {
  return fmt::format("Target Fps {}", CurrentScreen().TargetFrameRate());
}

void DebugScreenUtilsFpsTarget::Activate(SceneObject&) {
  currentIndex_ = (currentIndex_ + 1) % static_cast<int>(std::size(FRAME_RATES));
  const int rate = FRAME_RATES[currentIndex_];
  CurrentScreen().SetTargetFrameRate(rate);
  App::Current().Global<ChosenFrameRate>().Rate = rate;
}

std::string DebugScreenUtilsHideUI::ElementName() const { return fmt::format("UI {}", OnOrOff(!isActive_)); }

void DebugScreenUtilsHideUI::Activate(SceneObject& parent) {
  isActive_ = !isActive_;
  const Canvas& own = FindCanvas(parent.GetTransform())->Root();
  if (isActive_) {
    for (const Ref<Canvas>& canvas : CurrentScene().FindComponents<Canvas>()) {
      // One with a camera is a backdrop, or the battle's picture.
      const bool isLayer = canvas->IsRoot() && canvas->GetMode() == Canvas::Mode::Overlay;
      if (isLayer && canvas.Get() != &own && canvas->IsEnabled()) hidden_.push_back(canvas);
    }
  }
  for (const Ref<Canvas>& canvas : hidden_) {
    if (canvas) canvas->SetEnabled(!isActive_);
  }
  if (!isActive_) hidden_.clear();
}

}  // namespace game
