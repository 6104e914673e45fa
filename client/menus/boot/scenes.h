#pragma once

#include <cstddef>
#include <string>
#include <vector>

#include "engine/scene/scene_graph.h"

namespace game {

/// The boot scene connects and brings the content up to date. The main scene runs the flow.
enum SceneIndex : size_t { BOOT_SCENE, MAIN_SCENE };

/// For `AppOptions::Scenes`.
inline std::vector<std::string> GetScenes() { return {"scenes/boot.yaml", "scenes/main.yaml"}; }

/// Starts over in the next frame, with new services.
inline void LoadBootScene() { CurrentScene().LoadScene(BOOT_SCENE); }

}  // namespace game
