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
  static constexpr size_t UNBOUND = static_cast<size_t>(-1);

  struct Input {
    size_t Binding;
    float Time;
    float Weight;
    int Layer;
    bool operator==(const Input&) const = default;
  };
  struct Binding {
    Ref<AnimationClip> Clip;
    std::vector<size_t> Channels;  // for each track
  };
  /// One field of one target. The masks have a bit for each coordinate.
  struct Channel {
    void Capture(uint8_t coordinates);
    void Accumulate(const AnimationTrack& track, float time, float weight);
    void FinishLayer();
    Vector4 ReadField() const;
    /// Returns whether the field gets another value. A switch is left for its setter.
    bool Write(uint8_t coordinates);

    void* Address = nullptr;  // null if the channel is free
    TrackKind Kind = TrackKind::Numbers;
    uint8_t FloatCount = 0;
    uint8_t Touched = 0;    // the new pose has a track for it
    uint8_t Driven = 0;     // with a weight above 0
    uint8_t Displaced = 0;  // the field doesn't hold its rest value
    Vector4 Rest{0};
    Vector4 Value{0};  // of the finished layers
    Vector4 Sum{0};    // of the current layer
    Vector4 Weight{0};
    Ref<SceneMember> Target;
    SceneComponent* Component = nullptr;  // the target, unless that is an object

    // Only for stepped tracks.
    const FieldType* Type = nullptr;
    std::shared_ptr<void> RestStep;
    const void* Step = nullptr;          // of the finished layers
    const void* HeaviestStep = nullptr;  // of the current layer
    float HeaviestWeight = 0;
    const void* WrittenStep = nullptr;
  };
  /// A call that is due after the fields are written.
  struct Notice {
    enum class Call : uint8_t { FieldsAnimated, SwitchOn, SwitchOff };

    SceneMember* Target;
    Call What;
    bool operator==(const Notice&) const = default;
  };

  void ReleaseLostTargets(const SceneObject& root);
  void BindMissingTargets(const SceneObject& root);
  size_t GetChannel(const AnimationTrack& track, SceneMember* target);
  void Mix();
  void Write(Leftovers leftovers);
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
