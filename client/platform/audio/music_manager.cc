#include "client/platform/audio/music_manager.h"

#include <utility>

#include "engine/app/app.h"
#include "engine/audio/audio_manager.h"

namespace game {

AudioSession MusicManager::PlayMusic(const Ref<AudioAsset>& asset, float fadeIn) {
  if (asset && asset == CurrentMusicAsset()) return CurrentMusicSession();
  FadeOutCurrentMusic(fadeIn);
  return CurrentMusicSession() = AudioManager::Loop(asset, nullptr, AudioAsset::RANDOM_CLIP, fadeIn);
}

void MusicManager::StopMusic() {
  if (const Ref<AudioPlayer> player = ReleasePlayer()) player->Stop();
}

void MusicManager::FadeOutCurrentMusic(float fadeOut) {
  if (const Ref<AudioPlayer> player = ReleasePlayer()) player->StopLoop(fadeOut);
}

Ref<AudioAsset> MusicManager::CurrentMusicAsset() {
  const AudioSession& session = CurrentMusicSession();
  return session && session->Player() ? session->Player()->Asset() : nullptr;
}

AudioSession& MusicManager::CurrentMusicSession() { return App::Current().Global<MusicManager>().currentMusicSession_; }

Ref<AudioPlayer> MusicManager::ReleasePlayer() {
  const AudioSession session = std::exchange(CurrentMusicSession(), nullptr);
  return session ? session->Player() : nullptr;
}

}  // namespace game
