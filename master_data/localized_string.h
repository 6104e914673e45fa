#pragma once

#include <string>
#include <vector>

#include "schemas/localized_string.pb.h"

namespace game {

/// A text in the player's language: the translation of a term, with its variables filled in.
struct LocalizedString {
  struct Variable {
    std::string Key;  // stands between braces in the translation
    std::string Replacement;
    bool Localize = false;  // the replacement is a term itself
    bool operator==(const Variable&) const = default;
  };

  std::string Term;
  std::vector<Variable> Variables;
  bool operator==(const LocalizedString&) const = default;
};

LocalizedString ToLocalizedString(const core::SLocalizedString& stored);
core::SLocalizedString ToStored(const LocalizedString& text);

}  // namespace game
