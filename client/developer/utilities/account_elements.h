#pragma once

#include "client/developer/utilities/utility_screens.h"

namespace game {

/// Forgets the account on this device, or takes over another one by its token. The client then starts over.
class DebugScreenResetUser final : public UtilityScreen {
 public:
  /// Left as it is or emptied, the field names no account.
  static constexpr char DEFAULT_PLAYER_NAME[] = "Change AuthToken to...";

  DebugScreenResetUser() : UtilityScreen("Reset All User Data") {}
  void Activate(SceneObject& parent) override;

 private:
  void ResetUser();

  Ref<InputField> input_;
};

/// Starts a real purchase of any product.
class DebugScreenIAPTester final : public UtilityScreen {
 public:
  DebugScreenIAPTester() : UtilityScreen("Test IAP") {}
  void Activate(SceneObject& parent) override;
};

class DebugScreenPrintServerName final : public IDebugElement {
 public:
  std::string ElementName() const override;
  bool IsActivated() const override { return false; }
};

}  // namespace game
