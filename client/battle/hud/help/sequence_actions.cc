#include "client/battle/hud/help/sequence_actions.h"

#include "base/log.h"
#include "client/battle/hud/cards/card_decorator.h"
#include "client/battle/hud/cards/hud_army_displayer.h"
#include "client/battle/hud/displays/aim_group_widgets.h"
#include "client/battle/input/position_validators.h"
#include "client/battle/scene/game_camera.h"
#include "engine/assets/codecs.h"

namespace game {

void EnableDeployValidatorAction::Describe(Fields& fields) {
  fields.Add("validator", validator_);
  fields.Add("validatorActive", validatorActive_);
}

void EnableDeployValidatorAction::Execute() {
  if (validator_) validator_->SetEnabled(validatorActive_);
}

void LockCameraAction::Describe(Fields& fields) {
  fields.Add("lockRotation", lockRotation_);
  fields.Add("angle", angle_);
  fields.Add("threshold", threshold_);
  fields.Add("lockZoom", lockZoom_);
  fields.Add("zoom", zoom_);
}

void LockCameraAction::Execute() {
  const Ref<GameCamera> camera = FindData(GAME_CAMERA);
  if (!camera) return Log::Error("[LockCameraAction] Unable to find the 'GameCamera' in the 'dataChannel'");
  if (lockRotation_) camera->LockRotation(angle_, threshold_);
  if (lockZoom_) camera->LockZoom(zoom_);
  if (!lockRotation_ && !lockZoom_) camera->ReleaseLock();
}

void SetActiveSequenceAction::Describe(Fields& fields) {
  fields.Add("target", target_);
  fields.Add("targetActive", targetActive_);
}

void SetActiveSequenceAction::Execute() {
  if (target_) target_->SetActive(targetActive_);
}

void SetAimGroupHelpSequenceAction::Describe(Fields& fields) {
  fields.Add("aimGroupVisualizer", aimGroupVisualizer_);
  fields.Add("helpActive", helpActive_);
}

void SetAimGroupHelpSequenceAction::Execute() {
  if (aimGroupVisualizer_) aimGroupVisualizer_->SetHelpActive(helpActive_);
}

void SetCardAllowedAction::Describe(Fields& fields) {
  fields.Add("entities", entities_);
  fields.Add("allowed", allowed_);
}

void SetCardAllowedAction::Execute() {
  const Ref<HudArmyDisplayer> army = GetComponentInParents<HudArmyDisplayer>();
  if (!army) return;
  for (const std::string& id : entities_) {
    if (const Ref<SceneObject> card = army->GetCard(id)) Apply(card);
  }
  if (!entities_.empty()) return;
  for (const Ref<SceneObject>& card : army->Cards()) Apply(card);
}

void SetCardAllowedAction::Apply(const Ref<SceneObject>& card) const {
  if (const Ref<ICardDecorator> decorator = card->GetComponent<ICardDecorator>()) {
    return decorator->SetAllowUsage(allowed_);
  }
  Log::Error("[SetCardAllowedAction] Card '{}' is missing a 'ICardDecorator'", card->Name());
}

}  // namespace game
