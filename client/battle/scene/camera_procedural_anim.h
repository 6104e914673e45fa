// Flies the camera to the gate that fell last, and holds it there until it is stopped.
//
//     CameraProceduralAnim:
//       cameraAnchor: Anchor
//       duration: 1
//       path: [0, 1]                     # how far it has come, over the duration
//       fov: [1, 0.7]                    # times the field of view at the start
//       endPositionOffset: [0, 25, 25]   # from the middle of the field, turned as the gate is
#pragma once

#include "client/battle/effects/basic_effect.h"
#include "client/flow/screen_parts.h"
#include "engine/animation/curve.h"
#include "engine/effects/scene_behaviour_cached.h"

namespace game {

class GameFacade;
class GameViewItem;

class CameraProceduralAnim final : public SceneBehaviourCached, public IBasicEffect, public IDataInteractor {
 public:
  /// Where the transform looks at the ground, or the origin if it doesn't.
  static Vector3 GetLookAtPosition(const Transform& reference);
  /// Null if all gates stand.
  static GameViewItem* FindLastDestroyedGate(const GameFacade& game);

  void Describe(Fields& fields) override;

  /// It flies only once. Playing it again jumps to the end.
  void Play() override;
  void Stop() override { isPlaying_ = false; }
  bool IsPlaying() const override { return isPlaying_; }

 private:
  /// Late, so that it overrules the rig.
  void OnLateFrame() override;

  Curve path_ = Curve::Linear(0, 0, 1, 1);
  Curve fov_ = Curve::Constant(1);
  Ref<SceneObject> cameraAnchor_;
  Vector3 endPositionOffset_{0, 25, 25};
  float duration_ = 1;

  bool isPlaying_ = false;
  Vector3 startPosition_{0};
  Vector3 endPosition_{0};
  Vector3 startLookAtPosition_{0};
  Vector3 endLookAtPosition_{0};
  float startFOV_ = 0;
  float elapsedTime_ = 0;
};

}  // namespace game
