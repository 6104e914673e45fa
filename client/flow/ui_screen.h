#pragma once

#include "client/flow/flow_scene_object.h"
#include "engine/core/signal.h"

namespace game {

class Camera;
class Canvas;
class GraphicRaycaster;

/// The root of a screen of the interface. It is drawn above the screens of lower priority and the older ones of its
/// own, and takes pointers only while no other layer lies above its own.
///
///     UIScreen: {}    # or {depthPriority: 10, camera: Camera, alwaysRaycast: true}
class UIScreen : public FlowSceneObject {
 public:
  void Describe(Fields& fields) override;

  /// What the last update was told.
  bool IsActive() const { return isActive_; }
  void FlowUpdate(bool active) override;

  Signal<> BecameActive;
  Signal<> BecameInactive;

 protected:
  void OnInitialized() override;

 private:
  void Register();
  void SetDepth(int depth);

  int depthPriority_ = 0;
  Ref<Camera> camera_;
  bool alwaysRaycast_ = false;
  Ref<Canvas> canvas_;
  Ref<GraphicRaycaster> raycaster_;
  bool isActive_ = false;
};

}  // namespace game
