#include "client/battle/view/interpolator_types.h"

#include "client/battle/previews/aim_group_interpolator.h"
#include "client/battle/previews/area_visualizers.h"
#include "client/battle/previews/zoziz_engine_interpolator.h"
#include "client/battle/previews/zoziz_engine_preview_interpolator.h"
#include "client/battle/view/animation_interpolator.h"
#include "client/battle/view/entity_spawner_interpolator.h"
#include "client/battle/view/faction_interpolator.h"
#include "client/battle/view/graphics_interpolator.h"
#include "client/battle/view/health_interpolator.h"
#include "client/battle/view/state_interpolators.h"
#include "client/battle/view/transform_interpolator.h"
#include "client/battle/view/turret_interpolator.h"
#include "client/battle/view/zoziz_engine_preview_component.h"

namespace game {

InterpolatorTypes::InterpolatorTypes() {
  ZozizEnginePreviewComponent::Register();

  Add<TransformInterpolator>();
  Add<GraphicsInterpolator>();
  Add<FactionInterpolator>();
  Add<AimGroupInterpolator>();
  Add<ZozizEngineInterpolator>();
  Add<ZozizEnginePreviewInterpolator>();
  Add<AreaTargetterInterpolator>();
  Add<LevelInterpolator>();
  Add<HealthInterpolator>();
  Add<AnimationInterpolator>();
  Add<DamageInterpolator>();
  Add<DoorInterpolator>();
  Add<EntitySpawnerInterpolator>();
  Add<TurretInterpolator>();
  Add<ProjectileAbsorberInterpolator>();
  Add<PreviewInfoInterpolator>();
  Add<ObjectiveTimeInterpolator>();
  Add<ObjectiveDestroyGatesInterpolator>();
  Add<ObjectiveInactivityInterpolator>();
}

}  // namespace game
