/*
 * Sets a bar each frame from the simulation's time and the unit's activation delay. The bar stays
 * empty until the delay has begun. When the component is gone, the root is hidden first and then
 * the display disables itself, because its work is done.
 */
#include "client/battle/hud/activating_display.h"

#include "client/battle/view/game_view.h"
#include "client/battle/view/game_view_item.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "engine/scene/scene_object.h"
#include "simulation/navigation/activation_delay_component.h"

namespace game {

void ActivatingDisplay::Describe(Fields& fields) {
  fields.Add("activatingBar", activatingBar_);
  fields.Add("root", root_);
}

void ActivatingDisplay::OnFrame() {
  if (!ViewItem() || !activatingBar_) return;
  const auto* delay = ViewItem()->GetComponent<ActivationDelayComponent>();
  if (root_) root_->SetActive(delay != nullptr);
  if (!delay) return SetEnabled(false);  // it is active, or was from the start
  if (!delay->HasBegun()) return activatingBar_->SetFillAmount(0);
  const Fixed now = ViewItem()->View().Time();
  // From 4 to 6, a time of 5 gives 0.5, a bar that is half full.
  const Fixed progress = Fixed::InverseLerp(now, delay->BeginActivatingTime(), delay->EndActivatingTime());
  activatingBar_->SetFillAmount(static_cast<float>(progress));
}

}  // namespace game
