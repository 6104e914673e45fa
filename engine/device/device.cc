#include "engine/device/device.h"

#include <string_view>
#include <utility>

#include "engine/device/random_id.h"

namespace game {

Device::Device(DeviceOptions options)
    : options_(std::move(options)),
      settings_(options_.Folders.Settings / "settings"),
      credentials_(options_.Folders.Persistent / "credentials"),
      standIns_(settings_) {}

Device::~Device() {
  try {
    Save();
  } catch (...) {
    // Only a log handler can have thrown, so there is nowhere left to report this.
  }
}

void Device::Update() {
  Http().Update();
  standIns_.DeliverAnswers();
  settings_.SaveNewChanges();
}

void Device::Save() {
  credentials_.Save();
  settings_.Save();
}

std::string Device::Id() {
  constexpr std::string_view KEY = "DeviceId";
  if (!settings_.Has(KEY)) settings_.SetString(KEY, RandomId());
  return settings_.GetString(KEY);
}

}  // namespace game
