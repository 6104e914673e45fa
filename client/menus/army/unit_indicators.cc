#include "client/menus/army/unit_indicators.h"

#include <algorithm>

#include "client/content/documents.h"
#include "client/player/campaigns/cached_data_service.h"
#include "client/player/data/player_data_service.h"
#include "client/player/units/unit_lookups.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/canvas/image.h"
#include "engine/localization/number_format.h"
#include "engine/text/label.h"
#include "master_data/unit_upgrades.h"
#include "schemas/configuration.pb.h"

namespace game {
namespace {

/// Why a unit has no bar of copies.
LocalizedString GetRemark(const Entity& unit) {
  switch (GetUnitAvailabillity(&unit)) {
    case UnitAvailabillity::Owned:
      return {"army_highest_level"};
    case UnitAvailabillity::InPool:
      return {"army_in_keys"};
    case UnitAvailabillity::Locked:
      return Services::Get<CachedDataService>().GetUnitUnlockLocation(unit.UID())->GetName();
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
  const core::UpgradeSettings& settings = GetDocument<core::GameConfig>()->unitupgrades();
  const Shared<dtos::inventory::Unit> owned = Services::Get<PlayerDataService>().Data().GetUnit(data_->UID());
  const auto upgrade = owned ? GetNextUpgrade(data_.get(), owned->level(), settings) : std::nullopt;
  copies_->SetActive(upgrade.has_value());
  remark_->Owner().SetActive(!upgrade);
  upgrade_->SetActive(upgrade && IsUpgradeAvailable(data_.get(), settings));
  if (upgrade) {
    ShowCopies(owned->xp(), upgrade->Xp);
  } else {
    remark_->SetLocalizedString(GetRemark(*data_));
  }
}

void UnitCopiesDisplay::ShowCopies(int32_t owned, int32_t needed) {
  amount_->SetText(FormatNumber(int64_t{owned}) + "/" + FormatNumber(int64_t{needed}));
  fill_->SetFillAmount(needed > 0 ? std::min(static_cast<float>(owned) / static_cast<float>(needed), 1.0f) : 1);
}

void UnitsOfInterestBadge::Describe(Fields& fields) {
  fields.Add("badge", badge_);
  fields.Add("count", count_);
}

void UnitsOfInterestBadge::OnStart() {
  Follow<&UnitsOfInterestBadge::Update>(Services::Get<PlayerDataService>().UnitsUpdated);
}

void UnitsOfInterestBadge::Update() {
  const int32_t count = Services::Get<PlayerDataService>().GetUnitsOfInterestCount();
  badge_->SetActive(count > 0);
  count_->SetText(FormatNumber(int64_t{count}));
}

}  // namespace game
