/*
 * Creates the overlay together with the menu, so that it can be seen without opening the menu
 * first.
 */
#include "client/developer/readouts/debug_overlay.h"

#include "engine/app/app.h"
#include "engine/scene/instantiate.h"

namespace game {

void DebugOverlay::SetPermanentParent(SceneObject& parent) {
  overlay_ = Instantiate(*App::Current().GetAssets().Load<SceneObject>(template_), &parent);
  // An overlay may be switched off at first. Its inactive parts need the data channel too, or they
  // would lack it once switched on.
  for (const auto& part : overlay_->GetComponentsInChildren<IDataInteractor>(Inactive::Include)) {
    part->RegisterDataChannel(dataChannel_);
  }
}

}  // namespace game
