/*
 * Follows a unit's simulated state and turns it into effects, clips, opacity and events. The
 * components with an `OnFrame` poll their view item and do nothing until they have one. Two of
 * them keep a flag between frames, so that a clip starts once and an event is raised only on a
 * change. `JumpAudio` doesn't poll: it publishes its two methods by name and plays at its object's
 * position.
 */
#include "client/battle/graphics/unit_graphics.h"

#include <utility>

#include "client/battle/view/game_view.h"
#include "client/battle/view/game_view_extensions.h"
#include "engine/animation/clip_player.h"
#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"
#include "engine/models/model_renderer.h"
#include "engine/scene/transform.h"
#include "simulation/abilities/invisiblity_component.h"
#include "simulation/abilities/replacing_components.h"

namespace game {

void UnitTargetGraphics::Describe(Fields& fields) {
  fields.Add("effectRoot", effectRoot_);
  fields.Add("targetMarker", targetMarker_);
}

void UnitTargetGraphics::OnFrame() {
  if (!ViewItem()) return;
  const GameViewItem& unit = *ViewItem();
  // A removed or dead unit counts as not attacking, which switches the effect off below.
  const bool attacks = !unit.TimeRemoved() && !IsDead(unit) && IsAttacking(unit);
  const GameViewItem* target = attacks ? GetCurrentTarget(unit) : nullptr;

  // The marker moves before the effect is shown, so the effect doesn't appear at the last target's
  // place.
  if (target && targetMarker_) targetMarker_->SetPosition(GetAimtargetWorldPosition(*target));
  if (effectRoot_) effectRoot_->SetActive(target != nullptr);
}

void ResurrectingGraphics::Describe(Fields& fields) { fields.Add("resurrectAnimation", resurrectAnimation_); }

void ResurrectingGraphics::OnFrame() {
  if (!ViewItem() || startedResurrectAnim_) return;
  const auto* resurrection = ViewItem()->GetComponent<ResurrectingComponent>();
  const Ref<ClipPlayer> player = resurrection ? GetComponentInChildren<ClipPlayer>() : nullptr;
  const ClipState* state = player ? player->FindState(resurrectAnimation_) : nullptr;
  // Nothing is recorded here, so the next frame tries again.
  if (!state) return;

  // With a `Time` of 5 that started at 10, 2 remain at 13. A clip of length 2 starts then, and a
  // shorter one waits.
  const Fixed remaining = resurrection->Time() - (ViewItem()->View().Time() - resurrection->StartTime());
  if (static_cast<float>(remaining) > state->Length()) return;
  player->Play(resurrectAnimation_);
  startedResurrectAnim_ = true;
}

void InvisibilityGraphics::Describe(Fields& fields) {
  fields.Add("triggerOnInvisible", TriggerOnInvisible);
  fields.Add("triggerOnVisible", TriggerOnVisible);
  fields.Add("opacity", opacity_);
}

void InvisibilityGraphics::OnFrame() {
  if (!ViewItem()) return;
  // An effect that runs out is removed without a last change, so no component counts as visible.
  const auto* effect = ViewItem()->GetComponent<InvisiblityComponent>();
  const bool isInvisible = effect && effect->Invisible();
  // Only a change goes on. The flag starts as false, so a unit that is invisible from the start
  // raises `TriggerOnInvisible`, and a visible one raises nothing.
  if (std::exchange(wasInvisible_, isInvisible) == isInvisible) return;

  // At the default of 1 the models' opacity is left alone.
  if (opacity_ < 1) {
    for (const auto& model : GetComponentsInChildren<ModelRenderer>()) model->SetOpacity(isInvisible ? opacity_ : 1);
  }
  (isInvisible ? TriggerOnInvisible : TriggerOnVisible).Raise();
}

void JumpAudio::Describe(Fields& fields) {
  fields.Add("jumpSound", jumpSound_);
  fields.Add("landSound", landSound_);
  fields.Add("PlayJumpSound", &JumpAudio::PlayJumpSound);
  fields.Add("PlayLandSound", &JumpAudio::PlayLandSound);
}

void JumpAudio::PlayJumpSound() {
  if (jumpSound_) AudioManager::Play(jumpSound_, GetTransform().Position());
}

void JumpAudio::PlayLandSound() {
  if (landSound_) AudioManager::Play(landSound_, GetTransform().Position());
}

}  // namespace game
