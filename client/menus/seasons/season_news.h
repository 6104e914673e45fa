// What a screen carries to take part in the seasons of ranked play. menus/seasons/news.yaml has all of it.
#pragma once

#include <string>

#include "client/toolkit/popups/popup_trigger.h"

namespace game {

/// Opens the end of a season for a player who was in it.
///
///     LeagueEndScreenFlowTrigger: {}
class LeagueEndScreenFlowTrigger final : public PopupTrigger {
  std::string EventName() const override { return "LeagueEnded"; }
  bool IsValid() const override;
};

/// Opens the introduction of a season that the player has joined and not been shown yet. That is the player's first
/// one, or the one after an end that was interrupted.
///
///     LeagueStartScreenFlowTrigger: {}
class LeagueStartScreenFlowTrigger final : public PopupTrigger {
  std::string EventName() const override { return "LeagueStarted"; }
  bool IsValid() const override;
};

/// Finds a league for a player who may play ranked matches and has none.
///
///     RegisterToLeague: {}
class RegisterToLeague final : public SceneComponent {
  void OnStart() override { Start(Register()); }
  Routine Register();
};

}  // namespace game
