/*
 * Collects the mistakes in a translation table as text instead of stopping at the first. A parse
 * error is the exception, since there are no rows to look at then. Otherwise each row is tested
 * for a repeated term and then goes to `CheckTexts`, which compares the variables of its texts by
 * means of `ListVariables`. Findings come in the order of the rows.
 */
#include "engine/localization/translation_check.h"

#include <fmt/format.h>

#include <map>
#include <optional>
#include <set>

#include "base/yaml.h"
#include "engine/localization/translation_file.h"

namespace game {
namespace {

/// The distinct variables of a text in sorted order, as in "{COUNT} {NAME}".
std::string ListVariables(std::string_view text) {
  std::set<std::string_view> variables;
  size_t open = std::string_view::npos;
  for (size_t i = 0; i < text.size(); ++i) {
    if (text[i] == '{') {
      // A later brace replaces one that is still open, so "{a {COUNT}" yields only "{COUNT}".
      open = i;
    } else if (text[i] == '}' && open != std::string_view::npos) {
      variables.insert(text.substr(open, i + 1 - open));
      open = std::string_view::npos;
    }
  }
  return variables.empty() ? "no variables" : fmt::to_string(fmt::join(variables, " "));
}

// Needs an entry in `row.Texts` for each language, which `TranslationFile::Parse` ensures by
// refusing rows of another length.
void CheckTexts(const TranslationFile::Row& row, const std::vector<Language>& languages,
                std::vector<std::string>& findings) {
  std::optional<size_t> reference;  // the first language that has a text
  for (size_t i = 0; i < languages.size(); ++i) {
    if (row.Texts[i].empty()) {
      findings.push_back(fmt::format("{}: '{}' has no text in {}", row.Start.ToString(), row.Term, languages[i].Name));
      continue;
    }
    // The first language may lack the text. With "", "{A}" and "{B}", the third text is compared
    // with the second.
    if (!reference) reference = i;
    const std::string expected = ListVariables(row.Texts[*reference]);
    const std::string actual = ListVariables(row.Texts[i]);
    if (actual == expected) continue;
    findings.push_back(fmt::format("{}: '{}' has {} in {}, but {} in {}", row.Start.ToString(), row.Term, expected,
                                   languages[*reference].Name, actual, languages[i].Name));
  }
}

}  // namespace

std::vector<std::string> CheckTranslations(std::string_view text, std::string_view fileName) {
  TranslationFile file;
  try {
    file = TranslationFile::Parse(text, fileName);
  } catch (const SourceError& error) {
    return {error.what()};
  }

  std::vector<std::string> findings;
  std::map<std::string_view, int> lineOfTerm;
  for (const TranslationFile::Row& row : file.Rows) {
    // `emplace` keeps the first entry, so a third definition also refers to the first one's line.
    // The keys are views into `file.Rows`, which must not change during the loop.
    const auto [first, isNew] = lineOfTerm.emplace(row.Term, row.Start.Line);
    if (!isNew) {
      findings.push_back(
          fmt::format("{}: '{}' is already defined in line {}", row.Start.ToString(), row.Term, first->second));
    }
    CheckTexts(row, file.Languages, findings);
  }
  return findings;
}

}  // namespace game
