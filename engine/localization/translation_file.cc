/*
 * Turns the text of a translation table into languages and rows, where `Texts[i]` belongs to
 * `Languages[i]`. `ParseCsv` splits the text, `ParseLanguages` reads the header column by column,
 * and `Parse` then holds each further row to the header's width. The first mistake ends the import
 * with the line it belongs to, so a caller gets either a complete file or an exception.
 */
#include "engine/localization/translation_file.h"

#include <fmt/format.h>
#include <unicode/locid.h>
#include <unicode/unistr.h>

#include <algorithm>
#include <memory>
#include <utility>

#include "engine/localization/csv.h"

namespace game {
namespace {

Language ParseLanguage(const std::string& heading, const SourceLine& line) {
  // The last " [" counts, so a name may hold brackets itself. In "English [en]" it is at 7, and
  // the code is the 12 - 7 - 3 = 2 characters from 9 on.
  const size_t bracket = heading.rfind(" [");
  if (bracket == std::string::npos || bracket == 0 || !heading.ends_with(']')) {
    line.Fail(fmt::format("'{}' is not a language with its code, such as 'English [en]'", heading));
  }
  Language language;
  language.Name = heading.substr(0, bracket);
  language.Code = heading.substr(bracket + 2, heading.size() - bracket - 3);

  UErrorCode status = U_ZERO_ERROR;
  const icu::Locale locale = icu::Locale::forLanguageTag(language.Code, status);
  // An empty code, as in "English []", is refused even if ICU accepts it.
  if (U_FAILURE(status) || language.Code.empty()) {
    line.Fail(fmt::format("'{}' is not a language code, such as 'en' or 'pt-BR'", language.Code));
  }
  icu::UnicodeString ownName;
  locale.getDisplayName(locale, ownName).toUTF8String(language.OwnName);
  return language;
}

std::vector<Language> ParseLanguages(const CsvRow& header) {
  if (header.Fields.size() < 2 || header.Fields[0] != "Key") {
    header.Start.Fail("the first row must be 'Key' and the languages, such as 'Key,English [en]'");
  }
  std::vector<Language> languages;
  for (size_t column = 1; column < header.Fields.size(); ++column) {
    Language language = ParseLanguage(header.Fields[column], header.Start);
    // One match is enough, because `Translations` finds a language by its name as well as by its
    // code.
    const auto isSame = [&](const Language& other) {
      return other.Code == language.Code || other.Name == language.Name;
    };
    if (std::ranges::any_of(languages, isSame)) {
      header.Start.Fail(fmt::format("the language '{}' is listed twice", header.Fields[column]));
    }
    languages.push_back(std::move(language));
  }
  return languages;
}

}  // namespace

TranslationFile TranslationFile::Parse(std::string_view text, std::string_view fileName) {
  std::vector<CsvRow> rows = ParseCsv(text, fileName);
  if (rows.empty()) SourceLine{std::make_shared<const std::string>(fileName), 1}.Fail("the table is empty");

  TranslationFile file;
  file.Languages = ParseLanguages(rows[0]);
  const size_t columns = rows[0].Fields.size();
  for (size_t i = 1; i < rows.size(); ++i) {
    auto& [start, fields] = rows[i];
    // Under a header of two columns, the unquoted row "greeting,Hello, you" has three fields and
    // fails here.
    if (fields.size() != columns) {
      start.Fail(fmt::format("expected {} fields, found {}; a text with a comma needs quotes", columns, fields.size()));
    }
    if (fields[0].empty()) start.Fail("the term is missing");
    // Leaving out the term moves column 1 to `Texts[0]`, in step with `Languages`.
    file.Rows.push_back({start, fields[0], {fields.begin() + 1, fields.end()}});
  }
  return file;
}

}  // namespace game
