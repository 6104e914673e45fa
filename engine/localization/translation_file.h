#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/yaml.h"

namespace game {

struct Language {
  std::string Name;     // as the table's header has it: "German" or "English (Canada)"
  std::string Code;     // "de" or "en-CA"
  std::string OwnName;  // what the language calls itself: "Deutsch"
};

/// A translation table as designers write it: comma-separated values with a row for each term.
///
///     Key,English [en],Deutsch [de]
///     greeting,"Hello, {NAME}!",Hallo {NAME}!
struct TranslationFile {
  struct Row {
    SourceLine Start;
    std::string Term;
    std::vector<std::string> Texts;  // one for each language; empty where a translation is missing
  };

  /// Throws a `SourceError` for a mistake.
  static TranslationFile Parse(std::string_view text, std::string_view fileName);

  std::vector<Language> Languages;
  std::vector<Row> Rows;
};

}  // namespace game
