#pragma once

namespace game {

/// Keeps the screen from going to sleep for as long as anybody is registered.
class ScreenTimeoutManager {
 public:
  static void RegisterKeepAwake();
  /// A call too many is ignored.
  static void UnregisterKeepAwake();

 private:
  int keepAwakeCounter_ = 0;
};

}  // namespace game
