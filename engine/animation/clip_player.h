//     ClipPlayer:
//       clip: idle.yaml                      # the default clip, which plays when the object becomes active
//       clips: [walk.yaml, death.yaml]       # named like their files, or with names: {walk: heavy_walk.yaml}
//       playAutomatically: false             # true by default
#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/animation_driver.h"
#include "engine/animation/clip_state.h"
#include "engine/animation/pose_mixer.h"

namespace game {

struct NamedClips {
  struct Entry {
    std::string Name;
    Ref<AnimationClip> Clip;
  };
  std::vector<Entry> Entries;
};

template <>
struct Codec<NamedClips> {
  static void Read(const YamlNode& node, NamedClips& clips, AssetReader& reader);
  static void VisitRefs(NamedClips& clips, const RefVisitor& visit);
};

/// Plays and blends clips by name, on game time, whether or not the object is seen.
///
/// The highest layer takes its weight of the whole pose first, then the next, and the rest pose fills up. So a clip at
/// full weight hides all lower layers and silences their events. Events fire before the frame's pose is written.
///
/// Disabling the component pauses it, and deactivating its object stops it. Playing a name that it lacks logs an error.
class ClipPlayer final : public AnimationDriver {
 public:
  static constexpr float DEFAULT_FADE_TIME = 0.3f;

  void Describe(Fields& fields) override;
  std::vector<const AnimationClip*> GetClips() const override;

  /// In the order of `clips`. A default clip that isn't among those comes first. Only `AddClip` may change the list.
  std::deque<ClipState>& States();
  /// Null if there is none.
  ClipState* FindState(std::string_view name);
  ClipState* FindState(const AnimationClip& clip);
  bool HasClip(std::string_view name) { return FindState(name) != nullptr; }
  /// Replaces a clip of the same name. Without a name, it is named like its file.
  ClipState& AddClip(AnimationClip& clip, std::string name = {});

  /// Null if there is none.
  const AnimationClip* DefaultClip() const { return defaultClip_.Get(); }
  ClipState* DefaultState() { return defaultClip_ ? FindState(*defaultClip_) : nullptr; }
  /// Adds the clip if the player lacks it.
  void SetDefaultClip(AnimationClip& clip);
  bool PlaysAutomatically() const { return playsAutomatically_; }
  /// Switching it off also takes back an automatic start that no frame has shown yet.
  void SetPlaysAutomatically(bool playsAutomatically);

  /// Plays the default clip, if there is one.
  void PlayDefault();
  /// Plays it at full weight from where it stands, and stops the others of its layer.
  void Play(std::string_view name);
  /// Fades it in, and the others of its layer out.
  void CrossFade(std::string_view name, float fadeTime = DEFAULT_FADE_TIME);
  /// Plays it and moves its weight, leaving the others playing. At a weight of 0 it stops. After a fade, the fields of
  /// clips that no longer play are back at rest.
  void Blend(std::string_view name, float targetWeight = 1, float fadeTime = DEFAULT_FADE_TIME);
  /// A stopped clip is rewound, and leaves its fields as they are.
  void Stop();
  void Stop(std::string_view name);
  void Rewind();
  void Rewind(std::string_view name);
  bool IsPlaying();
  bool IsPlaying(std::string_view name);

  /// Writes the pose of the enabled states now, without events. Like `SampleClip`, it also works while disabled.
  void Sample();
  /// Poses the object by any clip, at a time in seconds.
  void SampleClip(const AnimationClip& clip, float time);

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void Animate() override;

  ClipState& SetState(const std::string& name, AnimationClip& clip);
  ClipState* FindStateToPlay(std::string_view name);
  void PlayState(ClipState& state);
  void PlayByName(const std::string& name) { Play(name); }
  static void StopState(ClipState& state);
  static void AdvanceFade(ClipState& state, float seconds);
  void ShareOutWeights();
  void WritePose();

  Ref<AnimationClip> defaultClip_;
  NamedClips clips_;
  bool playsAutomatically_ = true;

  std::deque<ClipState> states_;
  PoseMixer mixer_;
  ClipState* automaticStart_ = nullptr;  // until its first frame
  bool returnsLeftPoses_ = false;        // with the next pose
};

}  // namespace game
