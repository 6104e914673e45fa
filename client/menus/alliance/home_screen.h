#pragma once

#include "client/menus/alliance/alliance_displays.h"

namespace game {

/// The player's own alliance. If the player is removed from it, the screen sends "Close".
///
///     AllianceHomeScreen: {}      # beside an AllianceClickHandler
class AllianceHomeScreen final : public BaseAllianceCompoundObjectDisplay {
 public:
  void Describe(Fields& fields) override;
  void ShowAllianceProfile();

 private:
  void OnStart() override;
};

}  // namespace game
