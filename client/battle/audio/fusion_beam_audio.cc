/*
 * Chooses the loops of a beam from the state of the match. OnFrame() goes from the view item to
 * its engine, on to the engine's aim group, and asks whether that fires. PlayBeam() then picks the
 * normal or the high pair of loops, and otherwise all four fade out.
 */
#include "client/battle/audio/fusion_beam_audio.h"

#include "client/battle/previews/aim_group_interpolator.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/game_view_item.h"
#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"
#include "simulation/combat/zoziz_engine_component.h"

namespace game {

void FusionBeamAudio::SoundEffects::Describe(Fields& fields) {
  fields.Add("normalBeam", NormalBeam);
  fields.Add("highBeam", HighBeam);
  fields.Add("normalBeamHit", NormalBeamHit);
  fields.Add("highBeamHit", HighBeamHit);
  fields.Add("start", Start);
}

void FusionBeamAudio::Describe(Fields& fields) {
  fields.Add("sounds", sounds_);
  fields.Add("time", time_);
}

void FusionBeamAudio::OnFrame() {
  // A wreck keeps its last components, and the rest of its group may fire on.
  const bool isInMatch = ViewItem() && !ViewItem()->TimeRemoved();
  const auto* engine = isInMatch ? ViewItem()->GetComponent<ZozizEngineComponent>() : nullptr;
  const GameViewItem* groupItem = engine ? ViewItem()->View().GetViewItem(engine->AimGroupID()) : nullptr;
  const auto* group = groupItem ? groupItem->TryGetInterpolator<AimGroupInterpolator>() : nullptr;
  const bool isFiring = group && group->Firing();
  // The timer is renewed on each frame without fire, so the delay counts anew for each burst.
  if (!isFiring || !beamDelay_) beamDelay_.emplace(BEAM_DELAY, true);
  // The engine can't be null here, since a firing group is only found through it.
  if (isFiring && beamDelay_->Expired()) return PlayBeam(engine->IsDamaging());
  startTime_.reset();
  StopAll(HeldLoop::FADE);
}

void FusionBeamAudio::PlayBeam(bool isDamaging) {
  Transform* place = &GetTransform();
  if (!startTime_) startTime_ = Time().GameTime();
  // With a time of 10, the beam is normal for 5 seconds of game time and high afterwards.
  if (Time().GameTime() - *startTime_ < time_ / 2) {
    // Must be asked before the loop starts, or the start sound would never play.
    if (!normalBeamSession_.IsHeld() && sounds_.Start) AudioManager::Play(sounds_.Start, place);
    normalBeamSession_.Start(sounds_.NormalBeam, place);
    isDamaging ? normalBeamHitSession_.Start(sounds_.NormalBeamHit, place) : normalBeamHitSession_.Stop(0);
  } else {
    normalBeamSession_.Stop(0);
    normalBeamHitSession_.Stop(0);
    highBeamSession_.Start(sounds_.HighBeam, place);
    isDamaging ? highBeamHitSession_.Start(sounds_.HighBeamHit, place) : highBeamHitSession_.Stop(0);
  }
}

void FusionBeamAudio::StopAll(float fadeOut) {
  for (HeldLoop* loop : {&normalBeamSession_, &highBeamSession_, &normalBeamHitSession_, &highBeamHitSession_}) {
    loop->Stop(fadeOut);
  }
}

}  // namespace game
