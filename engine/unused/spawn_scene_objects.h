#pragma once

#include <string>
#include <vector>

#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace game {

/// When it is created, puts copies of templates below a root, which is its own object by default.
///
///     SpawnSceneObjects:
///       root: Model
///       objects:
///         - {sceneObject: effects/flame.yaml, rootBone: Head, positionOffset: [0, 0.4, 0], scale: 0.5}
class SpawnSceneObjects final : public SceneComponent {
 public:
  struct ObjectData {
    void Describe(Fields& fields);
    /// Does nothing without a template.
    void Spawn(Transform& root) const;

    Ref<SceneObject> Template;
    Vector3 PositionOffset{0};
    Quaternion RotationOffset = NO_ROTATION;
    Vector3 Scale{1};
    /// The name or path of the parent, below the root. If there is no such object, the root is the parent.
    std::string RootBone;
  };

  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;

  std::vector<ObjectData> objects_;
  Ref<Transform> root_;
};

}  // namespace game
