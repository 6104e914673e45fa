/*
 * Keeps the play position of one clip by time alone, whether or not a voice makes it heard. `Play`
 * takes the clip's variant into `sound_`, whose presence means playing, and joins the
 * `AudioSystem`'s list. The system then calls `Advance` to move the position, and `UpdateHeard` to
 * work out the gain, pitch and pan, which help it choose the sources that get a voice.
 */
#include "engine/audio/audio_source.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

#include "engine/assets/codecs.h"
#include "engine/audio/audio_listener.h"
#include "engine/audio/audio_system.h"
#include "engine/core/clock.h"
#include "engine/scene/transform.h"

namespace game {
namespace {

/// A camera sees only a narrow angle, in which true directions could hardly be told apart.
constexpr float PAN_EXAGGERATION = 1.5f;

/// Unlike `std::clamp`, it turns what is not a number into the minimum.
float LimitSourceValue(float value, float min, float max) { return value > min ? std::min(value, max) : min; }
// The lower limit also keeps `Advance` from dividing by zero.
float LimitSourcePitch(float pitch) { return LimitSourceValue(pitch, 0.01f, 8); }

}  // namespace

void AudioSource::Describe(Fields& fields) {
  fields.Add("clip", clip_);
  fields.Add("channel", channel_);
  fields.Add("volume", volume_);
  fields.Add("pitch", pitch_);
  fields.Add("spatialBlend", spatialBlend_);
  fields.Add("priority", priority_);
  fields.Add("loop", loops_);
  fields.Add("playOnEnable", playsOnEnable_);
  fields.Add("Play", &AudioSource::Play);
  fields.Add("Stop", &AudioSource::Stop);
}

void AudioSource::Play() {
  if (IsPlaying()) Stop();
  if (!clip_ || !IsActiveAndEnabled()) return;
  sound_ = clip_->Variant(variant_);
  playedSeconds_ = 0;
  AudioSystem::Current().Add(this);
}

void AudioSource::Stop() {
  if (IsPlaying()) AudioSystem::Current().Remove(this);
  sound_.reset();
  position_ = 0;
}

void AudioSource::SetClip(Ref<AudioClip> clip, int variant) {
  // The check comes before `Stop`, so a refused variant leaves the source as it was.
  if (clip && (variant < 0 || variant >= clip->VariantCount())) {
    throw std::out_of_range("[AudioSource] The clip has no such variant.");
  }
  Stop();
  clip_ = std::move(clip);
  variant_ = variant;
}

void AudioSource::SetSamplePosition(int sample) {
  position_ = clip_ && sample > 0 && sample < clip_->SampleCount(variant_) ? sample : 0;
  // Without its voice, the source gets a new one in the next update, which starts at the new
  // position.
  if (IsPlaying()) AudioSystem::Current().ReleaseVoice(this);
}

void AudioSource::OnEnabled() {
  if (playsOnEnable_) Play();
}

bool AudioSource::Advance(double seconds) {
  const double samplesPerSecond = SAMPLE_RATE * double{LimitSourcePitch(pitch_)};
  const double length = sound_->SampleCount();
  playedSeconds_ += seconds;
  position_ += seconds * samplesPerSecond;
  if (loops_) {
    // A loop of 48000 samples that reaches 50000 goes on at 2000.
    position_ = std::fmod(position_, length);
  } else if (IsTimeReached(position_ / samplesPerSecond, length / samplesPerSecond)) {
    // The system takes the source off its list when this returns false. `Stop` would change that
    // list while it is being walked through.
    sound_.reset();
    position_ = 0;
  }
  return IsPlaying();
}

void AudioSource::UpdateHeard(const AudioListener* listener, float listenerVolume) {
  heard_ = {LimitSourceValue(volume_, 0, 1) * channel_.Gain() * listenerVolume, LimitSourcePitch(pitch_), 0, loops_};
  const float blend = LimitSourceValue(spatialBlend_, 0, 1);
  if (!listener || blend == 0) return;
  const Transform& ears = listener->GetTransform();
  const Vector3 offset = GetTransform().Position() - ears.Position();
  const float distance = glm::length(offset);
  if (!std::isfinite(distance)) return;
  const float nearness = FULL_VOLUME_DISTANCE / std::max(distance, FULL_VOLUME_DISTANCE);
  // At 160 metres the nearness is 0.5, which at full blend gives a factor of 0.25. With a blend of
  // 0.5 it is 0.625.
  heard_.Gain *= std::lerp(1.0f, nearness * nearness, blend);
  // Within a metre it moves to the middle, so that it doesn't jump from one side to the other.
  const float side = glm::dot(offset, ears.Right()) / std::max(distance, 1.0f);
  heard_.Pan = blend * LimitSourceValue(side * PAN_EXAGGERATION, -1, 1);
}

}  // namespace game
