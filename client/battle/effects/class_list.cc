#include "client/battle/effects/class_list.h"

#include "client/battle/effects/batched_particles.h"
#include "client/battle/effects/camera_tools.h"
#include "client/battle/effects/dissolve_controller.h"
#include "client/battle/effects/entity_effects.h"
#include "client/battle/effects/fx_anim_events_manager.h"
#include "client/battle/effects/fx_controller.h"
#include "client/battle/effects/material_param_modifier.h"
#include "client/battle/effects/meshes/mesh_merger.h"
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
  classes.Register<AreaScale>("AreaScale");
  classes.Register<BatchedParticles>("BatchedParticles");
  classes.Register<Bloom>("Bloom");
  classes.Register<BoneSocket>("BoneSocket");
  classes.Register<CameraTargetReplacer>("CameraTargetReplacer");
  classes.Register<ColorizableFX>("ColorizableFX");
  classes.Register<DissolveController>("DissolveController");
  classes.Register<DistortController>("DistortController");
  classes.Register<DistortCullingMask>("DistortCullingMask");
  classes.Register<FOV_BasedScaler>("FOV_BasedScaler");
  classes.Register<FXAnimEventsManager>("FXAnimEventsManager");
  classes.Register<FXController>("FXController");
  classes.Register<FXControllerGroup>("FXControllerGroup");
  classes.Register<FXControllerSpawner>("FXControllerSpawner");
  classes.Register<FXGraphicsDestructor>("FXGraphicsDestructor");
  classes.Register<FreeLook>("FreeLook");
  classes.Register<FrostedGlass>("FrostedGlass");
  classes.Register<FrostedGlassReplacementTexture>("FrostedGlassReplacementTexture");
  classes.Register<HealVisualizer>("HealVisualizer");
  classes.Register<LightModifier>("LightModifier");
  classes.Register<MaterialParamModifier>("MaterialParamModifier");
  classes.Register<MeshMerger>("MeshMerger");
  classes.Register<ParticleLineTrails>("ParticleLineTrails");
  classes.Register<ParticlesRotator>("ParticlesRotator");
  classes.Register<PlanarReflectionController>("PlanarReflectionController");
  classes.Register<PlexusParticles>("PlexusParticles");
  classes.Register<PostProcessing>("PostProcessing");
  classes.Register<PostProcessingRT>("PostProcessingRT");
  classes.Register<RenderDepthBuffer>("RenderDepthBuffer");
  classes.Register<Ribbon>("Ribbon");
  classes.Register<ScreenQuadRenderer>("ScreenQuadRenderer");
  classes.Register<SkinnedMeshRenderer>("SkinnedMeshRenderer");
  classes.Register<SpecialEffectAlign>("SpecialEffectAlign");
  classes.Register<SpecialEffectBeam>("SpecialEffectBeam");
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
  classes.Register<SwirlForce>("SwirlForce");
  classes.Register<TakeScreenshot>("TakeScreenshot");
  classes.Register<TimelineProgressSpawner>("TimelineProgressSpawner");
  classes.Register<UnitColor>("UnitColor");
  classes.Register<WorldSpacePivotToMaterial>("WorldSpacePivotToMaterial");
}

}  // namespace game
