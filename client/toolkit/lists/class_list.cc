#include "client/toolkit/lists/class_list.h"

#include "client/toolkit/lists/animated_slideshow.h"
#include "client/toolkit/lists/carousel_animator.h"
#include "client/toolkit/lists/clamp_elastic_scroll_rect.h"
#include "client/toolkit/lists/drag_group.h"
#include "client/toolkit/lists/drag_handler.h"
#include "client/toolkit/lists/masked_tabs.h"
#include "client/toolkit/lists/option_box.h"
#include "client/toolkit/lists/page_dots.h"
#include "client/toolkit/lists/pooled_scroll_rect.h"
#include "client/toolkit/lists/scroll_rect_paginator.h"
#include "client/toolkit/lists/scroll_rect_smooth_position_setter.h"
#include "client/toolkit/lists/scrollbar_hider.h"
#include "client/toolkit/lists/slideshow.h"
#include "client/toolkit/lists/sortable_column.h"
#include "client/toolkit/lists/sub_scroll_rect.h"
#include "client/toolkit/lists/tab_bar.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterListClasses(ClassRegistry& classes) {
  classes.Register<AnimatedSlideshow>("AnimatedSlideshow");
  classes.Register<CarouselAnimator>("CarouselAnimator");
  classes.Register<ClampElasticScrollRect>("ClampElasticScrollRect");
  classes.Register<DragGroup>("DragGroup");
  classes.Register<DragHandler>("DragHandler");
  classes.Register<MaskedTabs>("MaskedTabs");
  classes.Register<ObjectSelectorTabMask>("ObjectSelectorTabMask");
  classes.Register<OptionBox>("OptionBox");
  classes.Register<PageDots>("PageDots");
  classes.Register<PooledScrollRect>("PooledScrollRect");
  classes.Register<ScrollRectPaginator>("ScrollRectPaginator");
  classes.Register<ScrollRectSmoothPositionSetter>("ScrollRectSmoothPositionSetter");
  classes.Register<ScrollbarHider>("ScrollbarHider");
  classes.Register<Slide>("Slide");
  classes.Register<Slideshow>("Slideshow");
  classes.Register<SlideshowSlider>("SlideshowSlider");
  classes.Register<SortableColumn>("SortableColumn");
  classes.Register<SortableColumnGroup>("SortableColumnGroup");
  classes.Register<SubScrollRect>("SubScrollRect");
  classes.Register<TabBar>("TabBar");
}

}  // namespace game
