#include "client/battle/hud/help/select_help_ui.h"

#include "base/log.h"
#include "client/battle/hud/displays/aim_group_widgets.h"
#include "client/battle/input/world_marker.h"
#include "engine/assets/codecs.h"
#include "engine/scene/scene_object.h"

namespace game {

void SelectHelpUI::Describe(Fields& fields) {
  fields.Add("aimGroupUI", aimGroupUI_);
  fields.Add("container", container_);
  fields.Add("selfMarker", selfMarker_);
  fields.Add("showAfterTime", showAfterTime_);
}

void SelectHelpUI::OnFrame() {
  if (!aimGroupUI_) return Log::Error("[SelectHelpUI] No 'aimGroupUI' provided");
  timeNotAimed_ = aimGroupUI_->Aimed() ? 0 : timeNotAimed_ + Time().DeltaTime();
  // Only the local player's groups have widgets.
  container_->SetActive(!aimGroupUI_->Selected() && timeNotAimed_ > showAfterTime_);
  selfMarker_->SetWorldPosition(aimGroupUI_->GroupPosition());
}

}  // namespace game
