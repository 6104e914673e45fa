// What this release of the game is called. Tests and tools are development builds, without a version.
#pragma once

namespace game {

/// Raise both with each release. The routing document can ask players of older versions to update.
inline constexpr const char* GAME_VERSION = "1.0.0";
inline constexpr int BUILD_NUMBER = 1;

}  // namespace game
