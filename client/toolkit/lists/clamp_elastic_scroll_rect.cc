/*
 * Works after the scroll view has moved its content: in each late frame, it puts the normalized
 * position back between 0 and 1 on axes that scroll but whose bar is inactive.
 */
#include "client/toolkit/lists/clamp_elastic_scroll_rect.h"

#include "engine/canvas/layout.h"
#include "engine/math/scalars.h"
#include "engine/scene/scene_object.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/scrollbar.h"

namespace game {

void ClampElasticScrollRect::OnLateFrame() {
  ScrollView& view = *GetComponent<ScrollView>();
  if (view.GetBarVisibility() != ScrollView::BarVisibility::AutoHide) return;
  // Content that has just grown has its position only after the layout.
  if (CanvasUpdater& updater = CanvasUpdater::Current(); updater.HasMarkedLayouts()) updater.Update();
  for (const Axis axis : {HORIZONTAL, VERTICAL}) {
    // An active bar means that there is something to scroll, so the elastic pull stays. An axis
    // without a bar is left alone too.
    if (!view.Scrolls(axis) || !view.Bar(axis) || view.Bar(axis)->Owner().IsActive()) continue;
    view.SetNormalizedPosition(axis, Clamp01(view.NormalizedPosition(axis)));
  }
}

}  // namespace game
