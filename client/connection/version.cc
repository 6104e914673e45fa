#include "client/connection/version.h"

#include <stdexcept>

#include "base/text.h"
#include "engine/app/app.h"

namespace game::Version {
namespace {

std::string GetVersionPart(size_t index) {
  const std::string version = GetVersion();
  const std::vector<std::string_view> parts = Split(version, '.');
  if (parts.size() != 3) throw std::runtime_error("[Version] Incorrect version format, should be major.minor.patch");
  return std::string(parts[index]);
}

}  // namespace

std::string GetVersion() { return App::Current().GetDevice().Application().Version; }
std::string GetBuildNumber() { return std::to_string(App::Current().GetDevice().Application().BuildNumber); }

std::string GetMajorVersion() { return GetVersionPart(0); }
std::string GetMinorVersion() { return GetVersionPart(1); }
std::string GetPatchVersion() { return GetVersionPart(2); }

bool IsDevVersion() { return GetVersion() == "0.0.0"; }

}  // namespace game::Version
