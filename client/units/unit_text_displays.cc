#include "client/units/unit_text_displays.h"

#include "client/player/units/unit_lookups.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/localization/number_format.h"
#include "engine/localization/translations.h"
#include "engine/text/label.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

bool UnitNameDisplay::TryDisplayData(const NameComponent& component) {
  GetComponent<DynamicLocalize>()->SetTerm(component.Name());
  return true;
}

bool UnitTitleDisplay::TryDisplayData(const NameComponent& component) {
  if (component.Name().empty()) return false;
  const std::string subtitle = GetSubtitle(data_.get());
  const Ref<DynamicLocalize> label = GetComponent<DynamicLocalize>();
  if (App::Current().GetTranslations().HasTerm(subtitle)) {
    label->SetLocalizedString(
        {NAME_AND_SUBTITLE_FORMAT_TERM, {{"NAME", component.Name(), true}, {"SUBTITLE", subtitle, true}}});
  } else {
    label->SetTerm(component.Name());
  }
  return true;
}

bool PowerOwnerName::TryDisplayData(const NameComponent& component) {
  GetComponent<DynamicLocalize>()->SetLocalizedString({"activepower_owner", {{"ARG0", component.Name(), true}}});
  return true;
}

void BaseEntityInfoDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("hideIfUnavailable", hideIfUnavailable_);
}

void BaseEntityInfoDisplay::OnDataChanged() {
  const std::string base = data_ ? GetNameBase(data_.get()).value_or("") : "";
  const std::string term = base + InfoPostfix();
  const bool isKnown = !base.empty() && App::Current().GetTranslations().HasTerm(term);
  if (isKnown) GetComponent<DynamicLocalize>()->SetTerm(term);
  Root().SetActive(isKnown || !hideIfUnavailable_);
}

void UnitLevelDisplay::OnDataChanged() {
  GetComponent<Label>()->SetText(data_ ? std::to_string(GetLevel(data_.get())) : "");
}

void UnitCooldownDisplay::OnDataChanged() {
  if (!data_) return;
  const Fixed cooldown = GetDeployCooldown(data_.get(), GetLevel(data_.get()));
  GetComponent<Label>()->SetText(
      FormatNumber(static_cast<double>(cooldown), cooldown == Fixed::Floor(cooldown) ? 0 : 1));
}

}  // namespace game
