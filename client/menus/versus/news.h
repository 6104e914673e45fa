// What the banners tell while the server looks for an opponent. menus/versus/news/ has them.
#pragma once

#include "client/menus/leagues/league_displays.h"

namespace game {

/// Hands the player's league to the displays below it.
class SeasonNews final : public CompoundObjectDisplay<Shared<League>> {
 private:
  void OnStart() override;
  void ShowLeague();
};

/// Gives the `UnitOfferDisplay` beside it what the store offers.
class StoreNews final : public SceneComponent {
 private:
  void OnStart() override;
  void ShowOffer();
};

}  // namespace game
