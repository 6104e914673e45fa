#include "client/developer/utilities/debug_audio.h"

#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"

namespace game {

void DebugAudio::Describe(Fields& fields) {
  fields.Add("masterVolumeSlider", masterVolumeSlider_);
  fields.Add("musicVolumeSlider", musicVolumeSlider_);
  fields.Add("effectsVolumeSlider", effectsVolumeSlider_);
}

void DebugAudio::OnCreated() {
  // The sliders get their values first, so that these aren't written back.
  const auto bind = [this](const Ref<Slider>& slider, float volume, void (*setVolume)(float)) {
    slider->SetValue(volume);
    slider->ValueChanged.Subscribe(this, setVolume);
  };
  bind(masterVolumeSlider_, AudioManager::MasterVolume(), AudioManager::SetMasterVolume);
  bind(musicVolumeSlider_, AudioManager::MusicVolume(), AudioManager::SetMusicVolume);
  bind(effectsVolumeSlider_, AudioManager::EffectsVolume(), AudioManager::SetEffectsVolume);
}

}  // namespace game
