/*
 * Shows a drag hint for a selected aim group that has gone unaimed for a while. Each frame it
 * updates a timer from the group's widget, switches the container by it, and places one marker at
 * the group and one ahead of it.
 */
#include "client/battle/input/aim_help_ui.h"

#include "base/log.h"
#include "client/battle/hud/displays/aim_group_widgets.h"
#include "client/battle/input/world_marker.h"
#include "engine/assets/codecs.h"
#include "engine/assets/fields.h"
#include "engine/core/clock.h"
#include "engine/scene/scene_object.h"

namespace game {

void AimHelpUI::Describe(Fields& fields) {
  fields.Add("aimGroupUI", aimGroupUI_);
  fields.Add("container", container_);
  fields.Add("selfMarker", selfMarker_);
  fields.Add("targetMarker", targetMarker_);
  fields.Add("showAfterTime", showAfterTime_);
  fields.Add("distAhead", distAhead_);
}

void AimHelpUI::OnFrame() {
  if (!aimGroupUI_) return Log::Error("[AimHelpUI] No 'aimGroupUI' provided");
  // Aiming resets the timer, but selecting doesn't. With a threshold of 2, a group left unaimed
  // for 5 seconds shows the hint as soon as it is selected.
  timeNotAimed_ = aimGroupUI_->Aimed() ? 0 : timeNotAimed_ + Time().DeltaTime();
  // Only the local player's groups have widgets.
  container_->SetActive(aimGroupUI_->Selected() && timeNotAimed_ > showAfterTime_);
  selfMarker_->SetWorldPosition(aimGroupUI_->GroupPosition());
  targetMarker_->SetWorldPosition(aimGroupUI_->GroupPosition() + aimGroupUI_->GroupForward() * distAhead_);
}

}  // namespace game
