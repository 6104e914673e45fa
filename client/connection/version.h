// The version of the installed application.
#pragma once

#include <string>

namespace game::Version {

/// Such as "1.4.2".
std::string GetVersion();
std::string GetBuildNumber();

/// These throw unless the version has exactly three parts.
std::string GetMajorVersion();
std::string GetMinorVersion();
std::string GetPatchVersion();

bool IsDevVersion();

}  // namespace game::Version
