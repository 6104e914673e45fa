/*
 * Shows a button after a stretch without units or cards, and records a `ForfeitCommand` when it is
 * clicked.
 */
#include "client/battle/hud/displays/forfeit_button.h"

#include "client/battle/runner/game_facade.h"
#include "client/toolkit/buttons/button_facade.h"
#include "engine/assets/codecs.h"
#include "engine/scene/scene_object.h"

namespace game {

void ForfeitButton::Describe(Fields& fields) {
  fields.Add("facade", facade_);
  fields.Add("buttonRoot", buttonRoot_);
}

void ForfeitButton::OnCreated() {
  buttonRoot_->SetActive(false);
  facade_->OnClick.Subscribe<&ForfeitButton::OnButtonClicked>(this);
}

void ForfeitButton::OnFrame() {
  if (!game_) return;
  const HumanPlayerController& player = game_->HumanPlayer();
  const bool isOutOfUnits = !player.HasUnitsInScene && player.DeployableUnits.empty();
  // Starts the timer anew in the first frame and in each one with units, cards or a pause, so it
  // only expires after an unbroken second without them.
  if (!outOfUnitsTimer_ || !isOutOfUnits || game_->Paused()) outOfUnitsTimer_.emplace(TIME_BEFORE_SHOWING_BUTTON, true);
  buttonRoot_->SetActive(outOfUnitsTimer_->Expired());
}

void ForfeitButton::OnButtonClicked() {
  if (game_) game_->HumanPlayer().RecordCommand(core::ForfeitCommand());
}

}  // namespace game
