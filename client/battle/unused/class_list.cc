#include "client/battle/unused/class_list.h"

#include "client/battle/unused/animation_event_effect.h"
#include "client/battle/unused/camera_tools.h"
#include "client/battle/unused/fade_line_renderer.h"
#include "client/battle/unused/flyer_rig.h"
#include "client/battle/unused/mesh_merger.h"
#include "client/battle/unused/progress_visualizers.h"
#include "client/battle/unused/screen_model_display.h"
#include "client/battle/unused/synced_animation_state.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterUnusedBattleClasses(ClassRegistry& classes) {
  classes.Register<AnimatedProgressVisualizer>();
  classes.Register<AnimationEventEffect>();
  classes.Register<AnimationProgressSync>();
  classes.Register<FadeLineRenderer>();
  classes.Register<FadeProgressVisualizer>();
  classes.Register<FlyerThruster>();
  classes.Register<FlyerWingExtender>();
  classes.Register<FreeLook>();
  classes.Register<MeshMerger>();
  classes.Register<ProgressVisualizer>();
  classes.Register<ScreenModelDisplay>();
  classes.Register<SkinnedMeshRenderer>();
  classes.Register<SyncedAnimationState>();
  classes.Register<TakeScreenshot>();
}

}  // namespace game
