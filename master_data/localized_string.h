#pragma once

#include <concepts>
#include <string>
#include <vector>

#include "schemas/localized_string.pb.h"

namespace game {

/// A variable's value whose rich-text tags are meant as tags. Never for anything that a player wrote.
struct Markup {
  std::string Text;
};

/// A text in the player's language: the translation of a term, with its variables filled in. The client shows it with
/// `DynamicLocalize`, or resolves it with `ToString`.
///
///     LocalizedString{"gift_from", {{"NAME", player.name()}, {"NUM", 1200}, {"ITEM", "currency_gold", true}}}
struct LocalizedString {
  struct Variable {
    enum class Kind {
      Literal,  // shown as it is written, even if it looks like a tag or a variable
      Number,   // digits, which are grouped by the rules of the language
      Term,     // translated first
      Markup,
    };

    Variable() = default;
    /// With `localize`, the replacement is a term itself.
    Variable(std::string key, std::string replacement, bool localize = false)
        : Key(std::move(key)), Replacement(std::move(replacement)), Is(localize ? Kind::Term : Kind::Literal) {}
    Variable(std::string key, std::integral auto number)
        : Key(std::move(key)), Replacement(std::to_string(number)), Is(Kind::Number) {}
    Variable(std::string key, Markup markup)
        : Key(std::move(key)), Replacement(std::move(markup.Text)), Is(Kind::Markup) {}

    bool Localize() const { return Is == Kind::Term; }
    bool operator==(const Variable&) const = default;

    std::string Key;  // stands between braces in the translation
    std::string Replacement;
    Kind Is = Kind::Literal;
  };

  std::string Term;
  std::vector<Variable> Variables = {};

  bool operator==(const LocalizedString&) const = default;
};

LocalizedString ToLocalizedString(const core::SLocalizedString& stored);
/// Numbers and markup are stored as literal texts.
core::SLocalizedString ToStored(const LocalizedString& text);

}  // namespace game
