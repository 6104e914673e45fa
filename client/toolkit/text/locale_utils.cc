/*
 * Maps the device's language to the server's code, first through a table of renamed codes and then
 * through a list of codes that stay as they are. For example, "hr" gives "sh", "de" stays "de",
 * and "ga" is in neither and gives "unknown".
 */
#include "client/toolkit/text/locale_utils.h"

#include <algorithm>
#include <string_view>

#include "base/text.h"

namespace game {

std::string IsoLanguage(const DeviceFacts& device) {
  constexpr std::pair<std::string_view, std::string_view> RENAMED[] = {
      {"be", "by"}, {"he", "iw"}, {"id", "in"}, {"nb", "no"}, {"nn", "no"}, {"bs", "sh"}, {"hr", "sh"}, {"sr", "sh"}};
  constexpr std::string_view UNCHANGED =
      "af ar bg ca cs da de el en es et eu fi fo fr hu in is it iw ja ko lt lv nl no pl pt ro ru sh sk sl sv th tr uk "
      "vi zh";

  for (const auto& [standard, ours] : RENAMED) {
    if (device.Language == standard) return std::string(ours);
  }
  // Whole codes are compared, with case, so "EN" gives "unknown". Codes that are already in the
  // server's form, such as "iw", pass unchanged.
  return std::ranges::count(Split(UNCHANGED, ' '), device.Language) > 0 ? device.Language : "unknown";
}

}  // namespace game
