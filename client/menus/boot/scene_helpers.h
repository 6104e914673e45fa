#pragma once

#include <string>

#include "engine/scene/scene_component.h"

namespace game {

class FlowStarter;

/// Replaces the scene with another one when it starts.
///
///     LoadScene: {Scene: scenes/main.yaml}
class LoadScene final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override;

  std::string scene_;
};

/// Carries the boot scene's picture over into the main scene, until the flow's first layer shows a screen. Then it
/// fades out its object's `CanvasGroup`, and destroys the object.
///
///     Splash: {flow: Flow}
class Splash final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override { Start(WaitAndFade()); }
  Routine WaitAndFade();
  bool IsFirstScreenShown() const;

  Ref<FlowStarter> flow_;
};

}  // namespace game
