/*
 * Makes the audio assets and components known to a `ClassRegistry`, and with them the file kind
 * for sounds. `AudioPlayer` isn't among them: it describes no fields and takes its requests from
 * `AudioManager`.
 */
#include "engine/assets/class_registry.h"
#include "engine/assets/engine_classes.h"
#include "engine/audio/audio_listener.h"
#include "engine/audio/audio_manager.h"
#include "engine/audio/managed_audio_listener.h"
#include "engine/audio/master_mixer_provider.h"
#include "engine/audio/sound_effect.h"
#include "engine/audio/synthesis/synthesizer.h"
#include "engine/audio/ui_audio.h"

namespace game {

void RegisterAudioClasses(ClassRegistry& classes) {
  // Ties the `.sound` extension to its loader and to the step that builds an `.opus` file from it.
  classes.RegisterFileKind({.Extension = ".sound",
                            .Load = AudioClip::Load,
                            .Build = BuildSound,
                            .BuiltExtension = ".opus",
                            .UsesOthers = true});
  classes.Register<AudioAsset>();
  classes.Register<AudioListener>();
  classes.Register<AudioManager>();
  classes.Register<AudioMixer>();
  classes.Register<AudioSource>();
  classes.Register<CooldownGroup>();
  classes.Register<ManagedAudioListener>();
  classes.Register<MasterMixerProvider>();
  classes.Register<SoundEffect>();
  classes.Register<UIAudio>();
}

}  // namespace game
