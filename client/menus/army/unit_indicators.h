// Small marks on a unit's card.
#pragma once

#include "client/flow/screen_parts.h"
#include "client/toolkit/displays/select_object_event.h"
#include "client/units/unit_data_key.h"
#include "client/units/upgradeable_unit_display.h"
#include "engine/input/event_handlers.h"

namespace game {

class DynamicLocalize;
class Entity;
class Image;
class Label;

/// Shows one object for a unit that the player can't win yet, and perhaps another for the rest.
///
///     UnitLockedIndicator: {generalLock: Padlock, key: Key}
class UnitLockedIndicator final : public BaseObjectDisplay<Shared<Entity>> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;

  Ref<SceneObject> generalLock_;
  Ref<SceneObject> key_;
};

/// Shows an object until the player has looked at the unit, or has put it into an army.
///
///     UnitNewIndicator: {indicator: New}
class UnitNewIndicator final : public BaseObjectDisplay<Shared<Entity>> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override { Update(); }
  void OnFrame() override { Update(); }
  void Update();

  Ref<SceneObject> indicator_;
};

using SelectEntityEvent = SelectObjectEvent<Shared<Entity>>;

/// Tells the screen around it that the unit was tapped, such as an `OpenUnitInspector`.
///
///     UnitSelector: {}
class UnitSelector final : public BaseObjectDisplay<Shared<Entity>>, public IPointerClickHandler {
 public:
  void OnPointerClick(PointerEventData&) override;

 private:
  void OnDataChanged() override {}
};

/// Sends "Inspect" when a unit is picked below it.
///
///     OpenUnitInspector: {}
class OpenUnitInspector final : public SceneComponent, public IEventSender, public SelectEntityEvent::IHandler {
 public:
  void OnSelected(SelectEntityEvent& eventData) override { SendEvent("Inspect", {{UNIT_DATA, eventData.Selection}}); }
};

/// For a unit that the player owns, the copies that they have and need for its next level. For others, where to win it.
///
///     UnitCopiesDisplay: {copies: Copies, amount: Copies/Amount, fill: Copies/Fill, upgrade: Upgrade, remark: Remark}
class UnitCopiesDisplay final : public UpgradeableUnitDisplay {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;

  Ref<SceneObject> copies_;
  Ref<Label> amount_;
  Ref<Image> fill_;
  Ref<SceneObject> upgrade_;  // shown when the copies and catalysts suffice
  Ref<DynamicLocalize> remark_;
};

}  // namespace game
