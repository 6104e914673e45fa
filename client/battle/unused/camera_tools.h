// Components for looking at a scene on a desktop.
#pragma once

#include <filesystem>
#include <string>

#include "engine/effects/scene_behaviour_cached.h"
#include "engine/math/vectors.h"

namespace game {

/// Left Shift switches it on and off, and Escape off. The mouse looks around, the arrows fly, R rises and W sinks.
///
///     FreeLook:
///       flySpeed: 0.5                 # metres a frame
///       sensitivity: [2, 2]
///       smoothing: [3, 3]
///       clampInDegrees: [360, 180]    # the whole range of each angle; 360 is unlimited
///       characterBody: Body           # optional: turns left and right in place of the camera
///       defaultCamera: Camera         # whose axes steer the flight; by default its own
class FreeLook final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override;
  void OnFrame() override;
  void OnDisabled() override;
  void SetLooking(bool isLooking);
  void Look();
  void Fly();

  Vector2 clampInDegrees_{360, 180};
  Vector2 sensitivity_{2};
  Vector2 smoothing_{3};
  float flySpeed_ = 0.5f;
  Ref<Transform> characterBody_;
  Ref<Transform> defaultCamera_;

  Quaternion targetDirection_ = NO_ROTATION;
  Quaternion targetCharacterDirection_ = NO_ROTATION;
  Vector2 mouseAbsolute_{0};
  Vector2 smoothMouse_{0};
  bool mouselookEnabled_ = false;
};

/// When K is pressed, saves what the camera beside it sees, on a transparent background, in the device's own folder.
///
///     TakeScreenshot: {savePath: CharactersScreenshots, resWidth: 2550, resHeight: 3300}
class TakeScreenshot final : public SceneBehaviourCached {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnLateFrame() override;
  std::filesystem::path ScreenShotName() const;
  void CreateScreenshot(const std::filesystem::path& file) const;

  std::string savePath_ = "CharactersScreenshots";
  int resWidth_ = 2550;
  int resHeight_ = 3300;
};

}  // namespace game
