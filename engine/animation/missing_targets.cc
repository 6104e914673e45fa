/*
 * Lists the animation tracks that can't find a clear target, by trying each track of each driver's
 * clips against the driver's own object. A track gets at most one problem, and ambiguity is tested
 * first, so it is reported even where a target would be found.
 */
#include "engine/animation/missing_targets.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "engine/animation/animation_driver.h"
#include "engine/scene/hierarchy.h"
#include "engine/scene/joints.h"

namespace game {
namespace {

bool IsAmbiguous(const AnimationTrack& track, const SceneObject& player) {
  if (track.Path.empty()) return false;
  const auto hasName = [&](const auto& object) { return object->Name() == track.Path[0]; };
  const auto children = std::ranges::count_if(player.Children(), hasName);
  // One direct child with the name is enough, even if deeper objects share it. The whole subtree
  // counts only when no direct child fits.
  return (children > 0 ? children : std::ranges::count_if(GetAllChildren(&player), hasName)) > 1;
}

/// Null if there is none.
const char* FindTargetProblem(const AnimationTrack& track, const SceneObject& player) {
  if (IsAmbiguous(track, player)) return "fits several objects";
  if (track.FindTarget(player, player.GetComponentsInChildren<IJoints>(Inactive::Include)).Member) return nullptr;
  return track.FindObject(player) ? "has no component" : "has no object";
}

}  // namespace

std::vector<std::string> FindMissingAnimationTargets(const SceneObject& root) {
  std::vector<std::string> lines;
  for (const Ref<AnimationDriver>& driver : root.GetComponentsInChildren<AnimationDriver>(Inactive::Include)) {
    for (const AnimationClip* clip : driver->GetClips()) {
      for (const AnimationTrack& track : clip->Tracks()) {
        const char* problem = FindTargetProblem(track, driver->Owner());
        if (!problem) continue;
        std::string line = fmt::format("{} {} in '{}'", track.Description, problem, driver->Owner().Path());
        // Clips of one driver may have the same broken track, which is reported once.
        if (std::ranges::count(lines, line) == 0) lines.push_back(std::move(line));
      }
    }
  }
  return lines;
}

}  // namespace game
