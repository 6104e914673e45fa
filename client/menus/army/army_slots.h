// The slots of an army, which the player fills by dragging units into them.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/player/units/player_army.h"
#include "client/toolkit/displays/collection_display.h"
#include "client/toolkit/displays/style_libraries.h"
#include "client/toolkit/enum_codec.h"
#include "engine/input/event_handlers.h"

namespace game {

class Entity;
class UnitPortrait;

/// One slot of an army of the player.
struct PlayerArmySlot {
  ArmySlot* operator->() const { return &Army->Slots()[Index]; }
  explicit operator bool() const { return Army != nullptr; }

  std::shared_ptr<PlayerArmy> Army;
  size_t Index = 0;
};

/// Shows the unit of a slot. It can be dragged to another slot, where the two change places, or out of the army. A unit
/// that is dropped on a slot where it doesn't fit goes to one where it does. It needs a `Button` beside it.
///
///     ArmySlotDisplay:
///       card: Card                             # a UnitPortrait with a LiftedCard and a DragHandler that snaps back
///       startedDraggingCompatibleUnit: []      # one that fits here
///       startedDraggingIncompatibleUnit: []    # one whose house opposes that of the unit in this slot
///       startedDraggingOtherUnit: []
///       stoppedDraggingUnit: []
///       unitEquipped: [Play]
///       unitUnequipped: []
class ArmySlotDisplay final : public BaseObjectDisplay<PlayerArmySlot>, public IDropHandler {
 public:
  void Describe(Fields& fields) override;

  /// Whether the unit may be dropped here.
  bool CanEquip(const Entity* unit) const;
  void OnStartedDragging(const Entity& unit);
  void OnStoppedDragging();
  void OnRefused(const Entity& unit);
  void OnDrop(PointerEventData& event) override;
  void Click();

  Signal<const Shared<Entity>&> UnitClicked;
  Signal<const Shared<Entity>&> StartedDraggingEquippedUnit;
  Signal<const Shared<Entity>&> StoppedDraggingEquippedUnit;

 private:
  void OnCreated() override;
  void OnDataChanged() override;
  bool Opposes(const Entity& unit) const;
  void OnUnitEquipped();
  void ShowUnit();
  void OnDragEnded(const PointerEventData* event);

  Ref<UnitPortrait> card_;
  WiredEvent<> startedDraggingCompatibleUnit_;
  WiredEvent<> startedDraggingIncompatibleUnit_;
  WiredEvent<> startedDraggingOtherUnit_;
  WiredEvent<> stoppedDraggingUnit_;
  WiredEvent<> unitEquipped_;
  WiredEvent<> unitUnequipped_;
};

/// All slots of an army, sorted into groups by the units that they accept.
///
///     ArmySlotCollectionDisplay:
///       elementTemplate: slot.yaml       # has an ArmySlotDisplay
///       groups:                          # slots without a group stay on its own object
///         - {slotRule: HERO, parent: Heroes/Slots}
class ArmySlotCollectionDisplay final : public BaseObjectCollectionDisplay<PlayerArmySlot, ArmySlotDisplay> {
 public:
  void Describe(Fields& fields) override;

  /// Null shows none.
  void SetFromArmy(const PlayerArmy* army);
  /// Whether any slot accepts the unit.
  bool IsValidFor(const Entity* unit) const;

  // To be called for units that are dragged elsewhere. For its own it does so itself.

  void OnStartedDragging(const Entity& unit);
  void OnStoppedDragging();
  /// The unit couldn't be dragged at all. Marks those that it can't stand beside.
  void OnRefused(const Entity& unit);

  Signal<const Shared<Entity>&> UnitClicked;

 private:
  struct Group {
    void Describe(Fields& fields);

    ::dtos::inventory::UnitCategory SlotRule = {};
    Ref<SceneObject> Parent;
  };

  void OnRebuilt() override;

  std::vector<Group> groups_;
};

/// Shows in the `Image` beside it which units a slot accepts.
///
///     ArmySlotRuleDisplay: {styles: styles/unit_categories.yaml}
class ArmySlotRuleDisplay final : public BaseObjectDisplay<PlayerArmySlot> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;

  Ref<UnitCategoryStyleLibrary> styles_;
};

/// Puts a unit of the library that is dropped on it into the first free slot of its army that accepts the unit.
///
///     ArmyUnitDropZone: {}
class ArmyUnitDropZone final : public BaseObjectDisplay<Shared<PlayerArmy>>, public IDropHandler {
 public:
  void OnDrop(PointerEventData& event) override;

 private:
  void OnDataChanged() override {}
};

}  // namespace game
