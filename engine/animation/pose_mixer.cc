#include "engine/animation/pose_mixer.h"

#include <algorithm>
#include <utility>

#include "engine/core/guard.h"

namespace game {
namespace {

/// Weights that should add up to 1 may leave this much for the rest value.
constexpr float NEGLIGIBLE_SHARE = 1e-4f;

/// 1 for each coordinate of the mask, and 0 for the others.
Vector4 ExpandMask(uint8_t mask) { return Vector4(mask & 1, mask >> 1 & 1, mask >> 2 & 1, mask >> 3 & 1); }

Vector4 SelectCoordinates(uint8_t mask, Vector4 chosen, Vector4 others) {
  return {mask & 1 ? chosen.x : others.x, mask & 2 ? chosen.y : others.y, mask & 4 ? chosen.z : others.z,
          mask & 8 ? chosen.w : others.w};
}

/// A quaternion and its negative are the same rotation. Blending with the nearer one takes the shorter way.
Vector4 NearerSign(Vector4 rotation, Vector4 other) { return glm::dot(rotation, other) < 0 ? -rotation : rotation; }

}  // namespace

void PoseMixer::Add(const AnimationClip& clip, float time, float weight, int layer) {
  auto binding = std::ranges::find(bindings_, &clip, [](const Binding& other) { return other.Clip.Get(); });
  if (binding == bindings_.end()) {
    // The `Ref` only tells when the clip is unloaded, but it can't point to something constant.
    binding =
        bindings_.insert(binding, {const_cast<AnimationClip*>(&clip), std::vector(clip.Tracks().size(), UNBOUND)});
    hasNewClip_ = true;
  }
  inputs_.push_back({static_cast<size_t>(binding - bindings_.begin()), time, weight, layer});
}

void PoseMixer::Apply(SceneObject& root, Leftovers leftovers) {
  if (!root.IsAlive() || root.IsTemplate()) return inputs_.clear();
  // While the version stays the same no target was destroyed, so the channels' plain pointers are good.
  if (hasNewClip_ || subtreeVersion_ != root.SubtreeVersion()) {
    hasNewClip_ = false;
    subtreeVersion_ = root.SubtreeVersion();
    ReleaseLostTargets(root);
    BindMissingTargets(root);
  }
  if (std::exchange(isStale_, false) || inputs_ != lastInputs_) {
    Mix();
    Write(leftovers);
  }
  inputs_.swap(lastInputs_);
  inputs_.clear();
  SendNotices();
}

void PoseMixer::ReleaseLostTargets(const SceneObject& root) {
  for (size_t i = 0; i < channels_.size(); ++i) {
    Channel& channel = channels_[i];
    if (!channel.Address || (channel.Target && channel.Target->Owner().IsInside(root))) continue;
    channel = {};
    for (Binding& binding : bindings_) std::ranges::replace(binding.Channels, i, UNBOUND);
  }
}

void PoseMixer::BindMissingTargets(const SceneObject& root) {
  for (Binding& binding : bindings_) {
    for (size_t i = 0; binding.Clip && i < binding.Channels.size(); ++i) {
      if (binding.Channels[i] != UNBOUND) continue;
      const AnimationTrack& track = binding.Clip->Tracks()[i];
      if (SceneMember* target = track.FindTarget(root)) {
        binding.Channels[i] = GetChannel(track, target);
        isStale_ = true;
      }
    }
  }
}

size_t PoseMixer::GetChannel(const AnimationTrack& track, SceneMember* target) {
  // Looked up again, because the two kinds of transform keep their fields in different places.
  const Fields::Field& field = *target->Class().GetFields().FindField(track.Field->Name);
  void* address = field.In(static_cast<DescribedObject*>(target));
  auto channel = std::ranges::find(channels_, address, &Channel::Address);
  if (channel == channels_.end()) {
    channel = std::ranges::find(channels_, nullptr, &Channel::Address);
    if (channel == channels_.end()) channel = channels_.emplace(channel);
    channel->Address = address;
    channel->Kind = track.Kind;
    channel->FloatCount = static_cast<uint8_t>(CountFloats(field));
    channel->Target = target;
    channel->Component = target == &target->Owner() ? nullptr : static_cast<SceneComponent*>(target);
    channel->Type = field.Type;
    if (track.Kind == TrackKind::Stepped) channel->RestStep = field.Type->Create();
  }
  return static_cast<size_t>(channel - channels_.begin());
}

void PoseMixer::Mix() {
  for (Channel& channel : channels_) {
    channel.Value = channel.Rest;
    channel.Step = channel.RestStep.get();
  }
  for (size_t i = 0; i < inputs_.size(); ++i) {
    const Input& input = inputs_[i];
    const Binding& binding = bindings_[input.Binding];
    const std::vector<AnimationTrack>& tracks = binding.Clip->Tracks();
    for (size_t track = 0; track < tracks.size(); ++track) {
      const size_t channel = binding.Channels[track];
      if (channel != UNBOUND) channels_[channel].Accumulate(tracks[track], input.Time, input.Weight);
    }
    if (i + 1 < inputs_.size() && inputs_[i + 1].Layer == input.Layer) continue;
    for (Channel& channel : channels_) channel.FinishLayer();
  }
}

void PoseMixer::Write(Leftovers leftovers) {
  for (Channel& channel : channels_) {
    const uint8_t coordinates = leftovers == Leftovers::Stay ? channel.Touched : channel.Touched | channel.Displaced;
    if (coordinates == 0) continue;
    const bool isChanged = channel.Write(coordinates);
    channel.Displaced = static_cast<uint8_t>((channel.Displaced & ~coordinates) | channel.Driven);
    channel.Touched = channel.Driven = 0;
    if (!isChanged) continue;
    const auto unsent = notices_.begin() + static_cast<std::ptrdiff_t>(sentNotices_);
    if (channel.Kind == TrackKind::Switch) {
      const bool isOn = channel.Value.x > NEGLIGIBLE_SHARE;
      notices_.push_back({channel.Target.Get(), isOn ? Notice::Call::SwitchOn : Notice::Call::SwitchOff});
    } else if (const Notice notice{channel.Component, Notice::Call::FieldsAnimated};
               std::find(unsent, notices_.end(), notice) == notices_.end()) {
      const auto isSwitch = [](const Notice& other) { return other.What != Notice::Call::FieldsAnimated; };
      notices_.insert(std::find_if(unsent, notices_.end(), isSwitch), notice);
    }
  }
}

void PoseMixer::SendNotices() {
  // A callback may apply another pose. That call then sends what is left.
  while (sentNotices_ < notices_.size()) {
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

// One channel.

void PoseMixer::Channel::Capture(uint8_t coordinates) {
  if (Kind == TrackKind::Stepped) {
    Type->Copy(Address, RestStep.get());
    WrittenStep = RestStep.get();
    return;
  }
  Rest = SelectCoordinates(coordinates, ReadField(), Rest);
  Value = SelectCoordinates(coordinates, Rest, Value);
}

void PoseMixer::Channel::Accumulate(const AnimationTrack& track, float time, float weight) {
  const uint8_t coordinates = Kind == TrackKind::Rotation ? 0b1111 : track.Coordinates;
  const auto atRest = static_cast<uint8_t>(coordinates & ~Displaced & ~Touched);
  if (atRest != 0) Capture(atRest);
  Touched |= coordinates;
  if (weight <= 0) return;
  Driven |= coordinates;
  if (Kind == TrackKind::Stepped) {
    if (weight >= HeaviestWeight) HeaviestStep = track.EvaluateStep(time);
    HeaviestWeight = std::max(HeaviestWeight, weight);
    Weight.x += weight;
    return;
  }
  const Vector4 value = track.Evaluate(time, Rest);
  const Vector4 weights = ExpandMask(coordinates) * weight;
  Sum += (Kind == TrackKind::Rotation ? NearerSign(value, Sum) : value) * weights;
  Weight += weights;
}

void PoseMixer::Channel::FinishLayer() {
  if (Weight == Vector4(0)) return;
  if (Kind == TrackKind::Stepped) {
    if (Weight.x >= 0.5f) Step = HeaviestStep;
    HeaviestWeight = Weight.x = 0;
    return;
  }
  const Vector4 below = Kind == TrackKind::Rotation ? NearerSign(Value, Sum) : Value;
  Value = Sum / glm::max(Weight, 1.0f) + below * glm::max(1.0f - Weight, 0.0f);
  if (Kind == TrackKind::Rotation) Value = glm::normalize(Value);
  Sum = Weight = Vector4(0);
}

Vector4 PoseMixer::Channel::ReadField() const {
  if (FloatCount == 0) return Vector4(*static_cast<const bool*>(Address) ? 1 : 0);
  Vector4 value(0);
  for (int i = 0; i < FloatCount; ++i) value[i] = static_cast<const float*>(Address)[i];
  return value;
}

bool PoseMixer::Channel::Write(uint8_t coordinates) {
  if (Kind == TrackKind::Stepped) {
    if (std::exchange(WrittenStep, Step) == Step) return false;
    Type->Copy(Step, Address);
    return true;
  }
  if (FloatCount == 0) {
    bool& flag = *static_cast<bool*>(Address);
    if (flag == (Value.x > NEGLIGIBLE_SHARE)) return false;
    if (Kind == TrackKind::Flag) flag = !flag;
    return true;
  }
  bool isChanged = false;
  for (int i = 0; i < FloatCount; ++i) {
    float& number = static_cast<float*>(Address)[i];
    if (coordinates >> i & 1) isChanged |= std::exchange(number, Value[i]) != Value[i];
  }
  return isChanged;
}

}  // namespace game
