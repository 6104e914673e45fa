#include "client/menus/army/army_slots.h"

#include <algorithm>

#include "client/content/documents.h"
#include "client/menus/army/lifted_card.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/displays/pass_on.h"
#include "client/toolkit/lists/drag_handler.h"
#include "client/units/unit_portrait.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/widgets/button.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"
#include "simulation/units/houses.h"

namespace game {
namespace {

/// Null if the army doesn't have the unit.
ArmySlot* FindSlotOf(const Entity& unit, PlayerArmy& army) {
  const auto found = std::ranges::find(army.Slots(), unit.UID(), &ArmySlot::UnitId);
  return found == army.Slots().end() ? nullptr : &*found;
}

bool Accepts(const ArmySlot& slot, const Entity* unit) {
  return !unit || slot.IsUnitCategoryAllowed(GetUnitCategory(unit));
}

/// Drops a unit of the library on a slot. Where it doesn't fit, it goes to the first free slot that accepts it, or else
/// takes the place of another unit. Returns whether it has joined the army.
bool Join(PlayerArmy& army, ArmySlot& wanted, const Entity* unit) {
  return wanted.TryEquip(unit) || army.TryEquip(unit) ||
         std::ranges::any_of(army.Slots(), [&](ArmySlot& slot) { return slot.TryEquip(unit); });
}

/// The card that is being dropped. Empty if that is something else, or couldn't be lifted at all.
Ref<LiftedCard> FindDroppedCard(const PointerEventData& event) {
  const Ref<DragHandler> handler = event.Dragged->GetComponent<DragHandler>();
  return handler && handler->IsDragging() ? handler->GetComponent<LiftedCard>() : nullptr;
}

const Entity* GetUnitOf(const LiftedCard& card) {
  const Ref<IDataProvider<Shared<Entity>>> provider = card.GetComponent<IDataProvider<Shared<Entity>>>();
  return provider ? provider->Data().get() : nullptr;
}

}  // namespace

// ---- A slot

void ArmySlotDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("card", card_);
  fields.Add("startedDraggingCompatibleUnit", startedDraggingCompatibleUnit_);
  fields.Add("startedDraggingIncompatibleUnit", startedDraggingIncompatibleUnit_);
  fields.Add("startedDraggingOtherUnit", startedDraggingOtherUnit_);
  fields.Add("stoppedDraggingUnit", stoppedDraggingUnit_);
  fields.Add("unitEquipped", unitEquipped_);
  fields.Add("unitUnequipped", unitUnequipped_);
  fields.Add("Click", &ArmySlotDisplay::Click);
}

void ArmySlotDisplay::OnCreated() {
  const Ref<DragHandler> handler = card_->GetComponent<DragHandler>();
  handler->BeganDragging.Subscribe(this, [this](auto*) { StartedDraggingEquippedUnit.Raise(card_->Data()); });
  handler->StoppedDragging.Subscribe<&ArmySlotDisplay::OnDragEnded>(this);
}

void ArmySlotDisplay::OnDataChanged() {
  if (!data_) return;
  data_.Army->UnitEquipped(data_.Index).Subscribe<&ArmySlotDisplay::OnUnitEquipped>(this);
  PassOn(data_, *this);
  ShowUnit();
}

void ArmySlotDisplay::OnUnitEquipped() {
  ShowUnit();
  (data_->IsOccupied() ? unitEquipped_ : unitUnequipped_).Raise();
}

void ArmySlotDisplay::ShowUnit() {
  const Entity* unit = data_->Unit();
  card_->SetData(unit ? Shared<Entity>(GetDocument<EntityLibrary>(), unit) : nullptr);
  card_->Owner().SetActive(unit);
  GetComponent<Button>()->SetInteractable(unit);  // a tap on an empty slot does nothing
}

void ArmySlotDisplay::Click() {
  if (data_ && data_->IsOccupied()) UnitClicked.Raise(card_->Data());
}

bool ArmySlotDisplay::CanEquip(const Entity* unit) const {
  if (!data_ || !unit) return false;
  const ArmySlot* current = FindSlotOf(*unit, *data_.Army);
  return current ? Accepts(*data_.operator->(), unit) && Accepts(*current, data_->Unit()) : data_->CanEquip(unit);
}

void ArmySlotDisplay::OnDrop(PointerEventData& event) {
  const Ref<LiftedCard> card = FindDroppedCard(event);
  const Entity* unit = card ? GetUnitOf(*card) : nullptr;
  if (!data_ || !unit) return;
  ArmySlot* current = FindSlotOf(*unit, *data_.Army);
  if (!current) {
    if (Join(*data_.Army, *data_.operator->(), unit)) card->Take();
    return;
  }
  card->Take();  // it stays in the army, whether it fits here or not
  if (!CanEquip(unit)) return;
  const Entity* other = data_->Unit();
  data_->Equip(unit);
  if (current != data_.operator->()) current->Equip(other);
}

void ArmySlotDisplay::OnDragEnded(const PointerEventData* event) {
  const Shared<Entity> unit = card_->Data();
  // A popup may have covered the screen meanwhile, such as the one that waits for the connection.
  const bool isOnScreen = event && event->IsOver(FindCanvas(*this)->RootRect().Owner());
  const bool isDraggedOut = isOnScreen && !card_->GetComponent<LiftedCard>()->IsTaken();
  if (isDraggedOut) data_->Equip(nullptr);
  StoppedDraggingEquippedUnit.Raise(unit);
}

bool ArmySlotDisplay::Opposes(const Entity& unit) const {
  const core::House house = GetHouse(&unit);
  return house != core::NoHouse && data_ && GetHouse(data_->Unit()) == GetOpposingHouse(house);
}

void ArmySlotDisplay::OnStartedDragging(const Entity& unit) {
  if (data_ && data_->UnitId() == unit.UID()) return;  // the card has been lifted out of here
  if (CanEquip(&unit)) return startedDraggingCompatibleUnit_.Raise();
  (Opposes(unit) ? startedDraggingIncompatibleUnit_ : startedDraggingOtherUnit_).Raise();
}

void ArmySlotDisplay::OnStoppedDragging() { stoppedDraggingUnit_.Raise(); }

void ArmySlotDisplay::OnRefused(const Entity& unit) {
  if (Opposes(unit)) startedDraggingIncompatibleUnit_.Raise();
}

// ---- All slots

void ArmySlotCollectionDisplay::Group::Describe(Fields& fields) {
  fields.Add("slotRule", SlotRule);
  fields.Add("parent", Parent);
}

void ArmySlotCollectionDisplay::Describe(Fields& fields) {
  BaseObjectCollectionDisplay::Describe(fields);
  fields.Add("groups", groups_);
}

void ArmySlotCollectionDisplay::SetFromArmy(const PlayerArmy* army) {
  std::vector<PlayerArmySlot> slots;
  if (army) {
    const std::shared_ptr<PlayerArmy> editable = Services::Get<PlayerDataService>().Data().GetArmy(army->Id());
    for (size_t i = 0; i < editable->Slots().size(); ++i) slots.push_back({editable, i});
  }
  SetData(MakeList(std::move(slots)));
}

void ArmySlotCollectionDisplay::OnRebuilt() {
  for (const Ref<ArmySlotDisplay>& slot : displays_) {
    const PlayerArmySlot& data = slot->Data();
    const auto rule = data.Army->Stored().slots(static_cast<int>(data.Index)).slotrule();
    const auto group = std::ranges::find(groups_, rule, &Group::SlotRule);
    if (group != groups_.end()) slot->Owner().SetParent(group->Parent.Get());
    slot->UnitClicked.Subscribe(this, [this](const Shared<Entity>& unit) { UnitClicked.Raise(unit); });
    slot->StartedDraggingEquippedUnit.Subscribe(this, [this](const auto& unit) { OnStartedDragging(*unit); });
    slot->StoppedDraggingEquippedUnit.Subscribe(this, [this](const auto&) { OnStoppedDragging(); });
  }
}

bool ArmySlotCollectionDisplay::IsValidFor(const Entity* unit) const {
  return std::ranges::any_of(displays_, [&](const auto& slot) { return slot->CanEquip(unit); });
}

void ArmySlotCollectionDisplay::OnStartedDragging(const Entity& unit) {
  for (const Ref<ArmySlotDisplay>& slot : displays_) slot->OnStartedDragging(unit);
}

void ArmySlotCollectionDisplay::OnStoppedDragging() {
  for (const Ref<ArmySlotDisplay>& slot : displays_) slot->OnStoppedDragging();
}

void ArmySlotCollectionDisplay::OnRefused(const Entity& unit) {
  if (!Services::Get<PlayerDataService>().Data().GetUnit(unit.UID())) return;  // it is refused for another reason
  for (const Ref<ArmySlotDisplay>& slot : displays_) slot->OnRefused(unit);
}

// ---- The rest

void ArmySlotRuleDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("styles", styles_);
}

void ArmySlotRuleDisplay::OnDataChanged() {
  const auto rule = data_.Army->Stored().slots(static_cast<int>(data_.Index)).slotrule();
  const UnitCategoryStyle* style = styles_->GetEntry(rule);
  Owner().SetActive(style);
  if (style) GetComponent<Image>()->SetSprite(style->Icon);
}

void ArmyUnitDropZone::OnDrop(PointerEventData& event) {
  const Ref<LiftedCard> card = FindDroppedCard(event);
  if (!card || !data_) return;
  if (Services::Get<PlayerDataService>().Data().GetArmy(data_->Id())->TryEquip(GetUnitOf(*card))) card->Take();
}

}  // namespace game
