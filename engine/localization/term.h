#pragma once

#include <string>

namespace game {

/// The key of a text in the translation table. As a field, it makes the check of the content look the key up.
struct Term {
  std::string Key;  // empty for no text

  bool operator==(const Term&) const = default;
};

}  // namespace game
