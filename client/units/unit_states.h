// The states of an entry in the library of units. The entry shows the first that is valid, so `AvailableState` comes
// last:
//
//     /NotOwned: {NotInInventoryState: {portraitGraphics: Portrait}}
//     /Equipped: {AlreadyEquipedState: {alertTriggered: [Alerts.Show]}}
//     /Opposed: {ConflictingHouseInArmyState: {houseStyles: styles/houses.yaml, opposingHouseIcon: Icon}}
//     /Available: {AvailableState: {}}
#pragma once

#include <optional>

#include "client/player/units/unlock_location.h"
#include "client/toolkit/displays/multi_state_display.h"
#include "client/toolkit/displays/style_libraries.h"
#include "client/toolkit/popups/alert_manager.h"
#include "client/units/unit_portrait.h"

namespace game {

class DragHandler;
class Entity;
class Image;

class UnitStateDisplay : public StateDisplay<Shared<Entity>> {
 public:
  void Describe(Fields& fields) override;

  /// Whether a tap inspects the unit.
  virtual bool IsClickable() const { return true; }
  /// Why the unit can't be dragged into the army. None if it can.
  virtual std::optional<Alert> DragAlert() const { return std::nullopt; }
  /// A validator for the entry's `DragHandler`. It raises `EventTriggered` when it refuses.
  bool ValidateDrag(const DragHandler& handler);

  AlertEvent EventTriggered;
};

class AvailableState final : public UnitStateDisplay {
 public:
  bool IsValid() const override;
};

class AlreadyEquipedState final : public UnitStateDisplay {
 public:
  bool IsValid() const override;
  std::optional<Alert> DragAlert() const override;
};

class ConflictingHouseInArmyState final : public UnitStateDisplay {
 public:
  void Describe(Fields& fields) override;
  bool IsValid() const override;
  std::optional<Alert> DragAlert() const override;

 private:
  void OnDataChanged() override;

  Ref<HouseStyleLibrary> houseStyles_;
  Ref<Image> opposingHouseIcon_;
};

/// While it is shown, the portrait is dark and has no badges.
class NotInInventoryState final : public UnitStateDisplay {
 public:
  void Describe(Fields& fields) override;
  bool IsValid() const override;
  bool IsClickable() const override { return unlockLocation_ && HasBeenReached(*unlockLocation_); }
  std::optional<Alert> DragAlert() const override;

 private:
  void OnDataChanged() override;
  void OnEnabled() override;
  void OnDisabled() override;

  Ref<SceneObject> portraitGraphics_;

  Ref<UnitPortrait> portrait_;
  Color originalPortraitTint_ = WHITE;
  UnitPortrait::Elements originalPortraitElements_;
  std::optional<UnlockLocation> unlockLocation_;
};

}  // namespace game
