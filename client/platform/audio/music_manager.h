#pragma once

#include "engine/audio/audio_player.h"

namespace game {

/// Plays one piece of music at a time, in a loop. Fades are in real seconds.
class MusicManager {
 public:
  /// Fades the old piece out while the new one fades in. A piece that is playing already goes on undisturbed. Null if
  /// no `AudioManager` is ready.
  static AudioSession PlayMusic(const Ref<AudioAsset>& asset, float fadeIn = 4);
  static void StopMusic();
  static void FadeOutCurrentMusic(float fadeOut);
  /// Empty if nothing plays, or if it is fading out.
  static Ref<AudioAsset> CurrentMusicAsset();

 private:
  static AudioSession& CurrentMusicSession();
  /// Forgets the current session, and returns its player if it still has one.
  static Ref<AudioPlayer> ReleasePlayer();

  AudioSession currentMusicSession_;
};

}  // namespace game
