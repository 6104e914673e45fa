#pragma once

#include <string_view>

#include "engine/scene/transform.h"

namespace game {

/// A component that has a skeleton. Its joints look like objects below its own, but each of them only becomes one when
/// somebody asks for it by name. Until then it costs next to nothing, and clips move it where it is.
class IJoints {
 public:
  /// Makes the joint an object if it isn't one yet, and so are all joints above it. It stays where it is. None if there
  /// is no such joint, or if that object was destroyed.
  virtual Ref<SceneObject> FindJoint(std::string_view name) = 0;
  /// Where a joint is that is no object, relative to the one above it. Null if there is none. After a change,
  /// `OnFieldsAnimated` has to be called. The address is good until the version of the subtree changes.
  virtual Placement* FindJointPlacement(std::string_view name) = 0;

 protected:
  ~IJoints() = default;
};

}  // namespace game
