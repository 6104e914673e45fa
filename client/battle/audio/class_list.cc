/*
 * Makes the battle's sound components known to a ClassRegistry, one call for each class. Templates
 * name such components by class, as in `StatusEffectAudio: {...}`, so a new one needs its own line
 * here. The calls are sorted by name.
 */
#include "client/battle/audio/class_list.h"

#include "client/battle/audio/effect_audio.h"
#include "client/battle/audio/fusion_beam_audio.h"
#include "client/battle/audio/resurrection_audio.h"
#include "client/battle/audio/turret_audio.h"
#include "client/battle/audio/unit_audio.h"
#include "client/battle/audio/voice_player.h"
#include "client/battle/audio/zoziz_engine_audio.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterBattleAudio(ClassRegistry& classes) {
  classes.Register<BaseUnitAudio>();
  classes.Register<DestructionAudio>();
  classes.Register<FusionBeamAudio>();
  classes.Register<LoopingParticleAudio>();
  classes.Register<MoveAudio>();
  classes.Register<OnHitAudio>();
  classes.Register<ResurrectionAudio>();
  classes.Register<StatusEffectAudio>();
  classes.Register<TurretAudio>();
  classes.Register<VoicePlayer>();
  classes.Register<ZozizEngineAudio>();
}

}  // namespace game
