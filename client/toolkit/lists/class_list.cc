/*
 * Hands the component classes of the list widgets to the registry it is given, and keeps no state
 * itself. A new component of this kind needs both its include and a line in the function.
 */
#include "client/toolkit/lists/class_list.h"

#include "client/toolkit/lists/animated_slideshow.h"
#include "client/toolkit/lists/carousel_animator.h"
#include "client/toolkit/lists/clamp_elastic_scroll_rect.h"
#include "client/toolkit/lists/drag_group.h"
#include "client/toolkit/lists/drag_handler.h"
#include "client/toolkit/lists/option_box.h"
#include "client/toolkit/lists/page_dots.h"
#include "client/toolkit/lists/pooled_scroll_rect.h"
#include "client/toolkit/lists/scroll_rect_paginator.h"
#include "client/toolkit/lists/scroll_rect_smooth_position_setter.h"
#include "client/toolkit/lists/sortable_column.h"
#include "client/toolkit/lists/tab_bar.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterListClasses(ClassRegistry& classes) {
  classes.Register<AnimatedSlideshow>();
  classes.Register<CarouselAnimator>();
  classes.Register<ClampElasticScrollRect>();
  classes.Register<DragGroup>();
  classes.Register<DragHandler>();
  // Its OptionData has a Describe as well, but is a plain value among the fields of the box and
  // not a component, so it has no line here.
  classes.Register<OptionBox>();
  classes.Register<PageDots>();
  classes.Register<PooledScrollRect>();
  classes.Register<ScrollRectPaginator>();
  classes.Register<ScrollRectSmoothPositionSetter>();
  classes.Register<SortableColumn>();
  // No include bears its name: it comes in with one of the headers above.
  classes.Register<SortableColumnGroup>();
  classes.Register<TabBar>();
}

}  // namespace game
