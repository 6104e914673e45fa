#include "client/battle/effects/class_list.h"

#include "client/battle/effects/batched_particles.h"
#include "client/battle/effects/entity_effects.h"
#include "client/battle/effects/fx_anim_events_manager.h"
#include "client/battle/effects/fx_controller.h"
#include "client/battle/effects/special_effect_emitters.h"
#include "client/battle/effects/special_effect_placement.h"
#include "client/battle/effects/special_effect_timelines.h"
#include "client/flow/registries.h"

namespace game {

void RegisterBattleEffects(const Registries& registries) {
  ClassRegistry& classes = registries.Classes;
  classes.Register<AreaScale>("AreaScale");
  classes.Register<BatchedParticles>("BatchedParticles");
  classes.Register<BoneSocket>("BoneSocket");
  classes.Register<ColorizableFX>("ColorizableFX");
  classes.Register<FOV_BasedScaler>("FOV_BasedScaler");
  classes.Register<FXAnimEventsManager>("FXAnimEventsManager");
  classes.Register<FXController>("FXController");
  classes.Register<FXControllerGroup>("FXControllerGroup");
  classes.Register<FXControllerSpawner>("FXControllerSpawner");
  classes.Register<FXGraphicsDestructor>("FXGraphicsDestructor");
  classes.Register<HealVisualizer>("HealVisualizer");
  classes.Register<SpecialEffectAlign>("SpecialEffectAlign");
  classes.Register<SpecialEffectDensify>("SpecialEffectDensify");
  classes.Register<SpecialEffectMine>("SpecialEffectMine");
  classes.Register<SpecialEffectProgressSpawner>("SpecialEffectProgressSpawner");
  classes.Register<SpecialEffectRotateTowards>("SpecialEffectRotateTowards");
  classes.Register<SpecialEffectScale>("SpecialEffectScale");
  classes.Register<SpecialEffectTrailSkipFirstFrame>("SpecialEffectTrailSkipFirstFrame");
  classes.Register<SpecialEffectWorldMovementCompensation>("SpecialEffectWorldMovementCompensation");
  classes.Register<SpecialEffectWorldPlane>("SpecialEffectWorldPlane");
  classes.Register<SpecialEffectsEventListeners>("SpecialEffectsEventListeners");
  classes.Register<SpecialEffectsProgressTimeline>("SpecialEffectsProgressTimeline");
  classes.Register<SpecialEffectsTimeline>("SpecialEffectsTimeline");
  classes.Register<TimelineProgressSpawner>("TimelineProgressSpawner");
  classes.Register<UnitColor>("UnitColor");
}

}  // namespace game
