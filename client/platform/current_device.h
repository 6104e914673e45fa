#pragma once

#include "engine/app/app.h"
#include "engine/app/services.h"

namespace game {

/// The device of the current `App`, and its stored settings.
inline Device& CurrentDevice() { return App::Current().GetDevice(); }
inline SettingsStore& DeviceSettings() { return CurrentDevice().Settings(); }

/// For code that also runs while the `App` closes. Null then, unless the service exists.
template <class T>
T* GetServiceUnlessClosing() {
  return static_cast<T*>(Services::Get(typeid(T)));
}

}  // namespace game
