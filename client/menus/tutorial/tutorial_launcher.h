// Shows a screen's steps of the tutorial. It is on an object of the screen with the TutorialSteps below it, in the
// order in which they are tried:
//
//     /Tutorial:
//       TutorialLauncher: {}
//       /Charge:
//         TutorialStep: {stepID: keys_charge}
#pragma once

#include <string>
#include <vector>

#include "client/menus/tutorial/tutorial_step.h"
#include "client/player/tutorial/tutorial_service.h"
#include "client/toolkit/effects/transition_listener.h"

namespace game {

class TutorialLauncher final : public SceneComponent, public IUITransitionListener {
 public:
  void OnPlayingUITransition(float progress, OpenState state) override;

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnStart() override;
  void OnLateFrame() override;
  void OnDisabled() override { readyToLaunch_ = false; }

  void WatchArmies();
  /// Starts the first step that is ready, unless one is on the screen. Persistent steps let others run beside them.
  void CheckSteps();
  /// Null means all.
  void CloseSteps(const TutorialService::StepIds* specificStepIds);

  std::vector<Ref<TutorialStep>> steps_;
  std::vector<std::string> stepIds_;
  bool hasStarted_ = false;
  bool readyToLaunch_ = false;
  // When something has changed that steps depend on, all start afresh. That waits for the end of the frame, so that a
  // step that was waiting for this change hears of it first.
  bool isResetDue_ = false;
  int scanCount_ = 0;
};

}  // namespace game
