/*
 * Accepts an aim or a deployment only near a configured target, and moves an accepted point
 * exactly onto it. One validator registers with the aim module once the input module is ready, the
 * other with the card of its entity. Both do so while enabled and withdraw when disabled.
 */
#include "client/battle/input/position_validators.h"

#include "base/log.h"
#include "client/battle/hud/cards/card_decorator.h"
#include "client/battle/hud/cards/hud_army_displayer.h"
#include "client/battle/input/aim_input_module.h"
#include "client/battle/input/world_input_module.h"
#include "client/battle/input/world_marker.h"
#include "client/toolkit/fixed_conversions.h"
#include "engine/assets/fields.h"
#include "engine/math/vector_math.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace game {

namespace {

// Prefers a position provider on the object to the object's own transform. Without a target it
// falls back to the world's origin.
Vector3 GetTargetPosition(const Ref<SceneObject>& target) {
  if (!target) return Vector3(0);
  const auto provider = target->GetComponent<IWorldPositionProvider>();
  return provider ? provider->WorldPosition() : target->GetTransform().Position();
}

}  // namespace

void PositionAimValidator::Describe(Fields& fields) {
  fields.Add("worldInputModule", worldInputModule_);
  fields.Add("targetPosition", targetPosition_);
  fields.Add("type", type_);
  fields.Add("distanceThreshold", distanceThreshold_);
  fields.Add("angleThreshold", angleThreshold_);
}

bool PositionAimValidator::ValidateAim(Vector3 origin, Fixed3* aimPoint) {
  const Vector3 target = GetTargetPosition(targetPosition_);
  // Copied before the aim point is overwritten, because the checks below need the player's own
  // point. The overwrite happens even on a rejection, so the caller must not use the point then.
  const Vector3 point = ToVector3(*aimPoint);
  *aimPoint = ToFixed3(target);
  // With a distance threshold of 5 and a target at (10, 0, 0), the point (13, 0, 4) is exactly 5
  // away and still passes. The angle check ignores the range: seen from the world's origin, (20,
  // 0, 0) lies in line with that target and passes at any threshold from 0 up.
  return type_ == Type::Distance ? glm::distance(target, point) <= distanceThreshold_
                                 : Angle(target - origin, point - origin) <= angleThreshold_;
}

void PositionAimValidator::OnEnabled() {
  if (!worldInputModule_) return Log::Error("[PositionAimValidator] 'worldInputModule' not linked in!");
  // The module that aims may not have been made yet.
  Follow<&PositionAimValidator::Register>(worldInputModule_->Ready);
}

void PositionAimValidator::Register() {
  if (auto* aiming = worldInputModule_->GetInputModule<AimInputModule>()) aiming->RegisterAimValidator(this);
}

void PositionAimValidator::OnDisabled() {
  if (!worldInputModule_) return;
  // Unsubscribes first, so that a module that becomes ready later can't register a disabled
  // validator.
  worldInputModule_->Ready.UnsubscribeAll(this);
  if (auto* aiming = worldInputModule_->GetInputModule<AimInputModule>()) aiming->UnregisterAimValidator(this);
}

void PositionDeployValidator::Describe(Fields& fields) {
  fields.Add("entity", entity_);
  fields.Add("targetPosition", targetPosition_);
  fields.Add("distanceThreshold", distanceThreshold_);
}

// Null if there is no displayer above, no card for the entity, or no decorator on the card.
Ref<ICardDecorator> PositionDeployValidator::GetStack() const {
  const auto displayer = GetComponentInParents<HudArmyDisplayer>();
  const Ref<SceneObject> card = displayer ? displayer->GetCard(entity_) : nullptr;
  return card ? card->GetComponent<ICardDecorator>() : nullptr;
}

void PositionDeployValidator::OnEnabled() {
  // The card must exist by now, since it is looked up only at this moment.
  if (const Ref<ICardDecorator> stack = GetStack()) stack->RegisterDeployValidator(this);
}

void PositionDeployValidator::OnDisabled() {
  // Looked up again rather than stored, so a card that has gone in the meantime is simply skipped.
  if (const Ref<ICardDecorator> stack = GetStack()) stack->UnregisterDeployValidator(this);
}

bool PositionDeployValidator::ValidateDeploy(Fixed3* worldDeployPoint) {
  const Vector3 target = GetTargetPosition(targetPosition_);
  // Measured before the next line replaces the player's point with the target, after which the
  // distance would be about zero.
  const bool isNear = glm::distance(target, ToVector3(*worldDeployPoint)) <= distanceThreshold_;
  *worldDeployPoint = ToFixed3(target);
  return isNear;
}

}  // namespace game
