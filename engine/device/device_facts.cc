/*
 * Collects what describes a desktop machine from uname, sysfs and the locale variables, and reads
 * the process's memory use from procfs; a source that can't be read leaves a fallback.
 */
#include "engine/device/device_facts.h"

#include <fmt/format.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>
#include <string_view>
#include <vector>

#include "base/text.h"

namespace game {
namespace {

/// The locale for messages without its encoding and modifier, such as "de_AT". Empty if the user has chosen none.
std::string_view UserLocale() {
  // The first variable with a text decides, even if that text is "C", which yields an empty
  // locale.
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(variable);
    if (!value || !*value) continue;
    std::string_view locale = value;
    // "de_AT.UTF-8" becomes "de_AT"; without either character the whole text stays.
    locale = locale.substr(0, locale.find_first_of(".@"));
    return locale == "C" || locale == "POSIX" ? "" : locale;
  }
  return "";
}

}  // namespace

DeviceFacts DeviceFacts::OfDesktop() {
  utsname system{};
  uname(&system);

  DeviceFacts facts;
  std::ifstream productName("/sys/class/dmi/id/product_name");
  std::getline(productName, facts.Model);
  // The model is still empty if the file is absent, unreadable or blank.
  if (facts.Model.empty()) facts.Model = fmt::format("Desktop ({})", system.machine);
  facts.Name = system.nodename;
  facts.OperatingSystem = fmt::format("{} {}", system.sysname, system.release);

  const std::vector<std::string_view> locale = Split(UserLocale(), '_');
  if (!locale.empty()) facts.Language = locale[0];
  if (locale.size() > 1) facts.Region = locale[1];
  return facts;
}

int64_t UsedMemoryBytes() {
  int64_t totalPages = 0;
  int64_t residentPages = 0;
  std::ifstream("/proc/self/statm") >> totalPages >> residentPages;
  // The file counts in pages: 2560 pages of 4096 bytes are 10485760 bytes. If it can't be read,
  // the count stays 0.
  return residentPages * sysconf(_SC_PAGESIZE);
}

}  // namespace game
