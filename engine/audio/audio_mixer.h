// A mixer is a tree of groups. All levels are in decibels.
//
//     AudioMixer:
//       groups:
//         Master: {parameters: {MasterVolume: 0}}
//         Music:
//           parent: Master                                  # a group further up in the file
//           parameters: {MusicVolume: -4, MusicSetting: 0}  # what code can set, with the levels at the start
//           snapshots: {ResultScreenAudio: -20}             # added during that snapshot; the others add 0
//         Voices: {parent: Master, level: -3}
//
// A group's level is the sum of its `level`, its parameters, its snapshot and its parent's level. So a snapshot never
// undoes what the player has set. A group is silent if one of these is -80 or less.
//
// Other assets name a group like this: `channel: sounds/mixer.yaml:Music`.
#pragma once

#include <cstddef>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/assets/fields.h"

namespace game {

class AudioMixer final : public Asset {
 public:
  /// The snapshot at the start. Every mixer has it.
  static constexpr std::string_view DEFAULT_SNAPSHOT = "Default";

  void Describe(Fields& fields) override;

  // These four throw for an unknown name.

  float GetParameter(std::string_view name) const { return tree_.Parameters[GetParameterIndex(name)].Level; }
  /// The level that the file gives it.
  float GetAuthoredParameter(std::string_view name) const {
    return tree_.Parameters[GetParameterIndex(name)].AuthoredLevel;
  }
  /// The level is kept between -80 and 20.
  void SetParameter(std::string_view name, float decibels);
  /// Moves evenly, in unscaled time, from the present levels to those of the snapshot.
  void TransitionToSnapshot(std::string_view name, float seconds);

  std::optional<size_t> FindGroup(std::string_view name) const { return tree_.FindGroup(name); }
  /// The factor for the sounds of a group, at this moment.
  float GetGain(size_t group) const;

 private:
  struct Parameter {
    std::string Name;
    size_t Group;
    float AuthoredLevel;
    float Level;
  };
  struct Group {
    std::string Name;
    std::optional<size_t> Parent;
    float Level = 0;
    std::map<std::string, float, std::less<>> Snapshots;
    float Gain = 1;  // of its level and its parameters
    float TransitionFrom = 0;
    float TransitionTo = 0;
  };
  struct Tree {
    std::vector<Group> Groups;
    std::vector<Parameter> Parameters;

    void ReadGroup(const YamlNode& node);
    std::optional<size_t> FindGroup(std::string_view name) const;
    void UpdateGain(size_t group);
  };
  friend struct Codec<Tree>;

  size_t GetParameterIndex(std::string_view name) const;
  float GetSnapshotLevel(const Group& group) const;

  Tree tree_;
  double transitionStart_ = 0;
  float transitionSeconds_ = 0;
};

/// Where a sound is sent. Without a mixer, it goes straight to the output.
struct MixerGroup {
  Ref<AudioMixer> Mixer;
  size_t Index = 0;

  float Gain() const { return Mixer ? Mixer->GetGain(Index) : 1; }
};

template <>
struct Codec<MixerGroup> {
  static void Read(const YamlNode& node, MixerGroup& group, AssetReader& reader);
  static void VisitRefs(MixerGroup& group, const RefVisitor& visit) { visit(group.Mixer); }
};

}  // namespace game
