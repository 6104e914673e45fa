#pragma once

#include <cstddef>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/audio/stored_sound.h"

namespace game {

/// How a voice sounds at the moment.
struct VoiceSettings {
  float Gain = 0;
  float Pitch = 1;
  float Pan = 0;  // from -1 (left) to 1; a stereo sound ignores it
  bool Loops = false;

  bool operator==(const VoiceSettings&) const = default;
};

/// An OpenAL device with its voices. This is the only class that calls OpenAL. OpenAL moves each gain smoothly to a new
/// value, and limits the sum of the voices. Short sounds are decoded when they are first played, long ones while they
/// play.
class AudioOutput {
 public:
  /// How many sounds are heard at once.
  static constexpr size_t VOICE_COUNT = 48;
  static constexpr double SECONDS_AHEAD = 2.5;

  /// The system's sound device. Null if there is none.
  static std::unique_ptr<AudioOutput> OpenDevice();
  /// A device that only mixes when `Mix` is called. Null if OpenAL can't provide one.
  static std::unique_ptr<AudioOutput> OpenLoopback();

  AudioOutput(const AudioOutput&) = delete;
  AudioOutput& operator=(const AudioOutput&) = delete;
  ~AudioOutput();

  /// Returns the voice, or none while all are taken. It is the caller's until `FadeOut` or `PlayToEnd`.
  std::optional<size_t> Start(const std::shared_ptr<const StoredSound>& sound, int sample,
                              const VoiceSettings& settings);
  void Change(size_t voice, const VoiceSettings& settings);
  /// Stops it within milliseconds, without a click.
  void FadeOut(size_t voice);
  void PlayToEnd(size_t voice);
  void StopAll();

  /// Long sounds go on for `SECONDS_AHEAD` after each call.
  void DecodeAhead();
  /// Also frees the voices that have gone silent, and the copies of sounds that were unloaded.
  void Update(double seconds);
  void SetPaused(bool isPaused);
  bool IsConnected() const;
  /// For a loopback device: mixes the next samples, left and right in turn.
  void Mix(std::span<float> values);

 private:
  struct Context;
  /// A long sound while it plays.
  struct Stream {
    SoundReader Reader;
    std::vector<unsigned> Buffers;
  };
  struct Voice {
    enum class State { Free, Taken, Fading, Ending };

    unsigned Source = 0;
    State Is = State::Free;
    std::shared_ptr<const StoredSound> Playing;
    std::optional<Stream> Streamed;
    VoiceSettings Settings;
    double FadeLeft = 0;
  };

  static std::unique_ptr<AudioOutput> Open(std::unique_ptr<Context> context, std::vector<int> attributes);
  explicit AudioOutput(std::unique_ptr<Context> context);

  unsigned GetBuffer(const std::shared_ptr<const StoredSound>& sound);
  static void BeginStream(Voice* voice, int sample, bool loops);
  static void ContinueStream(Voice* voice);
  static void QueueNextPart(Voice* voice, unsigned buffer, bool loops);
  void Apply(Voice* voice, const VoiceSettings& settings);
  void Free(Voice* voice);

  std::unique_ptr<Context> context_;
  std::vector<Voice> voices_;
  std::map<std::weak_ptr<const StoredSound>, unsigned, std::owner_less<>> buffers_;
};

}  // namespace game
