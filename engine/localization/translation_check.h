#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace game {

/// Lists what is wrong with a `TranslationFile`, each finding as "file:line: problem": a term that is defined twice, a
/// missing translation, and `{VARIABLES}` that differ between languages. If the file can't be imported at all, the
/// reason is the only finding.
std::vector<std::string> CheckTranslations(std::string_view text, std::string_view fileName);

}  // namespace game
