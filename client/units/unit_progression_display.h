#pragma once

#include <cstdint>
#include <optional>

#include "client/player/units/unit_lookups.h"
#include "client/player/units/unlock_location.h"
#include "client/units/upgradeable_unit_display.h"

namespace game {

class AnimatedProgressBar;
class DynamicLocalize;

/// How far a unit is from being the player's, and from its next level.
struct UnitProgress {
  UnitAvailabillity Availabillity = UnitAvailabillity::Locked;
  std::optional<game::UnlockLocation> UnlockLocation;
  int32_t CurrentLevel = 1;
  int32_t MaxLevel = 1;
  int32_t CurrentXp = 0;
  int32_t RequiredXp = 0;  // 0 if there is no next level; so are the others
  bool IsRankUp = false;   // the next level brings a new rank, and takes catalysts
  int32_t CurrentCatalysts = 0;
  int32_t RequiredCatalysts = 0;

  bool IsAtMaxLevel() const { return CurrentLevel >= MaxLevel; }
  bool HasEnoughXp() const { return CurrentXp >= RequiredXp; }
  bool HasEnoughCatalysts() const { return CurrentCatalysts >= RequiredCatalysts; }
};

/// As it is now. `unit` is a blueprint.
UnitProgress GetUnitProgress(const Entity* unit);

/// Shows a unit's way to the next level, or where it can be won. kit/unit_progress.yaml is the usual one.
///
///     UnitProgressionDisplay: {caption: Caption, bar: Copies}
///
/// The `Animator` beside it, if there is one, gets the bools "IsUnlockable", "IsInPool", "IsInInventory",
/// "IsAtMaxLevel", "HasEnoughXp", "HasEnoughCatalysts" and "IsRankUp".
class UnitProgressionDisplay final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  const UnitProgress& Progress() const { return progress_; }
  void SetProgress(UnitProgress progress);
  /// For a number that counts up.
  void SetCurrentXp(int32_t xp);

 private:
  void OnEnabled() override { Redraw(); }
  void Redraw();

  Ref<DynamicLocalize> caption_;
  Ref<AnimatedProgressBar> bar_;
  UnitProgress progress_;
};

/// Keeps the `UnitProgressionDisplay` on its object or below it up to date.
///
///     UnitProgressionDisplayController: {}
class UnitProgressionDisplayController final : public UpgradeableUnitDisplay {
  void OnDataChanged() override;
};

}  // namespace game
