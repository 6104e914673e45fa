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

void RegisterPreviews(ClassRegistry& classes) {
  classes.Register<AimGroupVisualizer>("AimGroupVisualizer");
  classes.Register<AreaEffectPreviewer>("AreaEffectPreviewer");
  classes.Register<AreaTargetterPreviewer>("AreaTargetterPreviewer");
  classes.Register<AreaTargetterRadiusScaler>("AreaTargetterRadiusScaler");
  classes.Register<AreaTargetterRadiusVisualizer>("AreaTargetterRadiusVisualizer");
  classes.Register<AreaTargetterTargetsVisualizer>("AreaTargetterTargetsVisualizer");
  classes.Register<BallisticTrajectoryDrawer>("BallisticTrajectoryDrawer");
  classes.Register<CatapultVisualizer>("CatapultVisualizer");
  classes.Register<DeployAreaController>("DeployAreaController");
  classes.Register<DeployAreaRotation>("DeployAreaRotation");
  classes.Register<DeploymentAreaVisualization>("DeploymentAreaVisualization");
  classes.Register<DeploymentGraphics>("DeploymentGraphics");
  classes.Register<DirectTrajectoryDrawer>("DirectTrajectoryDrawer");
  classes.Register<DirectZozizEngineVisualizer>("DirectZozizEngineVisualizer");
  classes.Register<GroundQuad>("GroundQuad");
  classes.Register<TauntRadiusVisualizer>("TauntRadiusVisualizer");
  classes.Register<TrajectoryVisualizer>("TrajectoryVisualizer");
  classes.Register<TriggerAreaPreviewVisualizer>("TriggerAreaPreviewVisualizer");
  classes.Register<ZozizEngineLinkingPreviewer>("ZozizEngineLinkingPreviewer");
}

}  // namespace game
