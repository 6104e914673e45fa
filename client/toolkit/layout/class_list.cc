#include "client/toolkit/layout/class_list.h"

#include "client/toolkit/layout/grid_layout_filler.h"
#include "client/toolkit/layout/horizontal_layout_group_with_events.h"
#include "client/toolkit/layout/image_fitters.h"
#include "client/toolkit/layout/object_helpers.h"
#include "client/toolkit/layout/paginated_layout_group.h"
#include "client/toolkit/layout/scale_children.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterLayoutClasses(ClassRegistry& classes) {
  classes.Register<DestroyWhenNoChildren>();
  classes.Register<GridLayoutFiller>();
  classes.Register<HorizontalLayoutGroupWithEvents>();
  classes.Register<ImageAspectRatioFitter>();
  classes.Register<PaginatedLayoutGroup>();
  classes.Register<ScaleChildren>();
}

}  // namespace game
