#include "client/battle/graphics/class_list.h"

#include "client/battle/graphics/animated_progress_visualizer.h"
#include "client/battle/graphics/animation_initializer.h"
#include "client/battle/graphics/component_graphics.h"
#include "client/battle/graphics/destruction_view.h"
#include "client/battle/graphics/destructors.h"
#include "client/battle/graphics/entity_spawner_visualizer.h"
#include "client/battle/graphics/faction_graphics.h"
#include "client/battle/graphics/flinch.h"
#include "client/battle/graphics/mind_control_graphics.h"
#include "client/battle/graphics/moss.h"
#include "client/battle/graphics/number_displays.h"
#include "client/battle/graphics/particle_system_emitter.h"
#include "client/battle/graphics/soft_follow.h"
#include "client/battle/graphics/team_colors.h"
#include "client/battle/graphics/turret_visualizers.h"
#include "client/battle/graphics/unit_battle_portrait.h"
#include "client/battle/graphics/unit_graphics.h"
#include "client/flow/registries.h"

namespace game {

void RegisterBattleGraphics(const Registries& registries) {
  ClassRegistry& classes = registries.Classes;
  classes.Register<AnimatedDeathDestructor>();
  classes.Register<AnimatedFiredVisualizer>();
  classes.Register<AnimatedProgressVisualizer>();
  classes.Register<AnimationInitializer>();
  classes.Register<ComponentGraphics>();
  classes.Register<DamageLeechDisplay>();
  classes.Register<DestructionObjectState>();
  classes.Register<DestructionView>();
  classes.Register<DpsDynamoDisplay>();
  classes.Register<EntitySpawnerVisualizer>();
  classes.Register<FactionDependentBehaviour>();
  classes.Register<Flinch>();
  classes.Register<InvisibilityGraphics>();
  classes.Register<JumpAudio>();
  classes.Register<KeepAliveDestructor>();
  classes.Register<MindControlGraphics>();
  classes.Register<Moss>();
  classes.Register<ParticleFiredVisualizer>();
  classes.Register<ParticleSystemEmitter>();
  classes.Register<ResurrectingGraphics>();
  classes.Register<SoftFollow>();
  classes.Register<SpawnOnDestruction>();
  classes.Register<TachyonTerminationDisplay>();
  classes.Register<TeamColors>();
  classes.Register<TeamRings>();
  classes.Register<TeamTint>();
  classes.Register<TriggerOnDestruction>();
  classes.Register<TurretVisualizer>();
  classes.Register<UnitBattlePortrait>();
  classes.Register<UnitTargetGraphics>();
}

}  // namespace game
