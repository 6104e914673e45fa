// Displays that write one fact about a unit or power into the `DynamicLocalize` beside them.
//
//     /Card:
//       CompoundEntityDisplay: {}    # hands the entity to all displays below it
//       /Name: {Label: {}, DynamicLocalize: {}, UnitNameDisplay: {hideIfUnavailable: true}}
#pragma once

#include <string>

#include "client/toolkit/displays/collection_display.h"
#include "client/toolkit/displays/compound_display.h"
#include "client/toolkit/unit_component_display.h"
#include "client/units/upgradeable_unit_display.h"
#include "simulation/units/name_components.h"

namespace game {

using CompoundEntityDisplay = CompoundObjectDisplay<Shared<Entity>>;
using EntityCollectionDisplay = BaseObjectCollectionDisplay<Shared<Entity>>;

class UnitNameDisplay final : public BaseUnitComponentDisplay<NameComponent> {
  bool TryDisplayData(const NameComponent& component) override;
};

/// The name with the subtitle, if the unit has one.
class UnitTitleDisplay final : public BaseUnitComponentDisplay<NameComponent> {
 public:
  static constexpr const char* NAME_AND_SUBTITLE_FORMAT_TERM = "unitinspector_title_format";

 private:
  bool TryDisplayData(const NameComponent& component) override;
};

/// Gets a hero, and says that a power is theirs.
class PowerOwnerName final : public BaseUnitComponentDisplay<NameComponent> {
  bool TryDisplayData(const NameComponent& component) override;
};

/// Shows the term that differs from the entity's name only in its ending. Without such a term it hides its object,
/// unless it has `hideIfUnavailable: false`.
class BaseEntityInfoDisplay : public BaseObjectDisplay<Shared<Entity>> {
 public:
  void Describe(Fields& fields) override;

 private:
  virtual const char* InfoPostfix() const = 0;
  void OnDataChanged() override;

  bool hideIfUnavailable_ = true;
};

class UnitSubtitleDisplay final : public BaseEntityInfoDisplay {
  const char* InfoPostfix() const override { return "_subtitle"; }
};

class UnitDescriptionDisplay final : public BaseEntityInfoDisplay {
  const char* InfoPostfix() const override { return "_description"; }
};

/// Writes the unit's level into the `Label` beside it.
class UnitLevelDisplay final : public UpgradeableUnitDisplay {
  void OnDataChanged() override;
};

/// Writes the seconds that the player has to wait after deploying it into the `Label` beside it.
class UnitCooldownDisplay final : public UpgradeableUnitDisplay {
  void OnDataChanged() override;
};

}  // namespace game
