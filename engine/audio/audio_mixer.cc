/*
 * Reads a tree of groups and works out the gain of each. The part that comes from a group's level
 * and parameters is stored, and is renewed when a parameter changes. The snapshot's part moves
 * with time, so `GetGain` works it out on each call and then multiplies by the gains of the
 * parents. A parent must stand further up in the file, so the chain of parents always ends.
 */
#include "engine/audio/audio_mixer.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

#include "engine/assets/codecs.h"
#include "engine/audio/decibels.h"
#include "engine/core/clock.h"

namespace game {
namespace {

constexpr float MAX_MIXER_LEVEL = 20;

// At -80 decibels a plain conversion would still leave a gain of 0.0001, so the lowest level is
// made truly silent.
float MixerLevelToGain(float level) { return level > SILENT_LEVEL ? DecibelsToGain(level) : 0; }

float ReadMixerLevel(const YamlNode& node) {
  const auto level = node.AsNumber<float>();
  if (level < SILENT_LEVEL || level > MAX_MIXER_LEVEL) node.FailExpecting("a level from -80 to 20");
  return level;
}

}  // namespace

template <>
struct Codec<AudioMixer::Tree> {
  static void Read(const YamlNode& node, AudioMixer::Tree& tree, AssetReader&) {
    for (const YamlNode& group : node.AsMap()) tree.ReadGroup(group);
  }
};

void AudioMixer::Tree::ReadGroup(const YamlNode& node) {
  Group group;
  group.Name = node.Key;
  for (const YamlNode& entry : node.AsMap()) {
    if (entry.Key == "parent") {
      group.Parent = FindGroup(entry.AsText());
      if (!group.Parent) entry.FailExpecting("a group further up in the file");
    } else if (entry.Key == "level") {
      group.Level = ReadMixerLevel(entry);
    } else if (entry.Key == "parameters") {
      for (const YamlNode& parameter : entry.AsMap()) {
        // Code sets a parameter by its name alone, so the name must be unique in the whole mixer
        // and not just in its group.
        if (std::ranges::count(Parameters, parameter.Key, &Parameter::Name) > 0) {
          parameter.Fail(fmt::format("another group has the parameter '{}' already", parameter.Key));
        }
        const float level = ReadMixerLevel(parameter);
        // The group is added after its fields are read, so the present size is the index that it
        // will get.
        Parameters.push_back({parameter.Key, Groups.size(), level, level});
      }
    } else if (entry.Key == "snapshots") {
      for (const YamlNode& snapshot : entry.AsMap()) group.Snapshots[snapshot.Key] = ReadMixerLevel(snapshot);
    } else {
      entry.Fail(fmt::format("a mixer's group has no field '{}'", entry.Key));
    }
  }
  // A new mixer counts as having finished its move to the default snapshot. A group that doesn't
  // list it stays at 0.
  if (const auto first = group.Snapshots.find(DEFAULT_SNAPSHOT); first != group.Snapshots.end()) {
    group.TransitionTo = first->second;
  }
  Groups.push_back(std::move(group));
  UpdateGain(Groups.size() - 1);
}

std::optional<size_t> AudioMixer::Tree::FindGroup(std::string_view name) const {
  const auto found = std::ranges::find(Groups, name, &Group::Name);
  if (found == Groups.end()) return std::nullopt;
  return static_cast<size_t>(found - Groups.begin());
}

// Decibels add up where gains multiply, so a single part at -80 makes the whole product 0.
void AudioMixer::Tree::UpdateGain(size_t group) {
  Groups[group].Gain = MixerLevelToGain(Groups[group].Level);
  for (const Parameter& parameter : Parameters) {
    if (parameter.Group == group) Groups[group].Gain *= MixerLevelToGain(parameter.Level);
  }
}

void AudioMixer::Describe(Fields& fields) { fields.Add("groups", tree_); }

void AudioMixer::SetParameter(std::string_view name, float decibels) {
  Parameter& parameter = tree_.Parameters[GetParameterIndex(name)];
  // The comparison is this way round so that a value that is not a number becomes silence. A level
  // of 25 becomes 20.
  parameter.Level = decibels > SILENT_LEVEL ? std::min(decibels, MAX_MIXER_LEVEL) : SILENT_LEVEL;
  tree_.UpdateGain(parameter.Group);
}

void AudioMixer::TransitionToSnapshot(std::string_view name, float seconds) {
  const auto hasSnapshot = [&](const Group& group) { return group.Snapshots.contains(name); };
  if (name != DEFAULT_SNAPSHOT && std::ranges::none_of(tree_.Groups, hasSnapshot)) {
    throw std::invalid_argument(fmt::format("[AudioMixer] '{}' has no snapshot '{}'.", Name(), name));
  }
  for (Group& group : tree_.Groups) {
    // A move that is cut short goes on from where it is. Halfway from 0 to -20, the next one
    // starts at -10.
    group.TransitionFrom = GetSnapshotLevel(group);
    group.TransitionTo = hasSnapshot(group) ? group.Snapshots.find(name)->second : 0;
  }
  // The times change after the loop, because `GetSnapshotLevel` needs those of the old move there.
  transitionStart_ = Time().UnscaledTime();
  transitionSeconds_ = seconds;
}

float AudioMixer::GetGain(size_t index) const {
  const Group& group = tree_.Groups.at(index);
  const float snapshot = GetSnapshotLevel(group);
  // A group at -4 with a snapshot of -20, under a parent at 0, comes to -24 decibels, a gain of
  // about 0.063.
  return group.Gain * (snapshot == 0 ? 1 : MixerLevelToGain(snapshot)) * (group.Parent ? GetGain(*group.Parent) : 1);
}

size_t AudioMixer::GetParameterIndex(std::string_view name) const {
  const auto found = std::ranges::find(tree_.Parameters, name, &Parameter::Name);
  if (found == tree_.Parameters.end()) {
    throw std::invalid_argument(fmt::format("[AudioMixer] '{}' has no parameter '{}'.", Name(), name));
  }
  return static_cast<size_t>(found - tree_.Parameters.begin());
}

float AudioMixer::GetSnapshotLevel(const Group& group) const {
  const auto elapsed = static_cast<float>(Time().UnscaledTime() - transitionStart_);
  // A move of 0 seconds ends here, before the division.
  if (!(elapsed < transitionSeconds_)) return group.TransitionTo;
  return std::lerp(group.TransitionFrom, group.TransitionTo, elapsed / transitionSeconds_);
}

void Codec<MixerGroup>::Read(const YamlNode& node, MixerGroup& group, AssetReader& reader) {
  group = {};
  if (node.IsNull()) return;
  const size_t colon = node.AsText().find(':');
  if (colon == std::string::npos) node.FailExpecting("a mixer and its group, such as mixer.yaml:Music");
  // The copy is shortened to the part before the colon, so that `sounds/mixer.yaml:Music` loads
  // `sounds/mixer.yaml` and then looks for `Music`.
  YamlNode file = node;
  file.Scalar.resize(colon);
  Codec<Ref<AudioMixer>>::Read(file, group.Mixer, reader);
  const std::string name = node.Scalar.substr(colon + 1);
  const std::optional<size_t> index = group.Mixer->FindGroup(name);
  if (!index) node.Fail(fmt::format("'{}' has no group '{}'", file.Scalar, name));
  group.Index = *index;
}

}  // namespace game
