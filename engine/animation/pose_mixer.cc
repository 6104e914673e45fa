/*
 * Collects weighted clips with `Add` and writes their blend into fields with `Apply`. Bindings and
 * channels form a table: each binding has one entry per channel, which names the clip's track for
 * that field. `Apply` first repairs this table if a clip is new or the subtree has changed, then
 * runs one `Blend` per channel over all inputs. Setters and callbacks wait in a queue until every
 * field is written, because they may start another pose on the same mixer.
 */
#include "engine/animation/pose_mixer.h"

#include <algorithm>
#include <utility>

#include "engine/core/guard.h"
#include "engine/scene/joints.h"

namespace game {
namespace {

/// Weights that should add up to 1 may leave this much for the rest value.
constexpr float NEGLIGIBLE_SHARE = 1e-4f;

// A mask of 0b0101 takes x and z from `chosen`, and y and w from `others`.
Vector4 SelectCoordinates(uint8_t mask, Vector4 chosen, Vector4 others) {
  return {mask & 1 ? chosen.x : others.x, mask & 2 ? chosen.y : others.y, mask & 4 ? chosen.z : others.z,
          mask & 8 ? chosen.w : others.w};
}

/// A quaternion and its negative are the same rotation. Blending with the nearer one takes the shorter way.
Vector4 NearerSign(Vector4 rotation, Vector4 other) { return glm::dot(rotation, other) < 0 ? -rotation : rotation; }

}  // namespace

// Lives for one field and one pose: `Add` for each input with a track, `FinishLayer` after each
// layer, then `Write` once. It starts from the rest value, so that shows through wherever the
// layers leave a share open.
class PoseMixer::Blend {
 public:
  explicit Blend(Channel& channel)
      : channel_(channel), value_(channel.Rest), step_(channel.Jumps ? channel.Jumps->Rest.get() : nullptr) {}

  void Add(const AnimationTrack& track, float time, float weight);
  void FinishLayer();
  /// Returns whether the field gets another value. A switch is left for its setter.
  bool Write(Leftovers leftovers);
  /// For a flag or a switch.
  bool IsOn() const { return value_.x > NEGLIGIBLE_SHARE; }

 private:
  void Capture(uint8_t coordinates);
  Vector4 ReadField() const;
  bool WriteField(uint8_t coordinates);

  Channel& channel_;
  uint8_t touched_ = 0;  // the pose has a track for it
  uint8_t driven_ = 0;   // with a weight above 0
  Vector4 value_;        // of the finished layers
  Vector4 sum_{0};       // of the current layer
  float weight_ = 0;
  const void* step_;                    // of the finished layers
  const void* heaviestStep_ = nullptr;  // of the current layer
  float heaviestWeight_ = 0;
};

void PoseMixer::Add(const AnimationClip& clip, float time, float weight, int layer) {
  // Bindings are never erased, so inputs can refer to them by index, also when comparing with the
  // last pose.
  auto binding = std::ranges::find(bindings_, &clip, [](const Binding& other) { return other.Clip.Get(); });
  if (binding == bindings_.end()) {
    // The `Ref` only tells when the clip is unloaded, but it can't point to something constant.
    binding = bindings_.insert(binding,
                               {const_cast<AnimationClip*>(&clip), std::vector(channels_.size(), Binding::NO_TRACK)});
    hasNewClip_ = true;
  }
  inputs_.push_back({static_cast<size_t>(binding - bindings_.begin()), time, weight, layer});
}

void PoseMixer::Apply(SceneObject& root, Leftovers leftovers) {
  // Drops the inputs, or they would pile up until a later pose.
  if (!root.IsAlive() || root.IsTemplate()) return inputs_.clear();
  // While the version stays the same no target was destroyed, so the channels' plain pointers are good.
  if (hasNewClip_ || subtreeVersion_ != root.SubtreeVersion()) {
    hasNewClip_ = false;
    subtreeVersion_ = root.SubtreeVersion();
    // Comes before binding, so that freed channels can be used again and the tracks of lost
    // targets are looked up anew.
    ReleaseLostTargets(root);
    BindTargets(root);
  }
  if (std::exchange(isStale_, false) || inputs_ != lastInputs_) WritePose(leftovers);
  inputs_.swap(lastInputs_);
  inputs_.clear();
  // The inputs are put away by now, so a callback can add those of another pose.
  SendNotices();
}

// Targets.

void PoseMixer::ReleaseLostTargets(const SceneObject& root) {
  for (size_t i = 0; i < channels_.size(); ++i) {
    const Channel& channel = channels_[i];
    if (channel.Address && !(channel.Target && channel.Target->Owner().IsInside(root))) Release(i);
  }
}

// Empties the channel but keeps its place, because erasing it would shift the indices of all later
// ones in every binding.
void PoseMixer::Release(size_t channel) {
  channels_[channel] = {};
  for (Binding& binding : bindings_) binding.Tracks[channel] = Binding::NO_TRACK;
}

/// Finds the targets that were missing. Joints may have become objects since, and then go on from where they are.
void PoseMixer::BindTargets(const SceneObject& root) {
  const std::vector<Ref<IJoints>> models = root.GetComponentsInChildren<IJoints>(Inactive::Include);
  for (Binding& binding : bindings_) {
    for (size_t i = 0; binding.Clip && i < binding.Clip->Tracks().size(); ++i) {
      const auto index = static_cast<uint16_t>(i);
      // The table leads from channel to track, so the other way needs a search. A track without a
      // channel gives `channels_.size()`.
      const auto bound = static_cast<size_t>(std::ranges::find(binding.Tracks, index) - binding.Tracks.begin());
      const bool isBound = bound < channels_.size();
      if (isBound && !channels_[bound].IsJoint) continue;
      const AnimationTrack& track = binding.Clip->Tracks()[i];
      const AnimationTrack::Target target = track.FindTarget(root, models);
      if (isBound && target.Member) {
        // A new address hasn't received the pose yet, so it must be written even if the inputs
        // stay the same. The rest value is kept.
        isStale_ |= channels_[bound].Address != target.Address;
        channels_[bound].Attach(target);
      } else if (isBound) {
        Release(bound);
      } else if (target.Member) {
        binding.Tracks[OpenChannel(track, target)] = index;
        isStale_ = true;
      }
    }
  }
}

// Tracks that drive the same address share a channel, whichever clip they belong to; that is what
// lets them blend. Otherwise a free channel is used before the table grows by one entry in every
// binding.
size_t PoseMixer::OpenChannel(const AnimationTrack& track, const AnimationTrack::Target& target) {
  auto channel = std::ranges::find(channels_, target.Address, &Channel::Address);
  if (channel == channels_.end()) {
    channel = std::ranges::find(channels_, nullptr, &Channel::Address);
    if (channel == channels_.end()) {
      channel = channels_.emplace(channel);
      for (Binding& binding : bindings_) binding.Tracks.push_back(Binding::NO_TRACK);
    }
    channel->Attach(target);
    channel->Kind = track.Kind;
    const FieldType* type = target.Type->Type;
    if (track.Kind == TrackKind::Stepped) channel->Jumps = std::make_unique<Steps>(Steps{type, type->Create()});
  }
  return static_cast<size_t>(channel - channels_.begin());
}

void PoseMixer::Channel::Attach(const AnimationTrack::Target& target) {
  Address = target.Address;
  FloatCount = static_cast<uint8_t>(CountFloats(*target.Type));
  Target = Member = target.Member;
  IsJoint = target.IsJoint;
}

// Writing.

void PoseMixer::WritePose(Leftovers leftovers) {
  for (size_t i = 0; i < channels_.size(); ++i) {
    Channel& channel = channels_[i];
    Blend blend(channel);
    for (size_t input = 0; input < inputs_.size(); ++input) {
      const auto& [binding, time, weight, layer] = inputs_[input];
      const uint16_t track = bindings_[binding].Tracks[i];
      if (track != Binding::NO_TRACK) blend.Add(bindings_[binding].Clip->Tracks()[track], time, weight);
      // A layer ends where the next input has another number, so the inputs of a layer must be
      // added one after the other. This runs even if the last input has no track for the field.
      if (input + 1 == inputs_.size() || inputs_[input + 1].Layer != layer) blend.FinishLayer();
    }
    if (!blend.Write(leftovers)) continue;
    const Notice::Call change = blend.IsOn() ? Notice::Call::SwitchOn : Notice::Call::SwitchOff;
    AddNotice({channel.Member, channel.Kind == TrackKind::Switch ? change : Notice::Call::FieldsAnimated});
  }
}

// Keeps field notices ahead of switches, and each of them once among the unsent. One that was
// already sent doesn't count, so a component changed again by a nested pose hears of it again.
void PoseMixer::AddNotice(Notice notice) {
  if (notice.What != Notice::Call::FieldsAnimated) return notices_.push_back(notice);
  const auto unsent = notices_.begin() + static_cast<std::ptrdiff_t>(sentNotices_);
  if (std::find(unsent, notices_.end(), notice) != notices_.end()) return;
  const auto isSwitch = [](const Notice& other) { return other.What != Notice::Call::FieldsAnimated; };
  notices_.insert(std::find_if(unsent, notices_.end(), isSwitch), notice);
}

void PoseMixer::SendNotices() {
  // A callback may apply another pose. That call then sends what is left.
  while (sentNotices_ < notices_.size()) {
    // A copy, counted as sent before the call, because a nested `Apply` may grow or clear the
    // list. After that the loop sees 0 of 0 and ends.
    const Notice notice = notices_[sentNotices_++];
    SceneMember* target = notice.Target;
    if (!target->IsAlive()) continue;
    if (notice.What == Notice::Call::FieldsAnimated) {
      Guard(target, "OnFieldsAnimated", [target] { static_cast<SceneComponent*>(target)->OnFieldsAnimated(); });
    } else if (target == &target->Owner()) {
      target->Owner().SetActive(notice.What == Notice::Call::SwitchOn);
    } else {
      static_cast<SceneComponent*>(target)->SetEnabled(notice.What == Notice::Call::SwitchOn);
    }
  }
  notices_.clear();
  sentNotices_ = 0;
}

// One field.

void PoseMixer::Blend::Add(const AnimationTrack& track, float time, float weight) {
  const bool isRotation = channel_.Kind == TrackKind::Rotation;
  const uint8_t coordinates = isRotation ? 0b1111 : track.Coordinates;
  // Coordinates that no pose has displaced still hold their own value, which must be saved before
  // the first write.
  const auto atRest = static_cast<uint8_t>(coordinates & ~channel_.Displaced & ~touched_);
  if (atRest != 0) Capture(atRest);
  touched_ |= coordinates;
  // A weight of 0 leaves the field touched but not driven, so `Write` puts back what lies below.
  if (weight <= 0) return;
  driven_ |= coordinates;
  if (channel_.Jumps) {
    // Among equal weights, the clip added last wins.
    if (weight >= heaviestWeight_) heaviestStep_ = track.EvaluateStep(time);
    heaviestWeight_ = std::max(heaviestWeight_, weight);
    weight_ += weight;
    return;
  }
  const Vector4 value = track.Evaluate(time, channel_.Rest);
  // Coordinates that the track lacks take the lower layers' value at the same weight, so that one
  // `weight_` fits all four.
  sum_ += (isRotation ? NearerSign(value, sum_) : SelectCoordinates(coordinates, value, value_)) * weight;
  weight_ += weight;
}

void PoseMixer::Blend::FinishLayer() {
  if (weight_ == 0) return;
  if (channel_.Jumps) {
    if (weight_ >= 0.5f) step_ = heaviestStep_;
    heaviestWeight_ = weight_ = 0;
    return;
  }
  const bool isRotation = channel_.Kind == TrackKind::Rotation;
  if (weight_ == 1) {
    value_ = sum_;  // as nearly always
  } else {
    const Vector4 below = isRotation ? NearerSign(value_, sum_) : value_;
    // A sum of 2 with weight 0.25 over a 4 gives 2 + 4 * 0.75 = 5. A sum of 12 with weight 2 gives
    // 6, and nothing from below.
    value_ = sum_ / std::max(weight_, 1.0f) + below * std::max(1 - weight_, 0.0f);
  }
  if (isRotation) value_ = glm::normalize(value_);
  sum_ = Vector4(0);
  weight_ = 0;
}

void PoseMixer::Blend::Capture(uint8_t coordinates) {
  if (channel_.Jumps) {
    channel_.Jumps->Type->Copy(channel_.Address, channel_.Jumps->Rest.get());
    channel_.Jumps->Written = channel_.Jumps->Rest.get();
    return;
  }
  channel_.Rest = SelectCoordinates(coordinates, ReadField(), channel_.Rest);
  // The blend started with the old rest value, which the field may have left since.
  value_ = SelectCoordinates(coordinates, channel_.Rest, value_);
  sum_ = SelectCoordinates(coordinates, channel_.Rest * weight_, sum_);  // of clips that leave them as they are
}

Vector4 PoseMixer::Blend::ReadField() const {
  if (channel_.FloatCount == 0) return Vector4(*static_cast<const bool*>(channel_.Address) ? 1 : 0);
  Vector4 value(0);
  for (int i = 0; i < channel_.FloatCount; ++i) value[i] = static_cast<const float*>(channel_.Address)[i];
  return value;
}

bool PoseMixer::Blend::Write(Leftovers leftovers) {
  const auto coordinates =
      static_cast<uint8_t>(leftovers == Leftovers::Stay ? touched_ : touched_ | channel_.Displaced);
  if (coordinates == 0) return false;
  // If x and y were displaced and this pose drives only x, `ReturnToRest` writes both and leaves
  // just x marked. `Stay` writes x and keeps both marks, so y isn't captured as a rest value
  // later.
  channel_.Displaced = static_cast<uint8_t>((channel_.Displaced & ~coordinates) | driven_);
  return WriteField(coordinates);
}

bool PoseMixer::Blend::WriteField(uint8_t coordinates) {
  if (channel_.Jumps) {
    // Compares the pointers to the steps, not the values behind them.
    if (std::exchange(channel_.Jumps->Written, step_) == step_) return false;
    channel_.Jumps->Type->Copy(step_, channel_.Address);
    return true;
  }
  if (channel_.FloatCount == 0) {
    bool& flag = *static_cast<bool*>(channel_.Address);
    if (flag == IsOn()) return false;
    // A switch only reports the difference here; `SendNotices` then calls its setter.
    if (channel_.Kind == TrackKind::Flag) flag = !flag;
    return true;
  }
  auto* numbers = static_cast<float*>(channel_.Address);
  // With 3 floats the limit is 0b0111, so a rotation's or track's fourth bit can't write past the
  // field.
  const int present = coordinates & ((1 << channel_.FloatCount) - 1);
  bool isChanged = false;
  for (int i = 0; i < 4; ++i) {
    if (!(present >> i & 1) || numbers[i] == value_[i]) continue;
    numbers[i] = value_[i];
    isChanged = true;
  }
  return isChanged;
}

}  // namespace game
