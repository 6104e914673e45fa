/*
 * Keeps the entity's latest faction and raises `Updated` only after storing a different one, so
 * handlers read the new value.
 */
#include "client/battle/view/faction_interpolator.h"

#include "client/battle/view/game_view.h"

namespace game {

bool FactionInterpolator::LocalFaction() const { return factionID_ == View().LocalPlayerID(); }

void FactionInterpolator::SetValue(const FactionMemberComponent& value) {
  if (value.FactionID() == factionID_) return;
  factionID_ = value.FactionID();
  Updated.Raise();
}

}  // namespace game
