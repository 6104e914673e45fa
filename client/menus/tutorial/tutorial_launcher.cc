#include "client/menus/tutorial/tutorial_launcher.h"

#include <utility>

#include "base/log.h"
#include "client/player/leagues/league_service.h"
#include "engine/scene/scene_object.h"

namespace game {

void TutorialLauncher::OnCreated() {
  steps_ = GetComponentsInChildren<TutorialStep>();
  for (const auto& step : steps_) {
    if (step->StepID().empty()) Log::Warning("step.StepID was invalid!");
    stepIds_.push_back(step->StepID());
  }
}

/// A screen is switched off while another covers it. What the player has done there may have changed the steps.
void TutorialLauncher::OnEnabled() { readyToLaunch_ = isResetDue_ = hasStarted_; }

void TutorialLauncher::OnStart() {
  TutorialService& tutorial = Services::Get<TutorialService>();
  if (!tutorial.TutorialsActive) return;
  tutorial.StepDone.Subscribe(this, [this](const auto&) { CheckSteps(); });
  tutorial.ActiveTutorialsClosed.Subscribe<&TutorialLauncher::CloseSteps>(this);

  const auto askForReset = [this](const auto&...) { isResetDue_ = true; };
  PlayerDataService& player = Services::Get<PlayerDataService>();
  player.ForgesUpdated.Subscribe(this, askForReset);
  player.UnitsUpdated.Subscribe(this, askForReset);
  player.CampaignProgressChanged.Subscribe(this, askForReset);
  player.ClientDataChanged.Subscribe(this, askForReset);
  player.ActiveArmyChanged.Subscribe(this, askForReset);
  Follow<&TutorialLauncher::WatchArmies>(player.ArmiesUpdated);
  Services::Get<LeagueService>().CurrentLeagueChanged.Subscribe(this, askForReset);

  hasStarted_ = readyToLaunch_ = true;
  tutorial.ResetIsDoneIfRepeatable(stepIds_);
  CheckSteps();
}

/// The server may have replaced some of them.
void TutorialLauncher::WatchArmies() {
  for (const auto& army : Services::Get<PlayerDataService>().Data().Armies()) {
    for (size_t slot = 0; slot < army->Slots().size(); ++slot) {
      army->UnitEquipped(slot).UnsubscribeAll(this);
      army->UnitEquipped(slot).Subscribe(this, [this] { isResetDue_ = true; });
    }
  }
}

void TutorialLauncher::OnLateFrame() {
  if (!readyToLaunch_ || !std::exchange(isResetDue_, false)) return;
  Services::Get<TutorialService>().ResetIsDoneIfRepeatable(stepIds_);
  CloseSteps(nullptr);
  CheckSteps();
}

void TutorialLauncher::OnPlayingUITransition(float, OpenState state) {
  if (state == OpenState::Closing && std::exchange(readyToLaunch_, false)) Owner().DestroyImmediate();
}

void TutorialLauncher::CheckSteps() {
  TutorialService& tutorial = Services::Get<TutorialService>();
  const int scan = ++scanCount_;
  for (const auto& step : steps_) {
    if (!readyToLaunch_) return;
    if (!step) continue;
    if (!step->IsActiveOnscreen()) {
      if (!tutorial.IsStepReadyToStart(step->StepID()) || !step->IsRequirementsMet()) continue;
      step->Activate();
      // The step may be over already, and have started the next.
      if (scan != scanCount_) return;
    }
    if (!tutorial.IsStepPersistent(step->StepID())) return;
  }
}

void TutorialLauncher::CloseSteps(const TutorialService::StepIds* specificStepIds) {
  for (const auto& step : steps_) {
    if (!step || !step->IsActiveOnscreen()) continue;
    if (!specificStepIds || specificStepIds->contains(step->StepID())) step->Deactivate();
  }
}

}  // namespace game
