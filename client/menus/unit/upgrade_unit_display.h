#pragma once

#include "client/flow/screen_parts.h"
#include "client/units/upgradeable_unit_display.h"

namespace game {

class CatalystDisplay;
class DynamicLocalize;
class Label;
class Tooltip;

/// The button that levels a unit up, with its whole price. It hides its object if the unit has no next level, or isn't
/// the player's.
///
///     UpgradeUnitDisplay:
///       title: Text
///       gold: Gold/Amount
///       catalyst: Catalysts           # its object is only there for a new rank
///       catalysts: Catalysts/Amount
///       reason: Reason                # covers the button while copies or catalysts are missing, and says so
///     Button: {onClick: [Upgrade]}
///
/// The `Animator` beside it gets the bools "IsReady", which is false until an upgrade is answered, "Locked",
/// "LeftContentActive" (enough gold) and "RightContentActive" (enough catalysts). "Disabled" belongs to the button.
class UpgradeUnitDisplay final : public UpgradeableUnitDisplay, public IEventSender, public IInputReceiver {
 public:
  /// Ends a purchase of gold that the player needed. After a successful one the upgrade goes on.
  static constexpr const char* CONTINUE_UPGRADE_INPUT = "ContinueUpgrade";
  /// The gold doesn't suffice. The event has the missing amount.
  static constexpr const char* INSUFFICIENT_SC_OUTPUT = "InsufficientSC";
  static constexpr DataKey<int32_t> PRODUCT{"Product"};

  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;

 private:
  void OnDataChanged() override;
  void Upgrade();
  void RequestUpgrade();
  void ShowState(bool isLocked, bool hasGold, bool hasCatalysts);

  Ref<DynamicLocalize> title_;
  Ref<Label> gold_;
  Ref<CatalystDisplay> catalyst_;
  Ref<Label> catalysts_;
  Ref<Tooltip> reason_;
};

}  // namespace game
