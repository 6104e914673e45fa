#include "client/toolkit/layout/class_list.h"

#include "client/toolkit/layout/anchor_layout_group.h"
#include "client/toolkit/layout/fixed_canvas_scaler.h"
#include "client/toolkit/layout/grid.h"
#include "client/toolkit/layout/grid_layout_filler.h"
#include "client/toolkit/layout/horizontal_layout_group_with_events.h"
#include "client/toolkit/layout/image_fitters.h"
#include "client/toolkit/layout/object_helpers.h"
#include "client/toolkit/layout/paginated_layout_group.h"
#include "client/toolkit/layout/scale_children.h"
#include "client/toolkit/layout/ui_size_toggle.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterLayoutClasses(ClassRegistry& classes) {
  classes.Register<AnchorLayoutGroup>("AnchorLayoutGroup");
  classes.Register<DestroyWhenNoChildren>("DestroyWhenNoChildren");
  classes.Register<DisableOnAwake>("DisableOnAwake");
  classes.Register<FixedCanvasScaler>("FixedCanvasScaler");
  classes.Register<Grid>("Grid");
  classes.Register<GridLayoutFiller>("GridLayoutFiller");
  classes.Register<HorizontalLayoutGroupWithEvents>("HorizontalLayoutGroupWithEvents");
  classes.Register<ImageAspectRatioFitter>("ImageAspectRatioFitter");
  classes.Register<IntersectedGrid>("IntersectedGrid");
  classes.Register<PaginatedLayoutGroup>("PaginatedLayoutGroup");
  classes.Register<ScaleChildren>("ScaleChildren");
  classes.Register<StretchToFill>("StretchToFill");
  classes.Register<UISizeToggle>("UISizeToggle");
}

}  // namespace game
