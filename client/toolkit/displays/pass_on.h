#pragma once

#include "client/toolkit/object_display.h"

namespace game {

/// Gives a datum to all displays of its type on and below the giver's object, active or not, but not to the giver. For
/// a component that has more to do than a `CompoundObjectDisplay`.
template <class T>
void PassOn(const T& data, const SceneMember& giver) {
  for (const Ref<IObjectDisplay<T>>& display : giver.GetComponentsInChildren<IObjectDisplay<T>>(Inactive::Include)) {
    if (display && display.Target() != &giver) display->SetData(data);
  }
}

}  // namespace game
