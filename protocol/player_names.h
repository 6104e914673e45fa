// The rules for players' names, and for other texts that players show each other. The client applies them before it
// asks, and the server applies them again.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "schemas/configuration.pb.h"
#include "schemas/protocol/account.pb.h"

namespace game {

/// Why the player can't take the name, or nullopt if they can. Checks the length, the number of changes so far and
/// the banned words, in that order. Control characters, invisible ones, and white space at either end give `UNKNOWN`.
std::optional<dtos::account::ChangeNameFailed::Reason> CheckNameChange(std::string_view name, int32_t timesNameChanged,
                                                                       const core::GameConfig& config);

/// The same without the number of changes, for a player's first name.
bool IsValidName(std::string_view name, const core::GameConfig& config);
/// The same for the name of something else. The lengths count UTF-16 units.
bool IsValidName(std::string_view name, int32_t minLength, int32_t maxLength);

/// The rules for a longer text, which may have line breaks. In a name, the spaces don't count, so that nobody can spell
/// out a banned word with gaps; here they do, because harmless words in a row would often make one.
bool IsValidText(std::string_view text);

/// Whether the text has anything but spaces, control characters, accents without a letter and other invisible things.
bool IsVisible(std::string_view text);

/// The same for all ways to write a name in capital and small letters. For searches.
std::string FoldCase(std::string_view text);

/// Whether the text contains a banned word outside the allowed words. Ignores case.
bool HasProfanity(std::string_view input);

/// The same after removing all white space, which finds words that are spelt out with gaps.
bool ProfanityCheck(std::string_view input);

/// Removes white space from the start, from the end, and with `trimMiddle` from everywhere.
std::string TrimText(std::string_view input, bool trimStart, bool trimEnd, bool trimMiddle);

}  // namespace game
