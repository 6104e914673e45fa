#pragma once

#include <string>
#include <vector>

namespace game {

class SceneObject;

/// Checks all clip players and animators on the object and below it, active or not. Returns a line for each track whose
/// object or component is missing, or whose name fits several objects. Check a copy instead of the template where
/// components create the animated objects, such as bones.
std::vector<std::string> FindMissingAnimationTargets(const SceneObject& root);

}  // namespace game
