#include "client/battle/effects/class_list.h"

#include "client/battle/effects/batched_particles.h"
#include "client/battle/effects/dissolve_controller.h"
#include "client/battle/effects/entity_effects.h"
#include "client/battle/effects/fx_anim_events_manager.h"
#include "client/battle/effects/fx_controller.h"
#include "client/battle/effects/material_param_modifier.h"
#include "client/battle/effects/meshes/particle_meshes.h"
#include "client/battle/effects/particle_helpers.h"
#include "client/battle/effects/post/bloom.h"
#include "client/battle/effects/post/helper_cameras.h"
#include "client/battle/effects/post/post_processing.h"
#include "client/battle/effects/post/post_processing_rt.h"
#include "client/battle/effects/special_effect_beam.h"
#include "client/battle/effects/special_effect_emitters.h"
#include "client/battle/effects/special_effect_placement.h"
#include "client/battle/effects/special_effect_timelines.h"
#include "client/flow/registries.h"

namespace game {

void RegisterBattleEffects(const Registries& registries) {
  ClassRegistry& classes = registries.Classes;
  classes.Register<AreaScale>();
  classes.Register<BatchedParticles>();
  classes.Register<Bloom>();
  classes.Register<BoneSocket>();
  classes.Register<ColorizableFX>();
  classes.Register<DissolveController>();
  classes.Register<DistortController>();
  classes.Register<DistortCullingMask>();
  classes.Register<FXAnimEventsManager>();
  classes.Register<FXController>();
  classes.Register<FXControllerGroup>();
  classes.Register<FXControllerSpawner>();
  classes.Register<FXGraphicsDestructor>();
  classes.Register<FrostedGlass>();
  classes.Register<HealVisualizer>();
  classes.Register<LightModifier>();
  classes.Register<MaterialParamModifier>();
  classes.Register<ParticleLineTrails>();
  classes.Register<ParticlesRotator>();
  classes.Register<PlexusParticles>();
  classes.Register<PostProcessing>();
  classes.Register<PostProcessingRT>();
  classes.Register<SpecialEffectAlign>();
  classes.Register<SpecialEffectBeam>();
  classes.Register<SpecialEffectDensify>();
  classes.Register<SpecialEffectMine>();
  classes.Register<SpecialEffectProgressSpawner>();
  classes.Register<SpecialEffectScale>();
  classes.Register<SpecialEffectWorldMovementCompensation>();
  classes.Register<SpecialEffectsProgressTimeline>();
  classes.Register<SpecialEffectsTimeline>();
  classes.Register<SwirlForce>();
  classes.Register<UnitColor>();
}

}  // namespace game
