#include "client/menus/unit/unit_inspection_screen.h"

#include <algorithm>

#include "client/player/units/unit_lookups.h"
#include "client/units/unit_inspect_model_display.h"
#include "simulation/entities/entity.h"

namespace game {

void UnitInspectionScreen::Describe(Fields& fields) {
  CompoundObjectDisplay::Describe(fields);
  fields.Add("modelOffset", modelOffset_);
}

void UnitInspectionScreen::OnCreated() {
  Services::Get<PlayerDataService>().UnitsUpgraded.Subscribe<&UnitInspectionScreen::OnUnitsUpgraded>(this);
}

void UnitInspectionScreen::ReceiveUnit(const DataChannel& data) {
  if (const Shared<Entity> unit = data.Get(UNIT_DATA)) SetData(unit);
}

void UnitInspectionScreen::OnDataChanged() {
  CompoundObjectDisplay::OnDataChanged();
  PlayerDataService& player = Services::Get<PlayerDataService>();
  if (player.Data().GetUnit(data_->UID())) player.MarkUnitUsed(data_->UID());  // others are still new once they are won
  displayedUnitRank_ = GetRank(data_.get());
  if (const auto model = GetComponentInChildren<UnitInspectModelDisplay>()) model->DisplayModel({data_, modelOffset_});
}

void UnitInspectionScreen::OnUnitsUpgraded(const LocalPlayerData::UnitList& units) {
  if (!data_ || std::ranges::none_of(units, [&](const auto& unit) { return unit->id() == data_->UID(); })) return;
  const int32_t rank = GetRank(data_.get());
  const bool isRankUp = rank > displayedUnitRank_;
  displayedUnitRank_ = rank;
  for (const Ref<IUpgradeDisplay>& display : GetComponentsInChildren<IUpgradeDisplay>(Inactive::Include)) {
    if (display) display->OnUnitUpgraded(isRankUp);
  }
}

}  // namespace game
