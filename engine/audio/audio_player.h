#pragma once

#include <memory>
#include <optional>

#include "engine/audio/audio_asset.h"
#include "engine/audio/audio_source.h"
#include "engine/scene/scene_component.h"
#include "engine/scene/transform.h"

namespace game {

class AudioManager;

/// Plays one `AudioAsset` at a time for the `AudioManager`, and then goes back to its pool.
class AudioPlayer final : public SceneComponent {
 public:
  /// One play of a sound. It finishes when the routines next run after the sound has stopped.
  class Session {
   public:
    enum class State { QUEUED, PLAYING, FINISHED };

    explicit Session(AudioPlayer* player) : player_(player) {}

    State GetState() const { return state_; }
    /// Empty once it has finished. Don't keep it: the player goes on to other sounds.
    const Ref<AudioPlayer>& Player() const { return player_; }
    void ClearPlayer() { player_ = nullptr; }

   private:
    friend class AudioPlayer;

    State state_ = State::PLAYING;
    Ref<AudioPlayer> player_;
  };

  bool IsPlaying() const { return source_ && source_->IsPlaying(); }
  /// Empty while it is idle.
  const Ref<AudioAsset>& Asset() const { return asset_; }

  void Stop();
  /// Fades out and stops. The time is that of a fade from full volume, so a softer sound takes less.
  void StopLoop(float fadeOut = 0);

 private:
  friend class AudioManager;

  struct Request {
    Ref<AudioAsset> Asset;
    int Clip;
    std::optional<Vector3> Position;  // none for a flat sound
    Ref<Transform> Target;            // what it follows
    bool Loops = false;
    float FadeSeconds = 0;
  };

  void OnCreated() override;
  void OnLateFrame() override;
  void OnDisabled() override { Finish(); }

  std::shared_ptr<Session> Play(const Request& request);
  void PlayOnSource(int index);
  int PickStartSample() const;
  Routine FadeIn(float seconds);
  Routine FadeOut(float seconds);
  Routine FinishWhenSilent();
  void Finish();

  Ref<AudioManager> manager_;
  Ref<AudioSource> source_;
  Ref<AudioAsset> asset_;
  Ref<Transform> targetTransform_;
  RoutineHandle fadeRoutine_;
  std::shared_ptr<Session> currentSession_;
};

/// Null if no manager was ready to play the sound.
using AudioSession = std::shared_ptr<AudioPlayer::Session>;

}  // namespace game
