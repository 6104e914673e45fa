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
  classes.Register<BaseUnitAudio>("BaseUnitAudio");
  classes.Register<DestructionAudio>("DestructionAudio");
  classes.Register<FusionBeamAudio>("FusionBeamAudio");
  classes.Register<LoopingParticleAudio>("LoopingParticleAudio");
  classes.Register<MoveAudio>("MoveAudio");
  classes.Register<OnHitAudio>("OnHitAudio");
  classes.Register<ResurrectionAudio>("ResurrectionAudio");
  classes.Register<StatusEffectAudio>("StatusEffectAudio");
  classes.Register<TurretAudio>("TurretAudio");
  classes.Register<VoicePlayer>("VoicePlayer");
  classes.Register<ZozizEngineAudio>("ZozizEngineAudio");
}

}  // namespace game
