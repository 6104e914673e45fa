/*
 * Counts registrations per App, and lets the screen sleep again when the count is back at zero.
 */
#include "engine/app/screen_timeout_manager.h"

#include <algorithm>

#include "engine/app/app.h"

namespace game {

void ScreenTimeoutManager::RegisterKeepAwake() {
  App& app = App::Current();
  ++app.Global<ScreenTimeoutManager>().keepAwakeCounter_;
  app.GetDevice().System().SetKeepAwake(true);
}

void ScreenTimeoutManager::UnregisterKeepAwake() {
  App& app = App::Current();
  int& counter = app.Global<ScreenTimeoutManager>().keepAwakeCounter_;
  // At 0 this stays 0 instead of -1, which would swallow the next registration.
  counter = std::max(counter - 1, 0);
  if (counter == 0) app.GetDevice().System().SetKeepAwake(false);
}

}  // namespace game
