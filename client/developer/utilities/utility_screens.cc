#include "client/developer/utilities/utility_screens.h"

#include <fmt/format.h>

#include "client/battle/runner/game_facade.h"
#include "client/content/resource_manager_service.h"
#include "client/platform/current_device.h"
#include "client/platform/links/app_config.h"
#include "client/platform/memory_helper.h"
#include "client/platform/settings/language_choice.h"
#include "client/player/data/player_data_service.h"
#include "client/player/device/device_utils.h"
#include "client/toolkit/text/locale_utils.h"
#include "engine/graphics/gpu.h"
#include "engine/graphics/screen_utils.h"
#include "engine/scene/hierarchy.h"

namespace game {
namespace {

constexpr const char* TrueOrFalseText(bool value) { return value ? "True" : "False"; }

}  // namespace

void DebugScreenUtilOpenUrl::Activate(SceneObject& parent) {
  DebugSubscreen::Activate(parent);
  const Ref<InputField> input = CreateInput("https://example.org");
  CreateButton("Open Url", [input] { CurrentDevice().System().OpenLink(input->Text()); });
  CreateButton("Open app on the App Store", [] {
    const auto config = ResourceManagerService::LoadEditorAssetConfiguration<AppConfig>();
    CurrentDevice().System().OpenLink(config->GetAppStoreUrl());
  });
}

void DebugScreenUtilsAudio::Activate(SceneObject& parent) {
  DebugSubscreen::Activate(parent);
  Place("audio");
}

void DebugScreenUtilsDestroyObject::Activate(SceneObject& parent) {
  DebugSubscreen::Activate(parent);
  GenerateObjectButtons("");
}

void DebugScreenUtilsDestroyObject::GenerateObjectButtons(std::string_view ignoredName) {
  DestroyChildren(*Parent());
  for (SceneObject* root : CurrentScene().Roots()) {
    if (!ignoredName.empty() && root->Name() == ignoredName) continue;
    const auto destroy = [this, object = Ref<SceneObject>(root)] {
      const std::string name = object->Name();
      object->Destroy();
      GenerateObjectButtons(name);
    };
    CreateButton(root->Name(), destroy);
  }
}

void DebugScreenUtilsDeviceInfo::Activate(SceneObject& parent) {
  DebugSubscreen::Activate(parent);
  CreateText(GetDeviceInfo());
}

std::string DebugScreenUtilsDeviceInfo::GetDeviceInfo() {
  const PlayerDataService& player = Services::Get<PlayerDataService>();
  App& app = App::Current();
  const DeviceFacts& device = CurrentDevice().Facts();
  const Gpu* gpu = app.GetScreen().Processor();
  std::string text;
  const auto add = [&](const char* name, const auto& value) {
    text += fmt::format("{}{}: {}", text.empty() ? "" : "\n", name, value);
  };
  add("Player ID", player.PlayerID());
  add("User Name", player.Data().UserName);
  add("Is Debug User", TrueOrFalseText(player.IsDebugUser()));
  add("Tags", fmt::to_string(fmt::join(player.Data().Tags(), ", ")));
  add("Device Model", device.Model);
  add("Device OS", device.OperatingSystem);
  add("Device UID", DeviceUtils::DeviceID());
  add("Device Language", IsoLanguage(device));
  add("Device Dpi", ScreenUtils::OrigDpi());
  add("Device Resolution", fmt::format("{}, {}", ScreenUtils::OrigWidth(), ScreenUtils::OrigHeight()));
  add("Current Dpi", ScreenUtils::Dpi());
  add("Current Resolution", fmt::format("{}, {}", ScreenUtils::Width(), ScreenUtils::Height()));
  add("Battery Level", CurrentDevice().System().BatteryLevel());
  add("Low Battery Mode", TrueOrFalseText(CurrentDevice().System().IsPowerSaving()));
  add("Memory usage", MemoryHelper::GetMemoryMb());
  add("Graphics Device Name", gpu ? gpu->Model() : "");
  add("Graphics API", "OpenGL ES");
  add("Graphics Vendor", gpu ? gpu->Vendor() : "");
  add("Graphics MultiThreaded", TrueOrFalseText(false));
  add("Graphics Version", gpu ? gpu->Version() : "");
  add("Graphics Shader Level", gpu ? gpu->ShaderVersion() : "");
  add("Graphics ImageEffect Support", TrueOrFalseText(gpu != nullptr));
  add("RT Limit", gpu ? gpu->MaxTargets() : 0);
  return text;
}

void DebugScreenUtilsLanguage::Activate(SceneObject& parent) {
  DebugSubscreen::Activate(parent);
  for (const Language& language : App::Current().GetTranslations().Languages()) {
    CreateButton(language.Name, [name = language.Name] { ChooseLanguage(name); });
  }
}

}  // namespace game
