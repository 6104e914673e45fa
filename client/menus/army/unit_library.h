// The units that a player can have, as cards on pages that can be scrolled.
//
//     /Library:
//       use: kit/pager.yaml
//       /Items:
//         PaginatedLayoutGroup: {columns: 8, rows: 2}
//         UnitLibraryDisplay:
//           elementTemplate: unit_place.yaml            # has an ArmyScreenPoolableUnitDisplay
//           unitLibraryEntryTemplate: unit_entry.yaml   # has a UnitLibraryEntryDisplay
//           maskTransform: Library
//           eventTriggered: [Alerts.Show]               # says why a unit can't be dragged
//         SortByOwned: {}                               # unit_sorters.h
#pragma once

#include <vector>

#include "client/toolkit/displays/collection_display.h"
#include "client/units/unit_states.h"

namespace game {

class DragHandler;
class RectTransform;

/// What the player does with the units of the library.
struct UnitLibraryEvents {
  WiredEvent<const Shared<Entity>&> UnitClicked;
  WiredEvent<const Shared<Entity>&> BeganDraggingUnit;
  WiredEvent<const Shared<Entity>&> StoppedDraggingUnit;
  AlertEvent EventTriggered;  // a drag was refused
  Signal<const Shared<Entity>&> RefusedUnit;
};

/// A unit's card. Its state (unit_states.h) decides how it looks, and whether it can be tapped and dragged.
///
///     UnitLibraryEntryDisplay: {dragHandler: Card}      # a tap on it calls Click
class UnitLibraryEntryDisplay final : public MultiStateObjectDisplay<Shared<Entity>, UnitStateDisplay> {
 public:
  void Describe(Fields& fields) override;
  void Click();

  UnitLibraryEvents Events;

 private:
  void OnCreated() override;
  void OnDataChanged() override;
  void SetActiveState(const Ref<UnitStateDisplay>& state) override;

  Ref<DragHandler> dragHandler_;
};

/// Keeps a unit's place in the library, and borrows an entry while it is in view. The entry is scaled to fit.
class ArmyScreenPoolableUnitDisplay final : public BaseObjectDisplay<Shared<Entity>> {
 public:
  const Ref<UnitLibraryEntryDisplay>& Entry() const { return entry_; }
  void Borrow(const Ref<UnitLibraryEntryDisplay>& entry);
  Ref<UnitLibraryEntryDisplay> GiveBack();

 private:
  void OnDataChanged() override;
  void OnRectChanged() override;

  Ref<UnitLibraryEntryDisplay> entry_;
};

class UnitLibraryDisplay final : public BaseObjectCollectionDisplay<Shared<Entity>, ArmyScreenPoolableUnitDisplay> {
 public:
  void Describe(Fields& fields) override;

  UnitLibraryEvents Events;

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateFrame() override;
  void UpdateVisibility();
  /// An idle one, or else a new one, which is made below that place.
  Ref<UnitLibraryEntryDisplay> TakeEntry(ArmyScreenPoolableUnitDisplay& place);

  Ref<SceneObject> unitLibraryEntryTemplate_;
  Ref<RectTransform> maskTransform_;

  std::vector<Ref<UnitLibraryEntryDisplay>> pool_;
  uint32_t checkedMoves_ = 0;
};

}  // namespace game
