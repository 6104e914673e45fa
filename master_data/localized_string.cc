#include "master_data/localized_string.h"

namespace game {

LocalizedString ToLocalizedString(const core::SLocalizedString& stored) {
  LocalizedString text{stored.term(), {}};
  for (const auto& variable : stored.variables()) {
    text.Variables.push_back({variable.key(), variable.replacement(), variable.localize()});
  }
  return text;
}

core::SLocalizedString ToStored(const LocalizedString& text) {
  core::SLocalizedString stored;
  stored.set_term(text.Term);
  for (const LocalizedString::Variable& variable : text.Variables) {
    auto* added = stored.add_variables();
    added->set_key(variable.Key);
    added->set_replacement(variable.Replacement);
    added->set_localize(variable.Localize());
  }
  return stored;
}

}  // namespace game
