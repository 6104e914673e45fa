// Most sounds are played through `AudioManager`. A source of its own suits an effect that carries its sound with it:
//
//     AudioSource:
//       clip: sounds/fire.sound
//       channel: sounds/mixer.yaml:Effects
//       spatialBlend: 0.7     # default 0
//       loop: true            # default false
//       playOnEnable: false   # default true
//       volume: 1
//       pitch: 1
//       priority: 128
#pragma once

#include <cstddef>
#include <memory>
#include <optional>

#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_mixer.h"
#include "engine/audio/audio_output.h"
#include "engine/scene/scene_component.h"

namespace game {

class AudioListener;

/// Plays one clip at a time. It ignores the time scale, waits while the application is paused, and stops when it is
/// disabled.
class AudioSource final : public SceneComponent {
 public:
  static constexpr int DEFAULT_PRIORITY = 128;
  /// Up to this distance a sound in the world has its full volume; beyond it, it falls with the square. That keeps the
  /// middle of a battle's picture loud, and makes its far edge a little softer.
  static constexpr float FULL_VOLUME_DISTANCE = 80;

  void Describe(Fields& fields) override;

  /// Starts at `SamplePosition`, or again from the beginning if it is playing. Does nothing without a clip, or while it
  /// is disabled.
  void Play();
  /// Also goes back to the beginning.
  void Stop();
  /// True from `Play` until it is stopped, or its clip ends without looping.
  bool IsPlaying() const { return sound_ != nullptr; }

  const Ref<AudioClip>& Clip() const { return clip_; }
  /// Stops it. Throws if the clip has no such variant.
  void SetClip(Ref<AudioClip> clip, int variant = 0);

  int SamplePosition() const { return static_cast<int>(position_); }
  /// A position outside the clip means its beginning.
  void SetSamplePosition(int sample);

  bool Loops() const { return loops_; }
  void SetLoops(bool loops) { loops_ = loops; }
  /// From 0 to 1.
  float Volume() const { return volume_; }
  void SetVolume(float volume) { volume_ = volume; }
  /// A factor for both speed and pitch, from 0.01 to 8.
  float Pitch() const { return pitch_; }
  void SetPitch(float pitch) { pitch_ = pitch; }
  /// From 0 (flat) to 1: how much its distance and direction from the listener count.
  float SpatialBlend() const { return spatialBlend_; }
  void SetSpatialBlend(float blend) { spatialBlend_ = blend; }
  /// When more sources play than there are voices, the lowest numbers are heard, and among those the loudest. The
  /// others go on in silence.
  int Priority() const { return priority_; }
  void SetPriority(int priority) { priority_ = priority; }
  const MixerGroup& Channel() const { return channel_; }
  void SetChannel(const MixerGroup& channel) { channel_ = channel; }
  void SetPlaysOnEnable(bool plays) { playsOnEnable_ = plays; }

 private:
  friend class AudioSystem;

  void OnEnabled() override;
  void OnDisabled() override { Stop(); }

  /// Returns whether it is still playing.
  bool Advance(double seconds);
  void UpdateHeard(const AudioListener* listener, float listenerVolume);

  Ref<AudioClip> clip_;
  int variant_ = 0;
  MixerGroup channel_;
  float volume_ = 1;
  float pitch_ = 1;
  float spatialBlend_ = 0;
  int priority_ = DEFAULT_PRIORITY;
  bool loops_ = false;
  bool playsOnEnable_ = true;

  std::shared_ptr<const StoredSound> sound_;  // while it is playing
  double position_ = 0;                       // in samples
  double playedSeconds_ = 0;
  VoiceSettings heard_;
  std::optional<size_t> voice_;
};

}  // namespace game
