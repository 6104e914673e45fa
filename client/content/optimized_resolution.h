#pragma once

namespace game::ScreenUtils {

/// Lowers the resolution to the density that the game's configuration names, as soon as that is loaded.
void SetOptimizedResolution();

}  // namespace game::ScreenUtils
