/*
 * Answers yes-or-no questions about the running battle and carries out small scene actions, so
 * that a scripted sequence can wait and react. The conditions mostly read the game's view afresh
 * at each check and fail while there is no game. The camera condition instead samples an angle
 * each frame and judges the last sample.
 */
#include "client/battle/unused/sequence_parts.h"

#include <algorithm>
#include <cmath>

#include "base/log.h"
#include "client/battle/input/world_marker.h"
#include "client/battle/previews/aim_group_interpolator.h"
#include "client/battle/runner/game_facade.h"
#include "client/battle/scene/game_camera.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/game_view_extensions.h"
#include "engine/assets/codecs.h"
#include "engine/math/scalars.h"
#include "engine/unused/unscaled_animation_player.h"
#include "simulation/entities/blueprint_components.h"
#include "simulation/entities/type_cache.h"

namespace game {

namespace {

// Counts the view's items that pass the predicate. Items that have a removal time or are dead drop
// out before the predicate sees them. Without a game the answer is false, even for an amount of 0.
template <class Predicate>
bool HasExactly(const Ref<GameFacade>& game, int32_t amount, const Predicate& isMeant) {
  const auto isCounted = [&](const GameViewItem& item) {
    return !item.TimeRemoved() && IsAlive(item) && isMeant(item);
  };
  return game && std::ssize(game->View().GetViewItems(isCounted)) == amount;
}

}  // namespace

bool AllAimGroupsFireingSequenceCondition::CheckCondition() {
  return game_ && std::ranges::all_of(game_->View().GetInterpolators<AimGroupInterpolator>(),
                                      [](const AimGroupInterpolator* group) { return group->Firing(); });
}

void EntityCloneInSceneSequenceCondition::Describe(Fields& fields) {
  fields.Add("entityID", entityID_);
  fields.Add("amount", amount_);
}

bool EntityCloneInSceneSequenceCondition::CheckCondition() {
  // An empty ID never holds. Otherwise an amount of 0 would be met by a condition that was left
  // without its ID.
  return !entityID_.empty() && HasExactly(game_, amount_, [this](const GameViewItem& item) {
    const auto* clone = item.GetComponent<CloneComponent>();
    return clone && clone->OriginalEntityUID() == entityID_;
  });
}

void EntityInSceneSequenceCondition::Describe(Fields& fields) {
  fields.Add("componentTypeName", componentTypeName_);
  fields.Add("amount", amount_);
}

bool EntityInSceneSequenceCondition::CheckCondition() {
  // The name is looked up at each check, so a wrong one logs an error each time and the condition
  // stays false, even for an amount of 0.
  const ComponentType* type = TypeCache::Get(componentTypeName_);
  if (!type) {
    Log::Error("[ZozizEntityMarker] Invalid component type specified: {}", componentTypeName_);
    return false;
  }
  return HasExactly(game_, amount_, [type](const GameViewItem& item) { return item.HasComponent(*type); });
}

bool HasItemSelectedSequenceCondition::CheckCondition() { return game_ && game_->View().SelectedItem(); }

void HasUnitInDeckSequenceCondition::Describe(Fields& fields) { fields.Add("entityUID", entityUID_); }

bool HasUnitInDeckSequenceCondition::CheckCondition() {
  return game_ && std::ranges::count(game_->HumanPlayer().DeployableUnits, entityUID_) > 0;
}

void RotateCameraSequenceCondition::Describe(Fields& fields) {
  fields.Add("targetDegrees", targetDegrees_);
  fields.Add("deadzone", deadzone_);
}

void RotateCameraSequenceCondition::OnFrame() {
  // While the camera can't be found, the last angle stays. Activation empties it, so the check
  // fails until a frame has read the angle anew.
  if (const Ref<GameCamera> camera = FindData(GAME_CAMERA)) angle_ = camera->Angle();
}

bool RotateCameraSequenceCondition::CheckCondition() {
  // The bound itself is excluded: with a target of 180 and a deadzone of 20, an angle of 165 is 15
  // off and passes, while 200 is exactly 20 off and fails.
  return angle_ && std::abs(DeltaAngle(*angle_, targetDegrees_)) < deadzone_;
}

void PlayAnimationAction::Describe(Fields& fields) { fields.Add("animation", animation_); }

void PlayAnimationAction::Execute() {
  if (!animation_) return;
  animation_->PlayDefault();
  // This player is optional and keeps its own progress, so it is restarted separately from the
  // clip.
  if (const auto unscaled = animation_->GetComponent<UnscaledAnimationPlayer>()) unscaled->RestartAnimation();
}

void StopAnimationAction::Describe(Fields& fields) { fields.Add("animation", animation_); }

void StopAnimationAction::Execute() {
  if (animation_) animation_->Stop();
}

void UpdateWorldMarkerAction::Describe(Fields& fields) {
  fields.Add("worldMarker", worldMarker_);
  fields.Add("worldPosition", worldPosition_);
}

void UpdateWorldMarkerAction::Execute() {
  if (worldMarker_) worldMarker_->SetWorldPosition(worldPosition_);
}

}  // namespace game
