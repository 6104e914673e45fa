// Makes the camera beside it follow another, or that one's mirror image in the ground.
//
//     CameraMatcher:
//       cameraReference: Camera
//       mirror: false
//       target: Hero                        # looks at this instead of turning as the other does
//       position: true                      # these five say what is copied
//       rotation: true
//       fieldOfView: true
//       clipPlanes: true
//       depth: true
//       multiplyFOVWithScreenRatio: false
//       depthOffset: 0
#pragma once

#include "engine/effects/scene_behaviour_cached.h"
#include "engine/math/vectors.h"

namespace game {

class CameraMatcher final : public SceneBehaviourCached {
 public:
  void Describe(Fields& fields) override;

 private:
  /// Late, when the other camera has moved.
  void OnLateFrame() override;
  Vector3 Mirrored(Vector3 point) const { return {point.x, mirror_ ? -point.y : point.y, point.z}; }

  Ref<Camera> cameraReference_;
  bool position_ = true;
  bool rotation_ = true;
  bool fieldOfView_ = true;
  bool clipPlanes_ = true;
  bool depth_ = true;
  bool multiplyFOVWithScreenRatio_ = false;
  float depthOffset_ = 0;
  bool mirror_ = false;
  Ref<SceneObject> target_;
};

}  // namespace game
