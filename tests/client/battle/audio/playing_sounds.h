#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/audio/audio_player.h"
#include "engine/scene/scene_object.h"

namespace game {

/// What the `AudioManager` on that object plays now: "axe" for "sounds/axe.yaml".
inline std::vector<std::string> ListPlayingSounds(const SceneObject& manager, const char* ignoredFolder = nullptr) {
  std::vector<std::string> names;
  for (const Ref<AudioPlayer>& player : manager.GetComponentsInChildren<AudioPlayer>()) {
    if (!player->IsPlaying() || (ignoredFolder && player->Asset()->Name().starts_with(ignoredFolder))) continue;
    names.push_back(std::filesystem::path(player->Asset()->Name()).stem());
  }
  return names;
}

}  // namespace game
