//     MusicPlayer: {music: sounds/music/menu.yaml}
#pragma once

#include "client/platform/audio/music_manager.h"
#include "engine/assets/codecs.h"

namespace game {

/// Changes to its music when its object starts. Screens that share a piece leave it playing.
class MusicPlayer final : public SceneComponent {
 public:
  void Describe(Fields& fields) override { fields.Add("music", music_); }

 private:
  void OnStart() override { MusicManager::PlayMusic(music_); }

  Ref<AudioAsset> music_;
};

}  // namespace game
