/*
 * Builds the two kinds of options from which a device is made. The desktop kind takes its folders
 * from the XDG variables, falls back to the home folder, and asks the machine for its facts. The
 * other puts everything below a given folder and uses fixed facts, so it depends on neither the
 * environment nor the user. Both leave the replacements unset, so the defaults apply.
 */
#include "engine/device/device_options.h"

#include <pwd.h>
#include <unistd.h>

#include <cstdlib>
#include <optional>
#include <stdexcept>
#include <utility>

#include "engine/device/percent_encoding.h"

namespace game {
namespace {

/// The XDG convention says to ignore relative paths.
std::optional<std::filesystem::path> AbsolutePathFromEnvironment(const char* variable) {
  const char* value = std::getenv(variable);
  // This turns away an empty value too, since its first character is the terminating zero.
  if (!value || value[0] != '/') return std::nullopt;
  return value;
}

std::filesystem::path HomeFolder() {
  // A relative HOME counts as unset, and the user database is asked next.
  if (const auto home = AbsolutePathFromEnvironment("HOME")) return *home;
  if (const passwd* user = getpwuid(getuid())) return user->pw_dir;
  throw std::runtime_error("[DeviceOptions] The user has no home folder. Please set HOME.");
}

std::filesystem::path XdgFolder(const char* variable, const char* defaultBelowHome) {
  const auto folder = AbsolutePathFromEnvironment(variable);
  // The home folder is looked up only when the variable is unusable, so a user without one gets no
  // exception if all three XDG variables are absolute.
  return folder ? *folder : HomeFolder() / defaultBelowHome;
}

}  // namespace

DeviceOptions DeviceOptions::ForDesktop(std::string_view applicationName, std::string_view deviceName,
                                        std::filesystem::path packagedFolder) {
  // The encoding removes slashes and the prefix disarms "..", so no name leads out of the application's folder.
  const std::string deviceFolder = deviceName.empty() ? "device" : "device-" + PercentEncode(deviceName);
  // For the application "game", the device "two" gets "game/device-two" and the unnamed device
  // "game/device". The hyphen keeps those two kinds of folder apart.
  const std::filesystem::path own = std::filesystem::path(applicationName) / deviceFolder;

  DeviceOptions options;
  options.Folders = {.Settings = XdgFolder("XDG_CONFIG_HOME", ".config") / own,
                     .Persistent = XdgFolder("XDG_DATA_HOME", ".local/share") / own,
                     .Cache = XdgFolder("XDG_CACHE_HOME", ".cache") / own,
                     .Packaged = std::move(packagedFolder)};
  options.Facts = DeviceFacts::OfDesktop();
  // Must follow the reading of the facts, which sets the machine's network name.
  if (!deviceName.empty()) options.Facts.Name = deviceName;
  options.Application.BundleId = applicationName;
  return options;
}

DeviceOptions DeviceOptions::InFolder(const std::filesystem::path& folder, std::filesystem::path packagedFolder) {
  DeviceOptions options;
  options.Folders = {.Settings = folder / "config",
                     .Persistent = folder / "data",
                     .Cache = folder / "cache",
                     .Packaged = std::move(packagedFolder)};
  options.Facts = {.Platform = Platform::Desktop,
                   .Model = "Test model",
                   .Name = "Test device",
                   .OperatingSystem = "Test system",
                   .Language = "en",
                   .Region = "US"};
  options.Application.BundleId = "test";
  return options;
}

}  // namespace game
