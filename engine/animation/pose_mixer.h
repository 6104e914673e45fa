#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/animation/animation_clip.h"
#include "engine/scene/scene_object.h"

namespace game {

/// Blends clips, and writes the result into the fields of one object and those below it.
///
/// A field's rest value is the one that it had when a clip began to drive it. Where the weights for a field add up to
/// less than 1, the lower layers fill up, and in the end the rest value. A bool is true while any share of it is.
/// Other values that can't be blended come from the clip with the largest weight.
class PoseMixer {
 public:
  /// What happens to a field that an earlier pose has changed, and that the new one has no track for.
  enum class Leftovers { Stay, ReturnToRest };

  /// Adds a clip to the next pose; lower layers first. With a weight of 0, it brings its fields back to rest.
  void Add(const AnimationClip& clip, float time, float weight, int layer = 0);
  /// Writes the pose, unless it is the same as the last. Then calls `OnFieldsAnimated` once on each component that
  /// changed, and last switches objects and components on and off. The root must always be the same.
  void Apply(SceneObject& root, Leftovers leftovers);
  /// Has the next pose written even if it is the same as the last.
  void Invalidate() { isStale_ = true; }

 private:
  struct Input {
    size_t Binding;
    float Time;
    float Weight;
    int Layer;
    bool operator==(const Input&) const = default;
  };
  struct Binding {
    static constexpr uint16_t NO_TRACK = 0xFFFF;

    Ref<AnimationClip> Clip;
    std::vector<uint16_t> Tracks;  // the index of the one that drives each channel
  };
  /// What a field needs that can't be blended.
  struct Steps {
    const FieldType* Type;
    std::shared_ptr<void> Rest;
    const void* Written = nullptr;
  };
  /// One field of one target. Each unit has dozens, so they are small. The mask has a bit for each coordinate.
  struct Channel {
    void Attach(const AnimationTrack::Target& target);

    void* Address = nullptr;  // null if the channel is free
    TrackKind Kind = TrackKind::Numbers;
    uint8_t FloatCount = 0;
    uint8_t Displaced = 0;  // the field doesn't hold its rest value
    bool IsJoint = false;   // of a model, and no object yet
    Vector4 Rest{0};
    SceneMember* Member = nullptr;
    Ref<SceneMember> Target;       // the same; tells when that is destroyed
    std::unique_ptr<Steps> Jumps;  // only for stepped tracks
  };
  /// The new value of one field.
  class Blend;
  /// A call that is due after the fields are written.
  struct Notice {
    enum class Call : uint8_t { FieldsAnimated, SwitchOn, SwitchOff };

    SceneMember* Target;
    Call What;
    bool operator==(const Notice&) const = default;
  };

  void ReleaseLostTargets(const SceneObject& root);
  void BindTargets(const SceneObject& root);
  size_t OpenChannel(const AnimationTrack& track, const AnimationTrack::Target& target);
  void Release(size_t channel);
  void WritePose(Leftovers leftovers);
  void AddNotice(Notice notice);
  void SendNotices();

  std::vector<Input> inputs_;
  std::vector<Input> lastInputs_;
  std::vector<Binding> bindings_;
  std::vector<Channel> channels_;
  std::vector<Notice> notices_;
  size_t sentNotices_ = 0;
  uint32_t subtreeVersion_ = 0;
  bool hasNewClip_ = false;
  bool isStale_ = false;
};

}  // namespace game
