/*
 * Keeps one state per clip name and turns the playing ones into a pose. Play, CrossFade and Blend
 * only set flags, weights and fades; each frame `Animate` then moves the fades, shares out the
 * weights, advances the playheads, writes the pose and at last stops what has ended. `States()`
 * builds the list from the described fields on first use, so methods go through it before they
 * touch `states_`. The list is a deque that only grows at its end, so pointers to its states stay
 * valid.
 */
#include "engine/animation/clip_player.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "base/log.h"
#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/math/scalars.h"

namespace game {

void Codec<NamedClips>::Read(const YamlNode& node, NamedClips& clips, AssetReader& reader) {
  clips.Entries.clear();
  for (const YamlNode& entry : node.IsList() ? node.Children : node.AsMap()) {
    reader.Try([&] {
      Ref<AnimationClip> clip;
      Codec<Ref<AnimationClip>>::Read(entry, clip, reader);
      if (!clip) return;
      // A list takes the name from the clip itself and a map from the key. Names must be unique,
      // since `SetState` would let a second clip replace the first.
      const std::string name = node.IsList() ? clip->ShortName() : entry.Key;
      if (std::ranges::count(clips.Entries, name, &NamedClips::Entry::Name) > 0) {
        entry.Fail(fmt::format("there are two clips named '{}'", name));
      }
      clips.Entries.push_back({name, clip});
    });
  }
}

void Codec<NamedClips>::VisitRefs(NamedClips& clips, const RefVisitor& visit) {
  for (NamedClips::Entry& entry : clips.Entries) visit(entry.Clip);
}

void ClipPlayer::Describe(Fields& fields) {
  fields.Add("clip", defaultClip_);
  fields.Add("clips", clips_);
  fields.Add("playAutomatically", playsAutomatically_);
  fields.Add("PlayDefault", &ClipPlayer::PlayDefault);
  fields.Add("PlayClip", &ClipPlayer::PlayByName);
}

std::vector<const AnimationClip*> ClipPlayer::GetClips() const {
  std::vector<const AnimationClip*> all{defaultClip_.Get()};
  for (const NamedClips::Entry& entry : clips_.Entries) all.push_back(entry.Clip.Get());
  std::erase(all, nullptr);
  return all;
}

// States.

std::deque<ClipState>& ClipPlayer::States() {
  // They are made on first use, since other components may ask before this one is created.
  if (!states_.empty()) return states_;
  // A default clip that is also listed gets one state, under its name in the list, and not a
  // second one under its short name.
  const auto isDefault = [this](const NamedClips::Entry& entry) { return entry.Clip.Get() == defaultClip_.Get(); };
  if (defaultClip_ && std::ranges::none_of(clips_.Entries, isDefault))
    SetState(defaultClip_->ShortName(), *defaultClip_);
  for (const NamedClips::Entry& entry : clips_.Entries) {
    if (entry.Clip) SetState(entry.Name, *entry.Clip);
  }
  return states_;
}

ClipState& ClipPlayer::SetState(const std::string& name, AnimationClip& clip) {
  const auto existing = std::ranges::find(states_, name, &ClipState::name_);
  // An existing state is reused, so pointers to it stay valid and its speed and layer are kept.
  ClipState& state = existing == states_.end() ? states_.emplace_back() : *existing;
  // A clip that takes the default clip's name takes its role too.
  if (state.clip_ && state.clip_ == defaultClip_) defaultClip_ = &clip;
  StopState(state);
  state.name_ = name;
  state.clip_ = &clip;
  state.Wrap = clip.IsLooping() ? WrapMode::Loop : WrapMode::Once;
  return state;
}

ClipState* ClipPlayer::FindState(std::string_view name) {
  const auto found = std::ranges::find(States(), name, &ClipState::name_);
  return found == states_.end() ? nullptr : &*found;
}

ClipState* ClipPlayer::FindState(const AnimationClip& clip) {
  const auto found = std::ranges::find(States(), &clip, &ClipState::Clip);
  return found == states_.end() ? nullptr : &*found;
}

ClipState* ClipPlayer::FindStateToPlay(std::string_view name) {
  ClipState* state = FindState(name);
  if (!state) Log::Error("[ClipPlayer] '{}' has no clip '{}'.", Owner().Path(), name);
  return state;
}

ClipState& ClipPlayer::AddClip(AnimationClip& clip, std::string name) {
  States();  // those of the template come first
  if (name.empty()) name = clip.ShortName();
  // `clips_` is a described field, so copies of the object get the clip too.
  std::erase_if(clips_.Entries, [&](const NamedClips::Entry& entry) { return entry.Name == name; });
  clips_.Entries.push_back({name, &clip});
  return SetState(name, clip);
}

void ClipPlayer::SetDefaultClip(AnimationClip& clip) {
  if (!FindState(clip)) AddClip(clip);
  defaultClip_ = &clip;
}

void ClipPlayer::SetPlaysAutomatically(bool playsAutomatically) {
  playsAutomatically_ = playsAutomatically;
  if (!playsAutomatically && automaticStart_) StopState(*std::exchange(automaticStart_, nullptr));
}

// Playing.

void ClipPlayer::PlayDefault() {
  if (ClipState* state = DefaultState()) PlayState(*state);
}

void ClipPlayer::Play(std::string_view name) {
  if (ClipState* state = FindStateToPlay(name)) PlayState(*state);
}

void ClipPlayer::PlayState(ClipState& state) {
  for (ClipState& other : States()) {
    if (&other != &state && other.IsEnabled && other.Layer == state.Layer) StopState(other);
  }
  state.IsEnabled = true;
  state.Weight = 1;
  state.fade_.reset();
  automaticStart_ = nullptr;
  mixer_.Invalidate();
}

void ClipPlayer::CrossFade(std::string_view name, float fadeTime) {
  const ClipState* state = FindStateToPlay(name);
  if (!state) return;
  for (ClipState& other : States()) {
    // This also hits the clip to fade in, if it is already playing. `Blend` must therefore come
    // after the loop, to replace that fade with one towards 1.
    if (other.IsEnabled && other.Layer == state->Layer) other.fade_ = {0, fadeTime};
  }
  Blend(name, 1, fadeTime);
}

void ClipPlayer::Blend(std::string_view name, float targetWeight, float fadeTime) {
  ClipState* state = FindStateToPlay(name);
  if (!state) return;
  // A stopped clip starts from weight 0, while one that is playing fades on from the weight it
  // has.
  if (!std::exchange(state->IsEnabled, true)) state->Weight = 0;
  state->fade_ = {Clamp01(targetWeight), fadeTime};
  automaticStart_ = nullptr;
  returnsLeftPoses_ = true;
}

void ClipPlayer::StopState(ClipState& state) {
  // Must come before the flag is cleared. Only a playing clip that last had a share of the pose
  // has left something behind, and an earlier mark is kept.
  state.hasLeftPose_ |= state.IsEnabled && state.share_ > 0;
  state.IsEnabled = false;
  state.Weight = 0;
  state.fade_.reset();
  state.SetTime(0);
}

void ClipPlayer::Stop() {
  for (ClipState& state : States()) StopState(state);
}

void ClipPlayer::Stop(std::string_view name) {
  if (ClipState* state = FindState(name)) StopState(*state);
}

void ClipPlayer::Rewind() {
  for (ClipState& state : States()) state.SetTime(0);
}

void ClipPlayer::Rewind(std::string_view name) {
  if (ClipState* state = FindState(name)) state->SetTime(0);
}

bool ClipPlayer::IsPlaying() { return std::ranges::any_of(States(), &ClipState::IsEnabled); }

bool ClipPlayer::IsPlaying(std::string_view name) {
  const ClipState* state = FindState(name);
  return state && state->IsEnabled;
}

void ClipPlayer::Sample() {
  mixer_.Invalidate();
  WritePose();
}

void ClipPlayer::SampleClip(const AnimationClip& clip, float time) {
  mixer_.Invalidate();
  mixer_.Add(clip, time, 1);
  mixer_.Apply(Owner(), PoseMixer::Leftovers::Stay);
}

// Frames.

void ClipPlayer::OnEnabled() {
  AnimationDriver::OnEnabled();
  // Clips that were only paused by disabling the component go on, and the default clip doesn't cut
  // in.
  if (!playsAutomatically_ || IsPlaying()) return;
  PlayDefault();
  // Set after `PlayDefault`, which clears it.
  automaticStart_ = DefaultState();
}

void ClipPlayer::OnDisabled() {
  automaticStart_ = nullptr;
  if (!Owner().IsActive()) Stop();
}

void ClipPlayer::Animate() {
  automaticStart_ = nullptr;
  if (!IsPlaying()) return;
  const float seconds = Time().DeltaTime();
  for (ClipState& state : States()) AdvanceFade(state, seconds);
  // The shares are needed now, as a clip without one sends no events. `WritePose` works them out
  // again, since an event may have started or stopped clips.
  ShareOutWeights();
  for (ClipState& state : States()) {
    if (!state.IsEnabled || !state.clip_ || state.Speed == 0) continue;
    const SceneObject* receiver = state.SendsEvents && state.share_ > 0 ? &Owner() : nullptr;
    state.playhead_.Advance(*state.clip_, state.Wrap == WrapMode::Loop, seconds * state.Speed, receiver);
  }
  WritePose();
  // States are stopped only after the pose is written, as a stopped one is left out of it and the
  // last pose would be lost.
  for (ClipState& state : States()) {
    if (!state.IsEnabled) continue;
    // A clip that ends while it fades holds its last pose until the fade is over.
    const bool isOver = state.fade_ ? state.IsFadedOut() : state.Wrap == WrapMode::Once && state.IsAtEnd();
    if (isOver || !state.clip_) StopState(state);
  }
}

void ClipPlayer::AdvanceFade(ClipState& state, float seconds) {
  if (!state.IsEnabled || !state.fade_) return;
  auto& [target, secondsLeft] = *state.fade_;
  if (!IsTimeReached(seconds, secondsLeft)) {
    // Covers the same part of the way that the frame takes of the time left, which makes the fade
    // straight. From 0 to 1 with 0.3 s left, a frame of 0.1 s adds 0.33, and the next adds 0.67 *
    // 0.1 / 0.2, again 0.33.
    state.Weight += (target - state.Weight) * seconds / secondsLeft;
    secondsLeft -= seconds;
    return;
  }
  state.Weight = target;
  // A fade to 0 stays set, because `IsFadedOut` needs it to have `Animate` stop the clip.
  if (target > 0) state.fade_.reset();
}

void ClipPlayer::ShareOutWeights() {
  const auto getWeight = [](const ClipState& state) { return state.IsEnabled && state.Weight > 0 ? state.Weight : 0; };
  for (ClipState& state : States()) {
    state.share_ = getWeight(state);
    if (state.share_ == 0) continue;
    float inLayer = 0;
    float above = 0;
    for (const ClipState& other : States()) {
      if (other.Layer == state.Layer) inLayer += getWeight(other);
      if (other.Layer > state.Layer) above += getWeight(other);
    }
    // Say a clip in layer 1 has weight 0.25 and two in layer 0 have 1 each. For the lower ones
    // `above` is 0.25 and `left` 0.75, so each gets 1 * 0.75 / 2 = 0.375. Weights that fit are not
    // scaled up, which leaves the remainder to the rest pose.
    const float left = std::max(1 - above, 0.0f);
    if (inLayer > left) state.share_ *= left / inLayer;
  }
}

void ClipPlayer::WritePose() {
  ShareOutWeights();
  const bool returnsLeftPoses = std::exchange(returnsLeftPoses_, false);
  for (ClipState& state : States()) {
    // A stopped clip has a share of 0, so adding it once brings in its fields without its pose,
    // and they go back to rest.
    if (!state.clip_ || !(state.IsEnabled || (state.hasLeftPose_ && returnsLeftPoses))) continue;
    state.hasLeftPose_ = false;
    mixer_.Add(*state.clip_, state.playhead_.TimeInClip(*state.clip_, state.Wrap == WrapMode::Loop), state.share_);
  }
  mixer_.Apply(Owner(), PoseMixer::Leftovers::Stay);
}

}  // namespace game
