#include "client/menus/army/unit_indicators.h"

#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/number_text.h"
#include "client/units/unit_progression_display.h"
#include "engine/canvas/image.h"
#include "engine/text/label.h"
#include "simulation/entities/entity.h"

namespace game {
namespace {

/// Why a unit has no bar of copies.
LocalizedString GetRemark(const UnitProgress& progress) {
  switch (progress.Availabillity) {
    case UnitAvailabillity::Owned:
      return {"army_highest_level"};
    case UnitAvailabillity::InPool:
      return {"army_in_keys"};
    case UnitAvailabillity::Locked:
      return progress.UnlockLocation->GetName();
    case UnitAvailabillity::Unavailable:
      break;
  }
  return {"generic_comingsoon"};
}

}  // namespace

void UnitLockedIndicator::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("generalLock", generalLock_);
  fields.Add("key", key_);
}

void UnitLockedIndicator::OnDataChanged() {
  if (!data_) return;
  const UnitAvailabillity availabillity = GetUnitAvailabillity(data_.get());
  const bool isLocked = availabillity == UnitAvailabillity::Unavailable || availabillity == UnitAvailabillity::Locked;
  generalLock_->SetActive(isLocked);
  if (key_) key_->SetActive(!isLocked);
}

void UnitNewIndicator::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("indicator", indicator_);
}

void UnitNewIndicator::Update() {
  const LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
  indicator_->SetActive(data_ && player.GetUnit(data_->UID()) && player.IsNewUnit(data_->UID()));
}

void UnitSelector::OnPointerClick(PointerEventData&) {
  if (data_) SelectEntityEvent{data_}.Send(Owner());
}

void UnitCopiesDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("copies", copies_);
  fields.Add("amount", amount_);
  fields.Add("fill", fill_);
  fields.Add("upgrade", upgrade_);
  fields.Add("remark", remark_);
}

void UnitCopiesDisplay::OnDataChanged() {
  if (!data_) return;
  const UnitProgress progress = GetUnitProgress(data_.get());
  const bool hasNextLevel = progress.RequiredXp > 0;
  copies_->SetActive(hasNextLevel);
  remark_->Owner().SetActive(!hasNextLevel);
  if (!hasNextLevel) return remark_->SetLocalizedString(GetRemark(progress));
  ShowNumbers(*amount_, "{}/{}", {progress.CurrentXp, progress.RequiredXp});
  fill_->SetFillAmount(static_cast<float>(progress.CurrentXp) / static_cast<float>(progress.RequiredXp));
  upgrade_->SetActive(progress.HasEnoughXp() && progress.HasEnoughCatalysts());
}

}  // namespace game
