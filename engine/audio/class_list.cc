#include "engine/assets/class_registry.h"
#include "engine/assets/engine_classes.h"
#include "engine/audio/audio_listener.h"
#include "engine/audio/audio_manager.h"
#include "engine/audio/disable_audio.h"
#include "engine/audio/managed_audio_listener.h"
#include "engine/audio/master_mixer_provider.h"
#include "engine/audio/sound_effect.h"
#include "engine/audio/synthesis/synthesizer.h"
#include "engine/audio/ui_audio.h"

namespace game {

void RegisterAudioClasses(ClassRegistry& classes) {
  classes.RegisterFileKind({.Extension = ".sound",
                            .Load = AudioClip::Load,
                            .Build = BuildSound,
                            .BuiltExtension = ".opus",
                            .UsesOthers = true});
  classes.Register<AudioAsset>("AudioAsset");
  classes.Register<AudioListener>("AudioListener");
  classes.Register<AudioManager>("AudioManager");
  classes.Register<AudioMixer>("AudioMixer");
  classes.Register<AudioSource>("AudioSource");
  classes.Register<CooldownGroup>("CooldownGroup");
  classes.Register<DisableAudio>("DisableAudio");
  classes.Register<ManagedAudioListener>("ManagedAudioListener");
  classes.Register<MasterMixerProvider>("MasterMixerProvider");
  classes.Register<SoundEffect>("SoundEffect");
  classes.Register<UIAudio>("UIAudio");
}

}  // namespace game
