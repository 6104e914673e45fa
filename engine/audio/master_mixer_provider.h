//     MasterMixerProvider: {MasterMixer: mixer.yaml, MusicVolumeName: MusicSetting, SfxVolumeName: EffectsSetting}
#pragma once

#include <string>

#include "engine/assets/asset.h"
#include "engine/assets/codecs.h"
#include "engine/audio/audio_mixer.h"

namespace game {

/// Names the mixer's parameters that switch music and effects on and off. They must not be those of `AudioManager`'s
/// volumes, or switching on would overwrite the player's volume.
class MasterMixerProvider final : public Asset {
 public:
  void Describe(Fields& fields) override {
    fields.Add("MasterMixer", MasterMixer);
    fields.Add("MusicVolumeName", MusicVolumeName);
    fields.Add("SfxVolumeName", SfxVolumeName);
  }

  Ref<AudioMixer> MasterMixer;
  std::string MusicVolumeName;
  std::string SfxVolumeName;
};

}  // namespace game
