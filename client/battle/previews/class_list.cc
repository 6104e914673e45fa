/*
 * Enters the scene components of the battle previews in a class registry, by type alone and in
 * alphabetical order. A new component needs its header included above and a line of its own in the
 * function.
 */
#include "client/battle/previews/class_list.h"

#include "client/battle/previews/aim_group_visualizer.h"
#include "client/battle/previews/area_previewers.h"
#include "client/battle/previews/area_visualizers.h"
#include "client/battle/previews/deploy_area_effects.h"
#include "client/battle/previews/deployment_area_visualization.h"
#include "client/battle/previews/deployment_graphics.h"
#include "client/battle/previews/ground_shapes.h"
#include "client/battle/previews/trajectory_drawers.h"
#include "client/battle/previews/trajectory_visualizer.h"
#include "client/battle/previews/zoziz_engine_visualizers.h"
#include "engine/assets/class_registry.h"

namespace game {

// `FadingCircle` is left out because it only serves as a base: the circles derived from it are
// registered and describe its fields through their own `Describe`. `AreaTargetterInterpolator` is
// left out too, as it is no scene component and its constructor takes a view and an item.
void RegisterPreviews(ClassRegistry& classes) {
  classes.Register<AimGroupVisualizer>();
  classes.Register<AreaEffectPreviewer>();
  classes.Register<AreaTargetterPreviewer>();
  classes.Register<AreaTargetterRadiusVisualizer>();
  classes.Register<AreaTargetterTargetsVisualizer>();
  classes.Register<BallisticTrajectoryDrawer>();
  classes.Register<CatapultVisualizer>();
  classes.Register<DeployAreaController>();
  classes.Register<DeploymentAreaVisualization>();
  classes.Register<DeploymentGraphics>();
  classes.Register<DirectTrajectoryDrawer>();
  classes.Register<DirectZozizEngineVisualizer>();
  classes.Register<GroundQuad>();
  classes.Register<TauntRadiusVisualizer>();
  classes.Register<TrajectoryVisualizer>();
  classes.Register<TriggerAreaPreviewVisualizer>();
  classes.Register<ZozizEngineLinkingPreviewer>();
}

}  // namespace game
