#include "client/menus/unit/unit_help_button.h"

#include <fmt/format.h>

#include "client/battle/steps/show_zoziz_tip_flow_behaviour.h"
#include "engine/app/app.h"
#include "engine/localization/translations.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/units/name_components.h"

namespace game {

void UnitHelpButton::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("OpenHelp", &UnitHelpButton::OpenHelp);
}

void UnitHelpButton::OnDataChanged() { Owner().SetActive(data_ && data_->TryGetComponent<UnitHelpComponent>()); }

void UnitHelpButton::OpenHelp() {
  const std::string base = GetNameBase(data_.get()).value_or("") + "_help";
  std::vector<std::string> texts;
  const auto getTerm = [&] { return fmt::format("{}_text_{}", base, texts.size()); };
  while (App::Current().GetTranslations().HasTerm(getTerm())) texts.push_back(getTerm());
  const auto& images = data_->TryGetComponent<UnitHelpComponent>()->Images();
  SendEvent(HELP_OUTPUT,
            {{ShowZozizTipFlowBehaviour::TIP_TITLE, base + "_title"},
             {ShowZozizTipFlowBehaviour::TIP_TEXTS, texts},
             {ShowZozizTipFlowBehaviour::TIP_IMAGES, std::vector<std::string>(images.begin(), images.end())}});
}

}  // namespace game
