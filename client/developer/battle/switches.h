// The switches in the testers' menu that change a battle.
#pragma once

#include <optional>
#include <vector>

#include "client/developer/menu/debug_element.h"
#include "client/flow/screen_parts.h"
#include "engine/math/vectors.h"
#include "engine/scene/scene_component.h"

namespace game {

class Camera;
class GameFacade;

/// Lets a tester fly the main camera. A finger on the left half of the screen moves it and one on the right half turns
/// it, faster the further they are from where they landed. Meanwhile the screen has its full resolution and frame rate.
class DebugScreenGameFreeFlightCamera final : public IDebugElement, public IUpdatableDebugElement {
 public:
  std::string ElementName() const override;
  int Priority() const override { return 2; }
  bool IsActivated() const override { return previousScreen_.has_value(); }
  void Activate(SceneObject& parent) override;
  void DeActivate() override;
  void Update() override;

 private:
  struct ScreenState {
    int FrameRate;
    Vector2 Scale;  // of the resolution, which may be lower than the screen's own
  };
  struct Pose {
    Vector3 Position;
    Quaternion Rotation;
  };
  struct Finger {
    int Id;
    Vector2 Start;
  };

  void TakeCamera(Camera& camera);
  void ReturnCamera();
  void ReadFingers();
  void Fly();

  std::optional<ScreenState> previousScreen_;  // while it is on
  Ref<Camera> mainCamera_;
  Pose previousPose_;  // in the space of its parent
  Pose pose_;          // in the world
  std::vector<Ref<SceneComponent>> stoppedRig_;
  std::optional<Finger> movingFinger_;
  std::optional<Finger> turningFinger_;
};

/// Lets the local player deploy units with almost no wait, in this battle and the next ones. The server couldn't repeat
/// such a battle, so it isn't submitted. Matches against people stay as they are.
class DebugScreenGameNoDeploymentTime final : public IDebugElement,
                                              public IUpdatableDebugElement,
                                              public IDataInteractor {
 public:
  std::string ElementName() const override;
  int Priority() const override { return 2; }
  bool IsActivated() const override { return isActive_; }
  void Activate(SceneObject&) override { isActive_ = !isActive_; }
  void DeActivate() override;
  void Update() override;

 private:
  bool isActive_ = false;
  Ref<GameFacade> changedGame_;
};

/// Measures nothing yet.
class DebugScreenGameBenchmark final : public IDebugElement {
 public:
  std::string ElementName() const override { return "StartBenchmark cpu: 0 gpu: 0 (out of order!)"; }
  int Priority() const override { return 2; }
  bool IsActivated() const override { return false; }
};

}  // namespace game
