/*
 * Turns a request into one play of an asset on the object's own `AudioSource`, and tidies up
 * afterwards. `Play` sets the source up, hands out a `Session` and starts a routine that waits for
 * silence. Whether the sound ends by itself, through `Stop` or after a fade, that routine notices
 * and calls `Finish`, which ends the session and gives the player back to its manager.
 */
#include "engine/audio/audio_player.h"

#include <algorithm>
#include <limits>
#include <utility>
#include <vector>

#include "engine/audio/audio_manager.h"
#include "engine/core/chance.h"
#include "engine/core/clock.h"
#include "engine/scene/scene_object.h"

namespace game {

void AudioPlayer::Stop() {
  if (!IsPlaying()) return;
  // The position must be saved first, because stopping the source sets it back to 0.
  if (asset_ && asset_->ResumePlayingFromLastPosition()) asset_->ResumeFromSample = source_->SamplePosition();
  source_->Stop();
}

void AudioPlayer::StopLoop(float fadeOut) {
  fadeRoutine_.Stop();
  if (fadeOut > 0 && IsPlaying()) {
    fadeRoutine_ = Start(FadeOut(fadeOut));
  } else {
    Stop();
  }
}

void AudioPlayer::OnCreated() {
  source_ = Owner().AddComponent<AudioSource>();
  source_->SetPlaysOnEnable(false);
}

void AudioPlayer::OnLateFrame() {
  if (targetTransform_) GetTransform().SetPosition(targetTransform_->Position());
}

AudioSession AudioPlayer::Play(const Request& request) {
  asset_ = request.Asset;
  targetTransform_ = request.Target;
  if (request.Position) GetTransform().SetPosition(*request.Position);
  source_->SetSpatialBlend(request.Position ? AudioManager::SPATIAL_BLEND : 0);
  source_->SetLoops(request.Loops);
  PlayOnSource(request.Clip);

  const AudioSession session = currentSession_ = std::make_shared<Session>(this);
  // The cooldown or an empty asset can keep the source silent. The caller then gets a session that
  // has already finished, from the local copy, since `Finish` clears `currentSession_`.
  if (!IsPlaying()) {
    Finish();
    return session;
  }
  Start(FinishWhenSilent());
  if (request.FadeSeconds > 0) fadeRoutine_ = Start(FadeIn(request.FadeSeconds));
  return session;
}

void AudioPlayer::PlayOnSource(int index) {
  if (!asset_ || (asset_->Cooldown() && !asset_->Cooldown()->Test()) || asset_->ClipCount() == 0) return;
  if (index == AudioAsset::RANDOM_CLIP) index = asset_->PickClip();
  const auto [clip, variant] = asset_->GetClip(index);
  asset_->LastPlayedClip = index;
  source_->SetClip(clip, variant);
  source_->SetPriority(asset_->Priority());
  source_->SetChannel(asset_->Channel());
  source_->SetPitch(asset_->PickPitch());
  // This has to follow `SetClip`, which goes back to sample 0 and whose clip limits the position.
  source_->SetSamplePosition(PickStartSample());
  source_->SetVolume(asset_->Volume());
  source_->Play();
}

int AudioPlayer::PickStartSample() const {
  const std::vector<float>& points = asset_->RandomStartingPoints();
  if (points.empty()) return asset_->ResumePlayingFromLastPosition() ? asset_->ResumeFromSample : 0;
  // A point of 1.5 seconds gives sample 72000. One past the clip's end makes the source begin at
  // 0.
  const double sample = double{points[Random().Index(points.size())]} * SAMPLE_RATE;
  return static_cast<int>(std::clamp<double>(sample, 0, std::numeric_limits<int>::max()));
}

// The volume rises by 1/`seconds` per second of real time, so a target of 0.5 with 2 seconds is
// reached after 1 second.
Routine AudioPlayer::FadeIn(float seconds) {
  const double start = Time().RealTime();
  const float target = source_->Volume();
  source_->SetVolume(0);
  while (source_->Volume() < target) {
    co_await NextFrame();
    source_->SetVolume(std::min(target, static_cast<float>(Time().RealTime() - start) / seconds));
  }
}

Routine AudioPlayer::FadeOut(float seconds) {
  const double start = Time().RealTime();
  const float from = source_->Volume();
  while (source_->Volume() > 0) {
    co_await NextFrame();
    source_->SetVolume(std::max(0.0f, from - static_cast<float>(Time().RealTime() - start) / seconds));
  }
  Stop();
}

Routine AudioPlayer::FinishWhenSilent() {
  while (IsPlaying()) co_await NextFrame();
  Finish();
}

void AudioPlayer::Finish() {
  // Taking the session out first makes a nested or repeated call return at once.
  const AudioSession session = std::exchange(currentSession_, nullptr);
  if (!session) return;
  Stop();
  StopAllRoutines();
  source_->SetClip(nullptr);
  source_->SetLoops(false);
  source_->SetChannel({});
  source_->SetVolume(1);
  asset_ = nullptr;
  targetTransform_ = nullptr;
  GetTransform().SetLocalPosition(Vector3(0));
  session->ClearPlayer();
  session->state_ = Session::State::FINISHED;
  if (manager_) manager_->ReturnToPool(this);
}

}  // namespace game
