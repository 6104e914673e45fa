#pragma once

#include <deque>
#include <memory>
#include <vector>

namespace game {

class AudioListener;
class AudioOutput;
class AudioSource;

/// Where an `App`'s sound goes. Sources advance and end by the client's clock, so they behave the same with all three.
enum class AudioTarget {
  None,    // nothing is mixed
  Buffer,  // it is mixed as the client's time passes, for `TakeMixedSound`
  Device,  // the system's sound device, and the next one if it is lost; without any, the client is silent
};

/// The sound of one `App`. It moves the playing sources on, and gives the output's voices to the most important of
/// them. The output is opened when the first sound is to be heard.
class AudioSystem {
 public:
  /// The current `App`'s.
  static AudioSystem& Current();

  explicit AudioSystem(AudioTarget target);
  ~AudioSystem();

  /// The listener's volume, from 0 to 1. It applies to every sound.
  float Volume() const { return volume_; }
  void SetVolume(float volume);

  /// With `AudioTarget::Buffer`: what was mixed since the last call, but at most the last minute. Left and right take
  /// turns, at `SAMPLE_RATE`.
  std::vector<float> TakeMixedSound();

  bool IsOutputOpen() const { return output_ != nullptr; }

 private:
  friend class App;
  friend class AudioListener;
  friend class AudioSource;

  /// Before a frame: lets the time pass.
  void Advance(double seconds);
  /// After a frame: passes on to the output what has changed.
  void UpdateVoices();
  void SetPaused(bool isPaused);

  void Add(AudioSource* source);
  void Remove(AudioSource* source);
  /// If the source is still playing, it gets a new voice in the next update.
  void ReleaseVoice(AudioSource* source);

  void AdvanceSources(double seconds);
  void MixIntoBuffer(double seconds);
  void OpenOutput();
  void LoseOutput();
  void ForgetVoices();

  AudioTarget target_;
  std::unique_ptr<AudioOutput> output_;
  std::vector<AudioSource*> playing_;      // the newest is last
  std::vector<AudioListener*> listeners_;  // the last one hears
  std::vector<AudioSource*> audible_;      // only used during `UpdateVoices`
  std::deque<float> mixed_;
  double unmixedSeconds_ = 0;
  float volume_ = 1;
  int lostDevices_ = 0;
  bool isPaused_ = false;
  bool hasNewSources_ = false;
};

}  // namespace game
