#include "client/battle/view/interpolator_types.h"

#include "client/battle/view/faction_interpolator.h"
#include "client/battle/view/graphics_interpolator.h"
#include "client/battle/view/transform_interpolator.h"
#include "client/battle/view/zoziz_engine_preview_component.h"

namespace game {

InterpolatorTypes::InterpolatorTypes() {
  ZozizEnginePreviewComponent::Register();

  Add<TransformInterpolator>();
  Add<GraphicsInterpolator>();
  Add<FactionInterpolator>();
}

}  // namespace game
