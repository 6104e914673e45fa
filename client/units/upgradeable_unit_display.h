#pragma once

#include "client/player/data/player_data_service.h"
#include "client/toolkit/object_display.h"

namespace game {

/// The base of the displays that show what an upgrade changes: the unit's level and rank, what the player has of it,
/// and the price of its next level. They draw themselves again whenever one of these may have changed. Their datum is
/// the unit's blueprint, which stays the same.
class UpgradeableUnitDisplay : public BaseObjectDisplay<Shared<Entity>> {
 protected:
  void OnCreated() override {
    PlayerDataService& player = Services::Get<PlayerDataService>();
    Follow<&UpgradeableUnitDisplay::RedrawIfNeeded>(player.UnitsUpdated, player.WalletBalanceChanged,
                                                    player.UpgradeAnswered);
  }

 private:
  void RedrawIfNeeded() {
    if (data_) Redraw();
  }
};

}  // namespace game
