#include "engine/assets/class_registry.h"
#include "engine/assets/engine_classes.h"
#include "engine/canvas/fitters.h"
#include "engine/canvas/grid_layout_group.h"
#include "engine/canvas/layout_element.h"
#include "engine/canvas/linear_layout_group.h"
#include "engine/canvas/rect_transform.h"

namespace game {

void RegisterCanvasClasses(ClassRegistry& classes) {
  classes.Register<AspectRatioFitter>("AspectRatioFitter");
  classes.Register<ContentSizeFitter>("ContentSizeFitter");
  classes.Register<GridLayoutGroup>("GridLayoutGroup");
  classes.Register<HorizontalLayoutGroup>("HorizontalLayoutGroup");
  classes.Register<LayoutElement>("LayoutElement");
  classes.Register<RectTransform>("RectTransform");
  classes.Register<VerticalLayoutGroup>("VerticalLayoutGroup");
}

}  // namespace game
