#include "client/toolkit/effects/top_of_screen.h"

#include "engine/canvas/canvas.h"

namespace game {

void TopOfScreen::OnLateFrame() {
  const Ref<Canvas> canvas = GetComponent<Canvas>();
  canvas->SetSortingOrder(canvas->Root().SortingOrder());
}

}  // namespace game
