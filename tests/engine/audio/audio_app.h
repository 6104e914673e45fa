#pragma once

#include <cmath>
#include <string>
#include <vector>

#include "engine/audio/audio_source.h"
#include "tests/engine/audio/measures.h"
#include "tests/engine/test_app.h"

namespace game {

struct StereoRecording {
  Recording Left;
  Recording Right;
};

/// A `TestApp` whose sound can be heard.
class AudioApp : public TestApp {
 public:
  explicit AudioApp(AssetFiles assets, AudioTarget target = AudioTarget::Buffer)
      : TestApp(assets, [&](AppOptions& options) { options.Audio = target; }) {}

  /// Runs frames for that long, and returns what was mixed since the last call.
  StereoRecording Listen(double seconds) {
    Frames(static_cast<int>(std::lround(seconds / Clock::FIXED_STEP)));
    const std::vector<float> values = (*this)->GetAudio().TakeMixedSound();
    return {Recording::Of(values, 0, 2), Recording::Of(values, 1, 2)};
  }
  /// The peak on the left, once what was changed has taken effect.
  float SettledPeak() { return Listen(0.1).Left.Part(0.06, 0.1).Peak(); }

  template <class T>
  Ref<T> Load(const std::string& name) {
    return (*this)->GetAssets().Load<T>(name);
  }
  Ref<AudioSource> SpawnSource(const std::string& name) { return Spawn(name)->GetComponent<AudioSource>(); }
};

}  // namespace game
