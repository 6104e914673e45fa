#include "client/menus/unused/link_is_active.h"

#include "engine/assets/codecs.h"
#include "engine/scene/scene_object.h"

namespace game {

void LinkIsActive::Describe(Fields& fields) { fields.Add("target", target_); }

void LinkIsActive::UpdateTarget() {
  if (target_) target_->SetActive(Owner().IsActiveSelf());
}

}  // namespace game
