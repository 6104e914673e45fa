/*
 * Lists the component classes and the one file kind that the canvas code adds to the registry, and
 * tells which components need a RectTransform.
 */
#include "engine/assets/class_registry.h"
#include "engine/assets/engine_classes.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/canvas_scaler.h"
#include "engine/canvas/fitters.h"
#include "engine/canvas/grid_layout_group.h"
#include "engine/canvas/hit_test.h"
#include "engine/canvas/image.h"
#include "engine/canvas/layout_element.h"
#include "engine/canvas/linear_layout_group.h"
#include "engine/canvas/masks.h"
#include "engine/canvas/raw_image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/sprite_file.h"

namespace game {

void RegisterCanvasClasses(ClassRegistry& classes) {
  // The bases Graphic and LayoutComponent are not registered, only classes that can stand in a
  // scene themselves.
  classes.Register<AspectRatioFitter>();
  classes.Register<Canvas>();
  classes.Register<CanvasGroup>();
  classes.Register<CanvasScaler>();
  classes.Register<ContentSizeFitter>();
  classes.RegisterFileKind({".svg", LoadSprite, BuildSprite, ".sprite"});
  classes.Register<GraphicRaycaster>();
  classes.Register<GridLayoutGroup>();
  classes.Register<HorizontalLayoutGroup>();
  classes.Register<Image>();
  classes.Register<LayoutElement>();
  classes.Register<Mask>();
  classes.Register<RawImage>();
  classes.Register<RaycastArea>();
  classes.Register<RectMask>();
  classes.Register<RectTransform>();
  classes.Register<VerticalLayoutGroup>();
}

bool NeedsRectTransform(const DescribedObject& component) {
  // The casts also match derived classes, so a new graphic or layout component is covered without
  // a change here. Others, such as CanvasGroup and CanvasScaler, derive straight from
  // SceneComponent and give false.
  return dynamic_cast<const Graphic*>(&component) || dynamic_cast<const LayoutComponent*>(&component) ||
         dynamic_cast<const RectMask*>(&component) || dynamic_cast<const Canvas*>(&component);
}

}  // namespace game
