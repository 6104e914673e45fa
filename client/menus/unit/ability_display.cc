/*
 * Fills the ability part of a unit's screen anew whenever its unit changes. The active and the
 * passive power are handled apart, and each switches its objects on or off before writing into
 * them. A hero without an active power yet gets a text with the level that brings it.
 */
#include "client/menus/unit/ability_display.h"

#include "client/content/documents.h"
#include "client/player/units/unit_lookups.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/tooltips/tooltip.h"
#include "client/units/item_displays.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"
#include "simulation/units/hero_components.h"

namespace game {

void AbilityDisplay::Describe(Fields& fields) {
  UpgradeableUnitDisplay::Describe(fields);
  fields.Add("activePowerDisplay", activePowerDisplay_);
  fields.Add("abilityUnlockText", abilityUnlockText_);
  fields.Add("passivePowerDisplay", passivePowerDisplay_);
  fields.Add("description", description_);
}

void AbilityDisplay::OnDataChanged() {
  ShowActivePower();
  ShowPassivePower();
}

void AbilityDisplay::ShowActivePower() {
  const auto library = GetDocument<EntityLibrary>();
  // Shares ownership with the library, so the entity stays valid for as long as the tooltip holds
  // on to it.
  const Shared<Entity> power(library, library->Get(GetPower(data_.get(), GetRank(data_.get())).value_or("")));
  activePowerDisplay_->Owner().SetActive(power != nullptr);
  abilityUnlockText_->Owner().SetActive(!power && IsHero(data_.get()));
  if (power) {
    activePowerDisplay_->DisplayData(GetName(power.get()), GetDescription(power.get()), GetIcon(power.get()));
    TooltipData& tooltip = *activePowerDisplay_->GetComponentInChildren<Tooltip>()->ContentData();
    tooltip.TooltipEntity = power;
    tooltip.TooltipEntitySecondary = data_;
  } else if (const core::RankUpRequirement* first = GetRankUpRequirementForRank(data_.get(), 0)) {
    // Stored levels count from zero and shown ones from one: a stored 4 reads as 5.
    abilityUnlockText_->SetVariable("NUM", first->sunitlevel() + 1);
  }
}

void AbilityDisplay::ShowPassivePower() {
  const auto* passive = data_->TryGetComponent<PassivePowerComponent>();
  passivePowerDisplay_->Owner().SetActive(passive != nullptr);
  // Exactly one of the passive power and the description is visible.
  description_->SetActive(!passive);
  if (passive) passivePowerDisplay_->DisplayData(passive->Name(), passive->Description(), passive->Icon());
}

}  // namespace game
