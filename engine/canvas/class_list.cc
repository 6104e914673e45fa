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
  classes.Register<AspectRatioFitter>("AspectRatioFitter");
  classes.Register<Canvas>("Canvas");
  classes.Register<CanvasGroup>("CanvasGroup");
  classes.Register<CanvasScaler>("CanvasScaler");
  classes.Register<ContentSizeFitter>("ContentSizeFitter");
  classes.RegisterFileKind({".svg", LoadSprite, BuildSprite, ".sprite"});
  classes.Register<GraphicRaycaster>("GraphicRaycaster");
  classes.Register<GridLayoutGroup>("GridLayoutGroup");
  classes.Register<HorizontalLayoutGroup>("HorizontalLayoutGroup");
  classes.Register<Image>("Image");
  classes.Register<LayoutElement>("LayoutElement");
  classes.Register<Mask>("Mask");
  classes.Register<RawImage>("RawImage");
  classes.Register<RaycastArea>("RaycastArea");
  classes.Register<RectMask>("RectMask");
  classes.Register<RectTransform>("RectTransform");
  classes.Register<VerticalLayoutGroup>("VerticalLayoutGroup");
}

bool NeedsRectTransform(const DescribedObject& component) {
  return dynamic_cast<const Graphic*>(&component) || dynamic_cast<const LayoutComponent*>(&component) ||
         dynamic_cast<const RectMask*>(&component) || dynamic_cast<const Canvas*>(&component);
}

}  // namespace game
