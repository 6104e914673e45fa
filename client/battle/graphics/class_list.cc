#include "client/battle/graphics/class_list.h"

#include "client/battle/graphics/animation_initializer.h"
#include "client/battle/graphics/component_graphics.h"
#include "client/battle/graphics/destruction_view.h"
#include "client/battle/graphics/destructors.h"
#include "client/battle/graphics/entity_spawner_visualizer.h"
#include "client/battle/graphics/faction_graphics.h"
#include "client/battle/graphics/progress_visualizers.h"
#include "client/battle/graphics/team_colors.h"
#include "client/battle/graphics/turret_visualizers.h"
#include "client/battle/graphics/unit_graphics.h"
#include "client/flow/registries.h"

namespace game {

void RegisterBattleGraphics(const Registries& registries) {
  ClassRegistry& classes = registries.Classes;
  classes.Register<AnimatedDeathDestructor>("AnimatedDeathDestructor");
  classes.Register<AnimatedFiredVisualizer>("AnimatedFiredVisualizer");
  classes.Register<AnimatedProgressVisualizer>("AnimatedProgressVisualizer");
  classes.Register<AnimationInitializer>("AnimationInitializer");
  classes.Register<AnimationProgressSync>("AnimationProgressSync");
  classes.Register<ComponentGraphics>("ComponentGraphics");
  classes.Register<DestructionObjectState>("DestructionObjectState");
  classes.Register<DestructionView>("DestructionView");
  classes.Register<EntitySpawnerVisualizer>("EntitySpawnerVisualizer");
  classes.Register<FactionDependentBehaviour>("FactionDependentBehaviour");
  classes.Register<FactionDependentMaterial>("FactionDependentMaterial");
  classes.Register<FadeProgressVisualizer>("FadeProgressVisualizer");
  classes.Register<InvisibilityGraphics>("InvisibilityGraphics");
  classes.Register<JumpAudio>("JumpAudio");
  classes.Register<KeepAliveDestructor>("KeepAliveDestructor");
  classes.Register<ParticleFiredVisualizer>("ParticleFiredVisualizer");
  classes.Register<ProgressVisualizer>("ProgressVisualizer");
  classes.Register<ResurrectingGraphics>("ResurrectingGraphics");
  classes.Register<TeamColors>("TeamColors");
  classes.Register<TeamRings>("TeamRings");
  classes.Register<TriggerOnDestruction>("TriggerOnDestruction");
  classes.Register<TurretVisualizer>("TurretVisualizer");
  classes.Register<UnitTargetGraphics>("UnitTargetGraphics");
}

}  // namespace game
