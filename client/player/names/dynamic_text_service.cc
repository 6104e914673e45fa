#include "client/player/names/dynamic_text_service.h"

#include <fmt/format.h>

#include <algorithm>
#include <span>
#include <string_view>

#include "client/content/documents.h"
#include "engine/core/chance.h"
#include "schemas/configuration.pb.h"

namespace game {
namespace {

// Both are sorted by length.
// clang-format off
constexpr std::string_view NOUNS[] = {
    "axe", "lord", "lion", "claw", "wolf", "hero", "fire", "hawk", "fist", "mace", "rage", "doom", "halo", "liege",
    "knife", "ronin", "havoc", "tiger", "eagle", "chief", "angel", "storm", "hound", "raven", "rogue", "drake",
    "sabre", "aegis", "ruler", "lance", "sword", "blade", "shield", "savior", "legend", "slayer", "reaper", "wyvern",
    "dragon", "falcon", "dagger", "leader", "hammer", "knight", "paladin", "nemesis", "soldier", "warrior", "phoenix",
    "avenger", "tempest", "griffin", "panther", "monarch", "samurai", "duelist", "warlord", "guardian"};
constexpr std::string_view ADJECTIVES[] = {
    "red", "sun", "sky", "ice", "blue", "grey", "star", "dark", "fire", "dusk", "grim", "time", "moon", "iron",
    "atom", "earth", "black", "white", "night", "steel", "purple", "argent", "cobalt", "cosmic", "photon", "nebula",
    "shadow", "golden", "silver", "mighty", "astral", "electro", "thunder", "eternal", "freedom", "crimson",
    "freedom", "valiant", "quantum", "cerulean", "immortal"};
// clang-format on
static_assert(std::ranges::is_sorted(NOUNS, {}, &std::string_view::size) &&
              std::ranges::is_sorted(ADJECTIVES, {}, &std::string_view::size));

constexpr int MIN_LENGTH_FOR_TWO_WORDS = 11;

int WordLength(std::string_view word) { return static_cast<int>(word.size()); }

/// A random word that isn't too long, or an empty text if all are. The last of the words that are too short may be
/// picked as well, so that there is one even if none is long enough.
std::string_view PickWord(std::span<const std::string_view> sortedList, int minLength, int maxLength) {
  size_t start = 0;
  size_t end = 0;
  for (; end < sortedList.size() && (maxLength < 1 || WordLength(sortedList[end]) <= maxLength); ++end) {
    if (WordLength(sortedList[end]) < minLength) start = end;
  }
  return end == 0 ? "" : sortedList[start + Random().Index(end - start)];
}

std::string PickWords(int minLength, int maxLength) {
  if (maxLength <= 0) {
    const std::string_view adjective = PickWord(ADJECTIVES, minLength, maxLength);
    return fmt::format("{0} {1}", adjective, PickWord(NOUNS, minLength, maxLength));
  }
  if (maxLength < MIN_LENGTH_FOR_TWO_WORDS) return std::string(PickWord(NOUNS, minLength, maxLength));
  const std::string_view adjective = PickWord(ADJECTIVES, 0, maxLength - 1 - WordLength(NOUNS[0]));
  const int used = WordLength(adjective) + 1;
  return fmt::format("{0} {1}", adjective, PickWord(NOUNS, minLength - used, maxLength - used));
}

}  // namespace

std::string DynamicTextService::AutogenerateUserName(int minLength, int maxLength) const {
  if (minLength == CONFIGURED_LENGTH) minLength = GetDocument<core::GameConfig>()->namelengthmin();
  if (maxLength == CONFIGURED_LENGTH) maxLength = GetDocument<core::GameConfig>()->namelengthmax();
  std::string name = PickWords(minLength, maxLength);
  while (WordLength(name) < minLength) name += static_cast<char>('1' + Random().Index(9));
  return name;
}

}  // namespace game
