/*
 * Keeps the texts of all terms and looks them up in the current language. `ImportCsv` merges a
 * parsed table into what is already there, and `SetCurrentLanguage` moves the index that
 * `Translate` reads. Languages are only ever appended, so `current_` and the positions of earlier
 * texts stay valid. Each term has one entry per language, which lets `Translate` index without a
 * check.
 */
#include "engine/localization/translations.h"

#include <algorithm>
#include <utility>

namespace game {
namespace {

std::string_view NameWithoutRegion(std::string_view name) { return name.substr(0, name.find(" (")); }

std::string_view CodeWithoutRegion(std::string_view code) { return code.substr(0, code.find('-')); }

}  // namespace

void Translations::ImportCsv(std::string_view text, std::string_view fileName) {
  // Parsing comes before any change to the members, so a mistake leaves them untouched.
  TranslationFile file = TranslationFile::Parse(text, fileName);

  std::vector<size_t> languageOfColumn;
  for (const Language& language : file.Languages) {
    const auto known = std::ranges::find(languages_, language.Code, &Language::Code);
    // Taken before `push_back`, which may invalidate `known`. For a new language it is the old
    // size, the very place it is about to get: if "de" and "en" are known, a file with "en" and
    // "fr" gives 1 and 2.
    languageOfColumn.push_back(static_cast<size_t>(known - languages_.begin()));
    if (known == languages_.end()) languages_.push_back(language);
  }
  // Terms that the file lacks need empty entries for new languages too.
  for (auto& [term, texts] : terms_) texts.resize(languages_.size());
  for (TranslationFile::Row& row : file.Rows) {
    std::vector<std::string>& texts = terms_.try_emplace(row.Term, languages_.size()).first->second;
    for (size_t column = 0; column < row.Texts.size(); ++column) {
      // An empty field also overwrites an earlier text, and of two rows with the same term the
      // later one wins.
      texts[languageOfColumn[column]] = std::move(row.Texts[column]);
    }
  }
  Changed.Raise();
}

std::optional<std::string> Translations::Translate(std::string_view term) const {
  const auto found = terms_.find(term);
  if (found == terms_.end()) return std::nullopt;
  const std::vector<std::string>& texts = found->second;
  if (!texts[current_].empty()) return texts[current_];
  if (!texts[0].empty()) return texts[0];
  return std::nullopt;
}

bool Translations::SetCurrentLanguage(std::string_view nameOrCode) {
  const std::optional<size_t> index = FindLanguage(nameOrCode);
  if (!index) return false;
  if (std::exchange(current_, *index) != *index) Changed.Raise();
  return true;
}

std::optional<size_t> Translations::FindLanguage(std::string_view nameOrCode) const {
  auto found = std::ranges::find_if(
      languages_, [&](const Language& language) { return language.Name == nameOrCode || language.Code == nameOrCode; });
  // Exact matches go first, so that "en-CA" isn't caught by an "en" imported before it. In this
  // second pass the earliest import wins.
  if (found == languages_.end()) {
    found = std::ranges::find_if(languages_, [&](const Language& language) {
      return NameWithoutRegion(language.Name) == NameWithoutRegion(nameOrCode) ||
             CodeWithoutRegion(language.Code) == CodeWithoutRegion(nameOrCode);
    });
  }
  if (found == languages_.end()) return std::nullopt;
  return static_cast<size_t>(found - languages_.begin());
}

}  // namespace game
