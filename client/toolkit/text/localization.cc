/*
 * Translates terms and puts the texts of variables in place of their keys. ToString and
 * ToPlainText share one path and differ only in whether literals are escaped for rich text.
 * GetVariableText decides how a single variable reads, and FillVariables decides where it goes,
 * taking the variables in their order. Callers can pass FillVariables their own function for the
 * text, as DynamicLocalize does to run its decorators.
 */
#include "client/toolkit/text/localization.h"

#include <fmt/format.h>

#include "base/text.h"
#include "engine/app/app.h"
#include "engine/text/rich_text.h"
#include "engine/text/unicode.h"

namespace game {
namespace {

std::string ResolveLocalizedString(const LocalizedString& text, bool isRichText) {
  if (const auto translation = App::Current().GetTranslations().Translate(text.Term)) {
    return FillVariables(*translation, text.Variables,
                         [&](const auto& variable) { return GetVariableText(variable, isRichText); });
  }
  // For a missing translation, the term gift_from with NUM = 3 gives "[gift_from -> NUM: 3]".
  std::string marker = fmt::format("[{}{}", text.Term, text.Variables.empty() ? "" : " -> ");
  for (const auto& variable : text.Variables) marker += fmt::format("{}: {}", variable.Key, variable.Replacement);
  marker += "]";
  // The marker is escaped as a whole, because the values in it are raw and could contain tags.
  return isRichText ? EscapeRichText(marker) : marker;
}

}  // namespace

std::string ToString(const LocalizedString& text) { return ResolveLocalizedString(text, true); }

std::string ToPlainText(const LocalizedString& text) { return ResolveLocalizedString(text, false); }

std::string CanonizeKey(std::string_view key) {
  constexpr std::string_view BLANKS = " \t\r\n";
  // For a key of blanks alone, the search returns npos, which min turns into the full length. The
  // next search then also finds nothing, and npos + 1 is 0, so the key ends up empty and the
  // result is "{}".
  key.remove_prefix(std::min(key.find_first_not_of(BLANKS), key.size()));
  key = key.substr(0, key.find_last_not_of(BLANKS) + 1);

  // Not by the rules of the player's language: in Turkish, "time" wouldn't become "TIME".
  std::string canonical = ToUpperCase(key);
  // Braces are added only where they are missing, so a canonical key comes out unchanged and can
  // be passed in again.
  if (!canonical.starts_with('{')) canonical.insert(canonical.begin(), '{');
  if (!canonical.ends_with('}')) canonical += '}';
  return canonical;
}

std::string GetVariableText(const LocalizedString::Variable& variable, bool isRichText) {
  using Kind = LocalizedString::Variable::Kind;
  switch (variable.Is) {
    case Kind::Literal:
      return isRichText ? EscapeRichText(variable.Replacement) : variable.Replacement;
    case Kind::Number: {
      const std::optional<int64_t> number = ParseNumber<int64_t>(variable.Replacement);
      // A number that can't be parsed is shown as it was given.
      return number ? FormatNumber(*number) : variable.Replacement;
    }
    case Kind::Term:
      return App::Current().GetTranslations().Translate(variable.Replacement).value_or("");
    // Markup is returned as it stands, without escaping, so its tags take effect.
    case Kind::Markup:
      break;
  }
  return variable.Replacement;
}

std::string FillVariables(std::string_view text, std::span<const LocalizedString::Variable> variables,
                          const std::function<std::string(const LocalizedString::Variable&)>& getText) {
  // Ends the recursion, which drops one variable at each level. A text without a brace can't
  // contain a key and is returned at once.
  if (variables.empty() || text.find('{') == std::string_view::npos) return std::string(text);
  const LocalizedString::Variable& variable = variables.front();
  const auto fillLater = [&](std::string_view piece) { return FillVariables(piece, variables.subspan(1), getText); };

  // The later variables see only the pieces between this one's places, so they can't change a literal.
  const std::string key = CanonizeKey(variable.Key);
  std::string filled;
  for (size_t place = text.find(key); place != std::string_view::npos; place = text.find(key)) {
    // Asked for at each place, and not at all for a variable that the text doesn't mention.
    const std::string value = getText(variable);
    filled += fillLater(text.substr(0, place));
    // Take "{A} and {B}" with B = 3. If A is the literal "{B}", the result is "{B} and 3", but if
    // A is markup with the same content, it is "3 and 3".
    filled += variable.Is == LocalizedString::Variable::Kind::Literal ? value : fillLater(value);
    // Moves past the key without looking into the value, so a value that contains its own key
    // can't make the loop endless.
    text.remove_prefix(place + key.size());
  }
  return filled + fillLater(text);
}

}  // namespace game
