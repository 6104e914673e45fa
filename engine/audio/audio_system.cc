#include "engine/audio/audio_system.h"

#include <algorithm>
#include <array>
#include <tuple>

#include "engine/app/app.h"
#include "engine/audio/audio_listener.h"
#include "engine/audio/audio_output.h"
#include "engine/audio/audio_source.h"

namespace game {
namespace {

/// OpenAL spreads a change of gain over what it mixes at once, so that must not depend on the length of a frame.
constexpr size_t MIX_BLOCK_SAMPLES = SAMPLE_RATE / 200;
constexpr double MIX_BLOCK_SECONDS = double{MIX_BLOCK_SAMPLES} / SAMPLE_RATE;
constexpr size_t MAX_BUFFERED_SECONDS = 60;
/// After that many, none is opened any more. One that always fails would make every frame long.
constexpr int MAX_LOST_DEVICES = 10;

}  // namespace

AudioSystem& AudioSystem::Current() { return App::Current().GetAudio(); }

AudioSystem::AudioSystem(AudioTarget target) : target_(target) {}

AudioSystem::~AudioSystem() = default;

void AudioSystem::SetVolume(float volume) { volume_ = volume > 0 ? std::min(volume, 1.0f) : 0; }

std::vector<float> AudioSystem::TakeMixedSound() {
  std::vector<float> values(mixed_.begin(), mixed_.end());
  mixed_.clear();
  return values;
}

void AudioSystem::Advance(double seconds) {
  if (target_ == AudioTarget::Buffer && seconds > MAX_BUFFERED_SECONDS) {
    // Skip the part that the buffer wouldn't keep.
    ForgetVoices();
    AdvanceSources(seconds - MAX_BUFFERED_SECONDS);
    seconds = MAX_BUFFERED_SECONDS;
  }
  if (hasNewSources_) UpdateVoices();  // they were started between two frames
  if (target_ == AudioTarget::Buffer) MixIntoBuffer(seconds);
  AdvanceSources(seconds);
  if (!output_ || isPaused_) return;
  if (output_->IsConnected()) {
    output_->Update(seconds);
  } else {
    Log::Warning("[AudioSystem] The sound device was lost.");
    LoseOutput();
    // As when a headset is switched off. The next sound opens the device that the system has chosen in its place.
    if (++lostDevices_ < MAX_LOST_DEVICES) target_ = AudioTarget::Device;
  }
}

void AudioSystem::UpdateVoices() {
  if (target_ == AudioTarget::None || isPaused_) return;
  hasNewSources_ = false;
  audible_.clear();
  for (AudioSource* source : playing_) {
    source->UpdateHeard(listeners_.empty() ? nullptr : listeners_.back(), volume_);
    source->heard_.Gain > 0 ? audible_.push_back(source) : ReleaseVoice(source);
  }
  if (!output_ && !audible_.empty()) OpenOutput();
  if (!output_) return;

  if (audible_.size() > AudioOutput::VOICE_COUNT) {
    const auto firstLoser = audible_.begin() + AudioOutput::VOICE_COUNT;
    std::ranges::nth_element(audible_, firstLoser, {}, [](const AudioSource* source) {
      // Among equals the one that has played for the shortest time wins, because the others are dying away.
      return std::tuple(source->priority_, -source->heard_.Gain, source->playedSeconds_, !source->voice_);
    });
    std::for_each(firstLoser, audible_.end(), [this](AudioSource* source) { ReleaseVoice(source); });
    audible_.erase(firstLoser, audible_.end());
  }
  for (AudioSource* source : audible_) {
    if (source->voice_) {
      output_->Change(*source->voice_, source->heard_);
    } else {
      source->voice_ = output_->Start(source->sound_, source->SamplePosition(), source->heard_);
    }
  }
}

void AudioSystem::SetPaused(bool isPaused) {
  isPaused_ = isPaused;
  if (output_ && target_ == AudioTarget::Device) output_->SetPaused(isPaused);
}

void AudioSystem::Add(AudioSource* source) {
  playing_.push_back(source);
  hasNewSources_ = true;
}

void AudioSystem::Remove(AudioSource* source) {
  ReleaseVoice(source);
  std::erase(playing_, source);
}

void AudioSystem::ReleaseVoice(AudioSource* source) {
  if (!source->voice_) return;
  output_->FadeOut(*source->voice_);
  source->voice_.reset();
}

void AudioSystem::AdvanceSources(double seconds) {
  if (isPaused_) return;
  std::erase_if(playing_, [&](AudioSource* source) {
    if (source->Advance(seconds)) return false;
    // A device is a little behind the client's clock.
    if (source->voice_) output_->PlayToEnd(*source->voice_);
    source->voice_.reset();
    return true;
  });
}

void AudioSystem::MixIntoBuffer(double seconds) {
  for (unmixedSeconds_ += seconds; IsTimeReached(unmixedSeconds_, MIX_BLOCK_SECONDS);
       unmixedSeconds_ -= MIX_BLOCK_SECONDS) {
    std::array<float, 2 * MIX_BLOCK_SAMPLES> block{};
    if (output_ && !isPaused_) {
      output_->DecodeAhead();  // the time that passes at once can be longer than what is decoded
      output_->Mix(block);
    }
    if (mixed_.size() >= 2 * MAX_BUFFERED_SECONDS * SAMPLE_RATE) {
      mixed_.erase(mixed_.begin(), mixed_.begin() + std::ssize(block));
    }
    mixed_.insert(mixed_.end(), block.begin(), block.end());
  }
}

void AudioSystem::OpenOutput() {
  output_ = target_ == AudioTarget::Device ? AudioOutput::OpenDevice() : AudioOutput::OpenLoopback();
  if (output_) return;
  Log::Warning("[AudioSystem] There is no sound device. The game goes on without sound.");
  LoseOutput();
}

void AudioSystem::LoseOutput() {
  ForgetVoices();
  output_.reset();
  target_ = AudioTarget::None;
}

void AudioSystem::ForgetVoices() {
  if (output_) output_->StopAll();
  for (AudioSource* source : playing_) source->voice_.reset();
  hasNewSources_ = true;
}

}  // namespace game
