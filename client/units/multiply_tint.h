#pragma once

#include <vector>

#include "engine/math/color.h"
#include "engine/scene/scene_object.h"

namespace game {

/// Multiplies all graphics on and below an object by one colour. A new colour replaces the last, and white removes it.
class MultiplyTint {
 public:
  Color Get() const { return tint_; }
  void Set(const SceneObject& root, Color tint);

 private:
  Color tint_ = WHITE;
  std::vector<Ref<SceneComponent>> modifiers_;
};

}  // namespace game
