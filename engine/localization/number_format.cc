#include "engine/localization/number_format.h"

#include <unicode/numberformatter.h>

#include <map>

#include "engine/app/app.h"

namespace game {
namespace {

/// Setting a formatter up takes far longer than using it.
struct NumberFormatters {
  std::map<std::string, icu::number::LocalizedNumberFormatter> ByLanguage;
};

}  // namespace

std::string FormatNumber(int64_t number) {
  const std::string code = App::Current().GetTranslations().CurrentLanguage().Code;
  const auto [formatter, isNew] = App::Current().Global<NumberFormatters>().ByLanguage.try_emplace(code);
  UErrorCode status = U_ZERO_ERROR;
  if (isNew) {
    formatter->second =
        icu::number::NumberFormatter::withLocale(icu::Locale::forLanguageTag(code.empty() ? "en" : code, status));
  }
  std::string text;
  formatter->second.formatInt(number, status).toTempString(status).toUTF8String(text);
  return U_SUCCESS(status) ? text : std::to_string(number);
}

}  // namespace game
