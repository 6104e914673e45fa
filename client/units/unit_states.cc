#include "client/units/unit_states.h"

#include <fmt/format.h>

#include "client/player/campaigns/cached_data_service.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/text/localization.h"
#include "engine/app/services.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/units/houses.h"

namespace game {

namespace {

bool IsOwnedByPlayer(const Entity& unit) {
  return Services::Get<PlayerDataService>().Data().GetUnit(unit.UID()) != nullptr;
}

}  // namespace

void UnitStateDisplay::Describe(Fields& fields) { fields.Add("alertTriggered", EventTriggered); }

bool UnitStateDisplay::ValidateDrag(const DragHandler&) {
  const std::optional<Alert> alert = DragAlert();
  if (alert) EventTriggered.Raise(*alert);
  return !alert;
}

bool AvailableState::IsValid() const { return data_ && IsOwnedByPlayer(*data_); }

bool AlreadyEquipedState::IsValid() const {
  const auto army = Services::Get<PlayerDataService>().ActiveArmy();
  return data_ && army && army->Contains(data_->UID());
}

std::optional<Alert> AlreadyEquipedState::DragAlert() const {
  return Alert{"armybuilder_notification_alreadyequipped_title", "armybuilder_notification_alreadyequipped_message"};
}

void ConflictingHouseInArmyState::Describe(Fields& fields) {
  UnitStateDisplay::Describe(fields);
  fields.Add("houseStyles", houseStyles_);
  fields.Add("opposingHouseIcon", opposingHouseIcon_);
}

bool ConflictingHouseInArmyState::IsValid() const {
  const auto army = Services::Get<PlayerDataService>().ActiveArmy();
  const core::House house = GetHouse(data_.get());
  return army && house != core::NoHouse && army->ContainsBlockingHouse(house);
}

void ConflictingHouseInArmyState::OnDataChanged() {
  const core::House house = GetHouse(data_.get());
  if (house != core::NoHouse)
    opposingHouseIcon_->SetSprite(houseStyles_->GetEntry(GetOpposingHouse(house))->BlockedIcon);
}

std::optional<Alert> ConflictingHouseInArmyState::DragAlert() const {
  const core::House house = GetHouse(data_.get());
  if (house == core::NoHouse) return std::nullopt;
  const LocalizedString message{"armybuilder_notification_opposinghouses_message",
                                {{"ARG0", houseStyles_->GetEntry(house)->GetColoredHouseName()},
                                 {"ARG1", houseStyles_->GetEntry(GetOpposingHouse(house))->GetColoredHouseName()}}};
  return Alert{ToString(LocalizedString{"armybuilder_notification_opposinghouses_title"}), ToString(message), true};
}

void NotInInventoryState::Describe(Fields& fields) {
  UnitStateDisplay::Describe(fields);
  fields.Add("portraitGraphics", portraitGraphics_);
}

bool NotInInventoryState::IsValid() const { return data_ && !IsOwnedByPlayer(*data_); }

void NotInInventoryState::OnDataChanged() {
  unlockLocation_ = data_ ? Services::Get<CachedDataService>().GetUnitUnlockLocation(data_->UID()) : std::nullopt;
}

std::optional<Alert> NotInInventoryState::DragAlert() const {
  if (!unlockLocation_) return Alert{"generic_comingsoon", "generic_comingsoon"};
  if (HasBeenReached(*unlockLocation_)) {
    return Alert{"armybuilder_notification_notfound_title", "armybuilder_notification_notfound_message"};
  }
  if (unlockLocation_->Type == CampaignType::PVEEventCampaign) {
    const LocalizedString message{"armybuilder_notification_event_message", {{"ARG0", unlockLocation_->ToString()}}};
    return Alert{ToString(LocalizedString{"armybuilder_notification_locked_title"}), ToString(message), true};
  }
  const bool isInStory = unlockLocation_->Type == CampaignType::PVECampaign;
  const LocalizedString place{isInStory ? "main_button_campaign_progress" : "main_button_pvp_progress",
                              {{"NUM", unlockLocation_->CampaignId}}};
  return Alert{
      ToString(LocalizedString{"armybuilder_notification_locked_title"}),
      fmt::format("{0} {1}", ToString(LocalizedString{"armybuilder_notification_locked_message"}), ToString(place)),
      true};
}

void NotInInventoryState::OnEnabled() {
  portrait_ = portraitGraphics_->GetComponentInChildren<UnitPortrait>(Inactive::Include);
  originalPortraitTint_ = portrait_->Tint();
  originalPortraitElements_ = portrait_->VisibleElements();
  portrait_->SetTint(UnitPortrait::DisabledTint);
  portrait_->SetVisibleElements({UnitPortrait::ElementType::Image});
}

void NotInInventoryState::OnDisabled() {
  if (!portrait_) return;
  portrait_->SetTint(originalPortraitTint_);
  portrait_->SetVisibleElements(originalPortraitElements_);
}

}  // namespace game
