/*
 * Gathers what a campaign difficulty or an arena can bring and shows it on the rewards screen. A
 * `RewardProvider` travels in the event's data to `RewardScreen::ReceiveInput`, and setting it
 * leads to `OnDataChanged`. There the ids become keys and units. The keys are shown in every case;
 * below them comes either the banner for all units of a house or kind, or the lists of units and
 * catalysts. A click on a key sends that key as an event.
 */
#include "client/menus/campaign/reward_screen.h"

#include <algorithm>

#include "client/content/documents.h"
#include "client/player/keys/player_keys.h"
#include "client/toolkit/displays/select_object_event.h"
#include "client/toolkit/effects/animation_helpers.h"
#include "client/toolkit/effects/gradient.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"

namespace game {

// The units are those of the whole campaign, while the keys belong to the one difficulty.
// `difficulty` has to exist in the campaign, as `at` does not tolerate a missing one.
RewardProvider RewardProvider::ForDifficulty(const Campaign& campaign, int32_t difficulty) {
  return {{GetDifficultyName(difficulty)},
          GetUnlockableUnitIds(campaign),
          GetRewardKeyIds(campaign.Difficulties().at(difficulty)),
          CampaignAsset::Load(campaign)};
}

// Without an asset `RewardScreen` has no style to go by, and lists the units one by one.
RewardProvider RewardProvider::ForArena(const core::Arena& arena) {
  return {{GetTitle(arena)}, GetUnlockableUnitIds(arena), GetRewardKeyIds(arena), nullptr};
}

void RewardAllUnitsFromHouseDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("houseStyles", houseStyles_);
  fields.Add("copyText", copyText_);
  fields.Add("rewardStyleImage", rewardStyleImage_);
  fields.Add("emblem", emblem_);
  fields.Add("background", background_);
}

void RewardAllUnitsFromHouseDisplay::OnDataChanged() {
  using enum CampaignAsset::RewardDisplayStyle;
  const auto showHouse = [&](core::House house) {
    // The library needs an entry for each of the four houses used below, because the result is
    // read unchecked.
    const HouseStyle* style = houseStyles_->GetEntry(house);
    copyText_->SetVariable("HOUSE", Term{style->HouseNameTerm.Key});
    copyText_->SetTerm("rewards_all_from_house");
    const HouseStyle::Gradient& colors = style->GetGradient(HouseStyle::GradientType::UnitFrame);
    if (background_) {
      // The first two corners take the primary colour and the last two the secondary, so the
      // colour runs from one pair to the other.
      background_->SetCorners({colors.PrimaryColor, colors.PrimaryColor, colors.SecondaryColor, colors.SecondaryColor});
    }
  };
  switch (data_->RewardsStyle) {
    case WILL:
      showHouse(core::Will);
      break;
    case SPIRIT:
      showHouse(core::Spirit);
      break;
    case ENTROPY:
      showHouse(core::Entropy);
      break;
    case RAGE:
      showHouse(core::Rage);
      break;
    case SOLDIER:
      // The kinds of unit belong to no single house, so only the text changes and the background
      // is left alone.
      copyText_->SetTerm("rewards_all_soldier_units");
      break;
    case WARMACHINE:
      copyText_->SetTerm("rewards_all_warmachine_units");
      break;
    case CHOSEN:
      copyText_->SetTerm("rewards_all_chosen_units");
      break;
    // `RewardScreen` doesn't pass on an asset of this style; it shows the lists instead.
    case NORMAL:
      break;
  }
  rewardStyleImage_->SetSprite(data_->CampaignStyle.Icon);
  if (emblem_) emblem_->SetSprite(data_->CampaignStyle.Icon);
}

void RewardScreen::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("title", title_);
  fields.Add("keyRewards", keyRewards_);
  fields.Add("units", units_);
  fields.Add("unitRewards", unitRewards_);
  fields.Add("catalystRewards", catalystRewards_);
  fields.Add("allUnitsDisplay", allUnitsDisplay_);
}

void RewardScreen::ReceiveInput(const std::string&, const EventData& eventData) {
  // An event without rewards falls back on the present data, so the screen keeps what it showed.
  SetData(eventData->Get(REWARDPROVIDER_KEY, Data()));
}

void RewardScreen::OnDataChanged() {
  title_->SetLocalizedString(data_.Name);
  std::vector<Shared<core::GachaKey>> keys;
  for (const std::string& id : data_.KeyIds) {
    // Ids for which there is no key are left out.
    if (const Shared<core::GachaKey> key = PlayerKeys::GetKey(id)) keys.push_back(key);
  }
  // Keys of the same type keep the order of `KeyIds`: types 2, 1, 2 become 1, then the first 2,
  // then the other.
  std::ranges::stable_sort(keys, {}, [](const auto& key) { return key->type(); });
  keyRewards_->SetData(MakeList(std::move(keys)));
  float delay = FIRST_KEY_DELAY;
  // Has to follow `SetData`, so that the animations found are those of the new keys. They start
  // after 0.2, 0.32, 0.44 seconds and so on.
  for (const auto& key : keyRewards_->Owner().GetComponentsInChildren<DelayedAnimationPlay>()) {
    key->PlayAfterDelay(delay);
    delay += KEY_INTERVAL;
  }

  const bool hasAllUnits = data_.Asset && data_.Asset->RewardsStyle != CampaignAsset::RewardDisplayStyle::NORMAL;
  allUnitsDisplay_->Owner().SetActive(hasAllUnits);
  units_->SetActive(!hasAllUnits);
  // The unit lists keep their former data here, which does no harm to the display, as `units_`
  // hides them both.
  if (hasAllUnits) return allUnitsDisplay_->SetData(data_.Asset);

  const auto blueprints = GetDocument<EntityLibrary>();
  std::vector<Shared<Entity>> units, catalysts;
  for (const std::string& id : data_.UnlockableUnitIds) {
    const Entity* unit = blueprints->Get(id);
    // Ids the library doesn't know are dropped. The rest is split, since catalysts have a display
    // of their own.
    if (unit) (IsCatalyst(unit) ? catalysts : units).emplace_back(blueprints, unit);
  }
  // Only the catalysts' display disappears when it is empty; the one for units stays active.
  catalystRewards_->Owner().SetActive(!catalysts.empty());
  unitRewards_->SetData(MakeList(std::move(units)));
  catalystRewards_->SetData(MakeList(std::move(catalysts)));
}

void RewardKeyDisplay::OnPointerClick(PointerEventData&) {
  // Sent from this object, with the key itself as the content.
  SelectObjectEvent<Shared<core::GachaKey>>{data_}.Send(Owner());
}

}  // namespace game
