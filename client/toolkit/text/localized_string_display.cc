/*
 * Hands its datum, a term with variables, to a DynamicLocalize, which translates it and follows
 * later changes of the language.
 */
#include "client/toolkit/text/localized_string_display.h"

#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"

namespace game {

void LocalizedStringDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("target", target_);
}

void LocalizedStringDisplay::OnDataChanged() {
  // The search includes inactive children, so a hidden caption gets its text too. The result is
  // kept for later data.
  if (!target_) target_ = GetComponentInChildren<DynamicLocalize>(Inactive::Include);
  target_->SetLocalizedString(data_);
}

}  // namespace game
