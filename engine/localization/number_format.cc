/*
 * Formats numbers with ICU in the manner of the current language. Both overloads take their
 * formatter from a cache keyed by language code, so a change of language takes effect at the next
 * call. If ICU reports an error, they fall back to `std::to_string`, which doesn't group digits.
 */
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

const icu::number::LocalizedNumberFormatter& GetNumberFormatter() {
  const std::string code = App::Current().GetTranslations().CurrentLanguage().Code;
  const auto [formatter, isNew] = App::Current().Global<NumberFormatters>().ByLanguage.try_emplace(code);
  if (isNew) {
    UErrorCode status = U_ZERO_ERROR;
    // An empty code, as before the first import, formats as English.
    formatter->second =
        icu::number::NumberFormatter::withLocale(icu::Locale::forLanguageTag(code.empty() ? "en" : code, status));
  }
  return formatter->second;
}

}  // namespace

std::string FormatNumber(int64_t number) {
  UErrorCode status = U_ZERO_ERROR;
  std::string text;
  GetNumberFormatter().formatInt(number, status).toTempString(status).toUTF8String(text);
  return U_SUCCESS(status) ? text : std::to_string(number);
}

std::string FormatNumber(double number, int decimals) {
  // These calls return a new formatter and leave the cached one as it is. Halves round away from
  // zero: 0.125 with two decimals gives "0.13" in English.
  const auto formatter =
      GetNumberFormatter().precision(icu::number::Precision::fixedFraction(decimals)).roundingMode(UNUM_ROUND_HALFUP);
  UErrorCode status = U_ZERO_ERROR;
  std::string text;
  formatter.formatDouble(number, status).toTempString(status).toUTF8String(text);
  return U_SUCCESS(status) ? text : std::to_string(number);
}

}  // namespace game
