#include "client/platform/audio/story_audio.h"

#include <iterator>

#include "client/platform/audio/music_manager.h"
#include "engine/assets/codecs.h"

namespace game {
namespace {

Ref<AudioAsset> FindAt(const std::vector<Ref<AudioAsset>>& assets, int index) {
  return index >= 0 && index < std::ssize(assets) ? assets[static_cast<size_t>(index)] : nullptr;
}

}  // namespace

void StoryMusicPlayer::Describe(Fields& fields) {
  fields.Add("ambientTracks", ambientTracks_);
  fields.Add("PlayStoryMusic", &StoryMusicPlayer::PlayStoryMusic);
}

void StoryMusicPlayer::OnStart() {
  storedMusicAsset_ = MusicManager::CurrentMusicAsset();
  MusicManager::FadeOutCurrentMusic(FADE_SECONDS);
}

void StoryMusicPlayer::PlayStoryMusic(int index) {
  if (const Ref<AudioAsset> track = FindAt(ambientTracks_, index)) MusicManager::PlayMusic(track, FADE_SECONDS);
}

void StoryMusicPlayer::OnDestroyed() {
  if (storedMusicAsset_) MusicManager::PlayMusic(storedMusicAsset_, FADE_SECONDS);
}

void StoryNarrativeVoicePlayer::Describe(Fields& fields) {
  fields.Add("narrativeVoices", narrativeVoices_);
  fields.Add("PlayNarrativeVoiceOver", &StoryNarrativeVoicePlayer::PlayNarrativeVoiceOver);
}

void StoryNarrativeVoicePlayer::PlayNarrativeVoiceOver(int index) {
  if (IsPlaying()) VoiceManager::RemoveVoice(voiceSession_);
  if (const Ref<AudioAsset> line = FindAt(narrativeVoices_, index)) voiceSession_ = VoiceManager::PlayVoice(line);
}

}  // namespace game
