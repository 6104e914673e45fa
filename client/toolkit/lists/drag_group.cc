/*
 * Keeps a list of the participants that are being dragged, and grants another drag only while it
 * is shorter than `simultaneousDrags_`.
 */
#include "client/toolkit/lists/drag_group.h"

#include <algorithm>

#include "engine/assets/codecs.h"

namespace game {

void DragGroup::Describe(Fields& fields) {
  fields.Add("simultaneousDrags", simultaneousDrags_);
  fields.Add("refused", Refused);
}

bool DragGroup::RegisterDrag(Object* participant) {
  if (!IsActiveAndEnabled()) return true;
  // References to destroyed participants have become empty, and would otherwise hold their places
  // for good.
  std::erase(activeDrags_, Ref<Object>());
  if (Blocked) Refused.Raise();
  if (Blocked || std::ssize(activeDrags_) >= simultaneousDrags_) return false;
  // Registering twice takes only one place.
  if (std::ranges::count(activeDrags_, participant, &Ref<Object>::Get) == 0) activeDrags_.emplace_back(participant);
  return true;
}

void DragGroup::ReleaseDrag(Object* participant) { std::erase(activeDrags_, Ref<Object>(participant)); }

}  // namespace game
