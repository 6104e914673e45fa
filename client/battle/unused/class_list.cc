#include "client/battle/unused/class_list.h"

#include "client/battle/unused/animation_event_effect.h"
#include "client/battle/unused/camera_tools.h"
#include "client/battle/unused/entity_graphics.h"
#include "client/battle/unused/fade_line_renderer.h"
#include "client/battle/unused/flyer_rig.h"
#include "client/battle/unused/match_helpers.h"
#include "client/battle/unused/mesh_merger.h"
#include "client/battle/unused/override_zoziz_flow_behavior.h"
#include "client/battle/unused/progress_visualizers.h"
#include "client/battle/unused/ribbon.h"
#include "client/battle/unused/screen_model_display.h"
#include "client/battle/unused/sequence_parts.h"
#include "client/battle/unused/shader_textures.h"
#include "client/battle/unused/shared_target.h"
#include "client/battle/unused/special_effects.h"
#include "client/battle/unused/synced_animation_state.h"
#include "client/flow/registries.h"

namespace game {

void RegisterUnusedBattleClasses(const Registries& registries) {
  ClassRegistry& classes = registries.Classes;
  classes.Register<ActiveInZoziz>();
  classes.Register<AllAimGroupsFireingSequenceCondition>();
  classes.Register<AnimationEventEffect>();
  classes.Register<AnimationProgressSync>();
  classes.Register<AreaTargetterRadiusScaler>();
  classes.Register<CameraTargetReplacer>();
  classes.Register<DeployAreaRotation>();
  classes.Register<EntityCloneInSceneSequenceCondition>();
  classes.Register<EntityInSceneSequenceCondition>();
  classes.Register<FOV_BasedScaler>();
  classes.Register<FactionDependentMaterial>();
  classes.Register<FadeLineRenderer>();
  classes.Register<FadeProgressVisualizer>();
  classes.Register<FlyerThruster>();
  classes.Register<FlyerWingExtender>();
  classes.Register<FreeLook>();
  classes.Register<FrostedGlassReplacementTexture>();
  classes.Register<GamePauser>();
  classes.Register<HasItemSelectedSequenceCondition>();
  classes.Register<HasUnitInDeckSequenceCondition>();
  classes.Register<MeshMerger>();
  classes.Register<PauseGameButton>();
  classes.Register<PlanarReflectionController>();
  classes.Register<PlayAnimationAction>();
  classes.Register<ProgressVisualizer>();
  classes.Register<RenderDepthBuffer>();
  classes.Register<Ribbon>();
  classes.Register<RotateCameraSequenceCondition>();
  classes.Register<ScreenModelDisplay>();
  classes.Register<ScreenQuadRenderer>();
  classes.Register<SelectBlocker>();
  classes.Register<SkinnedMeshRenderer>();
  classes.Register<SpecialEffectRotateTowards>();
  classes.Register<SpecialEffectTrailSkipFirstFrame>();
  classes.Register<SpecialEffectWorldPlane>();
  classes.Register<SpecialEffectsEventListeners>();
  classes.Register<StopAnimationAction>();
  classes.Register<SyncedAnimationState>();
  classes.Register<TakeScreenshot>();
  classes.Register<TimelineProgressSpawner>();
  classes.Register<UpdateWorldMarkerAction>();
  classes.Register<WorldSpacePivotToMaterial>();
  registries.Flow.Add<OverrideZozizFlowBehavior>();
}

}  // namespace game
