#include "client/menus/unit/unit_help.h"

#include <fmt/format.h>

#include "client/battle/steps/tip_data.h"
#include "engine/app/app.h"
#include "engine/localization/translations.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/units/name_components.h"

namespace game {

bool UnitHelpUtils::HasHelp(const Entity& unit) { return unit.TryGetComponent<UnitHelpComponent>(); }

EventData UnitHelpUtils::GetHelpPopupData(const Entity& unit) {
  const std::string base = GetNameBase(&unit).value_or("") + "_help";
  std::vector<std::string> texts;
  const auto getTerm = [&] { return fmt::format("{}_text_{}", base, texts.size()); };
  while (App::Current().GetTranslations().HasTerm(getTerm())) texts.push_back(getTerm());
  const auto& images = unit.TryGetComponent<UnitHelpComponent>()->Images();
  return std::make_shared<DataChannel>(
      DataChannel{{TIP_TITLE, base + "_title"},
                  {TIP_TEXTS, texts},
                  {TIP_IMAGES, std::vector<std::string>(images.begin(), images.end())}});
}

void UnitHelpButton::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("OpenHelp", &UnitHelpButton::OpenHelp);
}

void UnitHelpButton::OnDataChanged() { Owner().SetActive(data_ && UnitHelpUtils::HasHelp(*data_)); }

void UnitHelpButton::OpenHelp() { SendEvent(HELP_OUTPUT, UnitHelpUtils::GetHelpPopupData(*data_)); }

}  // namespace game
