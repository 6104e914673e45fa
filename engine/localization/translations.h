#pragma once

#include <cstddef>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "engine/localization/translation_file.h"

namespace game {

/// All texts that the player reads, by term and language.
class Translations {
 public:
  /// For each term its texts, in the order of `Languages`. A missing translation is empty.
  using Table = std::map<std::string, std::vector<std::string>, std::less<>>;

  /// Imports a `TranslationFile`. Its texts replace the earlier ones; terms and languages that it lacks stay, and so
  /// does the current language. A mistake throws a `SourceError` and changes nothing.
  void ImportCsv(std::string_view text, std::string_view fileName);

  bool HasTerm(std::string_view term) const { return terms_.contains(term); }
  /// The text in the current language, or else in the first language. None if neither has one.
  std::optional<std::string> Translate(std::string_view term) const;
  const Table& Terms() const { return terms_; }

  /// In the order in which they were imported.
  const std::vector<Language>& Languages() const { return languages_; }
  /// The first language until another is set. Before the first import, its names and code are empty.
  Language CurrentLanguage() const { return languages_.empty() ? Language() : languages_[current_]; }
  /// Without an exact match the region is ignored, so "de-AT" finds "de", and "English" finds "English (Canada)".
  /// Returns false, and changes nothing, if there is no such language.
  bool SetCurrentLanguage(std::string_view nameOrCode);

  /// Raised after an import and after a change of language: every text on screen may be out of date.
  Event<> Changed;

 private:
  std::optional<size_t> FindLanguage(std::string_view nameOrCode) const;

  std::vector<Language> languages_;
  Table terms_;
  size_t current_ = 0;
};

}  // namespace game
