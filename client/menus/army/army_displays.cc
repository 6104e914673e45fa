#include "client/menus/army/army_displays.h"

#include "client/content/documents.h"
#include "client/units/army_selector.h"
#include "simulation/entities/entity_library.h"

namespace game {

void ArmyFillEvents::DescribeEvents(Fields& fields, const char* filled, const char* noLongerFilled) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("ignoreChangeOfArmy", ignoreChangeOfArmy_);
  fields.Add(filled, Filled);
  fields.Add(noLongerFilled, NoLongerFilled);
}

void ArmyFillEvents::OnDataChanged() {
  if (!ignoreChangeOfArmy_) return;
  previousState_ = IsFilled();
  previousUnitCount_ = data_ ? data_->UnitCount() : 0;
}

void ArmyFillEvents::OnFrame() {
  if (!data_ || std::exchange(previousUnitCount_, data_->UnitCount()) == data_->UnitCount()) return;
  if (std::exchange(previousState_, IsFilled()) != IsFilled()) (IsFilled() ? Filled : NoLongerFilled).Raise();
}

void SelectedArmyUnitsDisplay::Describe(Fields& fields) {
  BaseObjectCollectionDisplay::Describe(fields);
  fields.Add("armySelector", armySelector_);
  fields.Add("emptyArmyText", emptyArmyText_);
  fields.Add("visiblePortraitElements", visiblePortraitElements_);
}

void SelectedArmyUnitsDisplay::OnCreated() {
  armySelector_->SelectionChanged.Subscribe<&SelectedArmyUnitsDisplay::ShowSelectedArmy>(this);
  ShowSelectedArmy();
}

void SelectedArmyUnitsDisplay::ShowSelectedArmy() {
  const Shared<PlayerArmy> army = armySelector_->Selection();
  emptyArmyText_->SetActive(!army || army->IsEmpty());
  const auto library = GetDocument<EntityLibrary>();
  std::vector<Shared<Entity>> units;
  for (const std::string& id : army ? army->UnitIds() : std::vector<std::string>()) {
    if (const Entity* unit = library->Get(id)) units.emplace_back(library, unit);
  }
  if (data_ && *data_ == units) return;
  const bool canTurnCards = data_ && data_->size() == units.size() && IsActiveAndEnabled();
  const List<Shared<Entity>> list = MakeList(std::move(units));
  canTurnCards ? void(Start(UpdateData(list))) : SetData(list);
}

void SelectedArmyUnitsDisplay::OnRebuilt() {
  for (const Ref<UnitPortrait>& portrait : displays_) portrait->SetVisibleElements(visiblePortraitElements_);
}

}  // namespace game
