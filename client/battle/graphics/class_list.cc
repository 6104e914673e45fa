#include "client/battle/graphics/class_list.h"

#include "client/battle/graphics/animation_event_effect.h"
#include "client/battle/graphics/animation_initializer.h"
#include "client/battle/graphics/component_graphics.h"
#include "client/battle/graphics/destruction_view.h"
#include "client/battle/graphics/destructors.h"
#include "client/battle/graphics/entity_spawner_visualizer.h"
#include "client/battle/graphics/faction_graphics.h"
#include "client/battle/graphics/flinch.h"
#include "client/battle/graphics/flyer_rig.h"
#include "client/battle/graphics/mind_control_graphics.h"
#include "client/battle/graphics/moss.h"
#include "client/battle/graphics/number_displays.h"
#include "client/battle/graphics/particle_system_emitter.h"
#include "client/battle/graphics/progress_visualizers.h"
#include "client/battle/graphics/soft_follow.h"
#include "client/battle/graphics/synced_animation_state.h"
#include "client/battle/graphics/team_colors.h"
#include "client/battle/graphics/turret_visualizers.h"
#include "client/battle/graphics/unit_battle_portrait.h"
#include "client/battle/graphics/unit_graphics.h"
#include "client/flow/registries.h"

namespace game {

void RegisterBattleGraphics(const Registries& registries) {
  ClassRegistry& classes = registries.Classes;
  classes.Register<AnimatedDeathDestructor>("AnimatedDeathDestructor");
  classes.Register<AnimatedFiredVisualizer>("AnimatedFiredVisualizer");
  classes.Register<AnimatedProgressVisualizer>("AnimatedProgressVisualizer");
  classes.Register<AnimationEventEffect>("AnimationEventEffect");
  classes.Register<AnimationInitializer>("AnimationInitializer");
  classes.Register<AnimationProgressSync>("AnimationProgressSync");
  classes.Register<ComponentGraphics>("ComponentGraphics");
  classes.Register<DamageLeechDisplay>("DamageLeechDisplay");
  classes.Register<DestructionObjectState>("DestructionObjectState");
  classes.Register<DestructionView>("DestructionView");
  classes.Register<DpsDynamoDisplay>("DpsDynamoDisplay");
  classes.Register<EntitySpawnerVisualizer>("EntitySpawnerVisualizer");
  classes.Register<FactionDependentBehaviour>("FactionDependentBehaviour");
  classes.Register<FactionDependentMaterial>("FactionDependentMaterial");
  classes.Register<FadeProgressVisualizer>("FadeProgressVisualizer");
  classes.Register<Flinch>("Flinch");
  classes.Register<FlyerThruster>("FlyerThruster");
  classes.Register<FlyerWingExtender>("FlyerWingExtender");
  classes.Register<InvisibilityGraphics>("InvisibilityGraphics");
  classes.Register<JumpAudio>("JumpAudio");
  classes.Register<KeepAliveDestructor>("KeepAliveDestructor");
  classes.Register<MindControlGraphics>("MindControlGraphics");
  classes.Register<Moss>("Moss");
  classes.Register<ParticleFiredVisualizer>("ParticleFiredVisualizer");
  classes.Register<ParticleSystemEmitter>("ParticleSystemEmitter");
  classes.Register<ProgressVisualizer>("ProgressVisualizer");
  classes.Register<ResurrectingGraphics>("ResurrectingGraphics");
  classes.Register<SoftFollow>("SoftFollow");
  classes.Register<SpawnOnDestruction>("SpawnOnDestruction");
  classes.Register<SyncedAnimationState>("SyncedAnimationState");
  classes.Register<TachyonTerminationDisplay>("TachyonTerminationDisplay");
  classes.Register<TeamColors>("TeamColors");
  classes.Register<TeamRings>("TeamRings");
  classes.Register<TeamTint>("TeamTint");
  classes.Register<TriggerOnDestruction>("TriggerOnDestruction");
  classes.Register<TurretVisualizer>("TurretVisualizer");
  classes.Register<UnitBattlePortrait>("UnitBattlePortrait");
  classes.Register<UnitTargetGraphics>("UnitTargetGraphics");
}

}  // namespace game
