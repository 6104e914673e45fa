#pragma once

namespace game {

/// A part of a screen that shows a unit and takes part in its upgrades.
class IUpgradeDisplay {
 public:
  /// After the player's unit has reached its next level. With `rankUp`, that level has brought a new rank.
  virtual void OnUnitUpgraded(bool rankUp) = 0;

 protected:
  ~IUpgradeDisplay() = default;
};

}  // namespace game
