#pragma once

#include <cstdint>
#include <string>

namespace game {

enum class Platform { Desktop, Android, Ios };

/// What doesn't change about a device while the application runs. The screen and the graphics processor are not here:
/// only the window knows them.
struct DeviceFacts {
  /// Reads the facts of this machine.
  static DeviceFacts OfDesktop();

  game::Platform Platform = game::Platform::Desktop;
  std::string Model;
  std::string Name;
  std::string OperatingSystem;
  std::string Language;  // the user's, such as "de"; empty if unknown
  std::string Region;    // such as "AT"; empty if unknown
};

/// The physical memory that this process uses, or 0 if the system doesn't tell.
int64_t UsedMemoryBytes();

}  // namespace game
