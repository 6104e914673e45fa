#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>

#include "engine/localization/number_format.h"
#include "engine/localization/term.h"
#include "master_data/localized_string.h"

namespace game {

// Turns terms and variables into texts in the current language. A label on screen should get the term and the variables
// instead (see dynamic_localize.h), so that it follows a change of language.

/// For a label with rich text, which is the default. A term without a translation is shown in square brackets.
std::string ToString(const LocalizedString& text);
/// The same for a place that knows no tags, such as a notification of the system.
std::string ToPlainText(const LocalizedString& text);

/// How a variable is written in a translation: "num" becomes "{NUM}".
std::string CanonizeKey(std::string_view key);

/// The variable as the player is to read it. A term without a translation gives an empty text.
std::string GetVariableText(const LocalizedString::Variable& variable, bool isRichText);

/// Puts each variable's text in place of its key. A term or markup may contain the keys of later variables.
std::string FillVariables(std::string_view text, std::span<const LocalizedString::Variable> variables,
                          const std::function<std::string(const LocalizedString::Variable&)>& getText);

}  // namespace game
