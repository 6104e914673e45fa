#pragma once

#include <fmt/format.h>

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "engine/animation/animation_driver.h"
#include "engine/scene/hierarchy.h"
#include "engine/scene/joints.h"

namespace game {

inline bool IsAmbiguous(const AnimationTrack& track, const SceneObject& player) {
  if (track.Path.empty()) return false;
  const auto hasName = [&](const auto& object) { return object->Name() == track.Path[0]; };
  const auto children = std::ranges::count_if(player.Children(), hasName);
  return (children > 0 ? children : std::ranges::count_if(GetAllChildren(&player), hasName)) > 1;
}

/// Null if there is none.
inline const char* FindTargetProblem(const AnimationTrack& track, const SceneObject& player) {
  if (IsAmbiguous(track, player)) return "fits several objects";
  if (track.FindTarget(player, player.GetComponentsInChildren<IJoints>(Inactive::Include)).Member) return nullptr;
  return track.FindObject(player) ? "has no component" : "has no object";
}

/// Checks all clip players and animators on the object and below it, active or not. Returns a line for each track whose
/// object or component is missing, or whose name fits several objects. Check a copy instead of the template where
/// components create the animated objects, such as bones.
inline std::vector<std::string> FindMissingAnimationTargets(const SceneObject& root) {
  std::vector<std::string> lines;
  for (const Ref<AnimationDriver>& driver : root.GetComponentsInChildren<AnimationDriver>(Inactive::Include)) {
    for (const AnimationClip* clip : driver->GetClips()) {
      for (const AnimationTrack& track : clip->Tracks()) {
        const char* problem = FindTargetProblem(track, driver->Owner());
        if (!problem) continue;
        std::string line = fmt::format("{} {} in '{}'", track.Description, problem, driver->Owner().Path());
        if (std::ranges::count(lines, line) == 0) lines.push_back(std::move(line));
      }
    }
  }
  return lines;
}

}  // namespace game
