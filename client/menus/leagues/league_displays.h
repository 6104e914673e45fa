// Displays of a league, which is null while none is known.
//
//     /Season: {use: kit/labels/heading.yaml, LeagueTitleDisplay: {}}
//     /Time: {use: kit/countdown.yaml, LeagueTimer: {}}
#pragma once

#include "client/flow/screen_parts.h"
#include "client/player/leagues/league_service.h"
#include "client/toolkit/displays/compound_display.h"

namespace game {

class Button;

/// Hands the player's own league to the displays below it.
///
///     CurrentLeagueDisplay: {whileRanked: Plate}     # active only while the player stands in its table
class CurrentLeagueDisplay final : public CompoundObjectDisplay<Shared<League>> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override;
  void ShowLeague();

  Ref<SceneObject> whileRanked_;
};

/// Writes "Season 4" with the `DynamicLocalize` beside it. When its league is taken away, it is season 1.
class LeagueTitleDisplay final : public BaseObjectDisplay<Shared<League>> {
 public:
  static constexpr char LOCALIZATION_TERM[] = "season_title";

 private:
  void OnDataChanged() override;
};

/// Lets the `CountdownTimer` beside it run until the end of the league. Without one it has expired.
class LeagueTimer final : public BaseObjectDisplay<Shared<League>> {
 private:
  void OnDataChanged() override;
};

/// The league's banner, which leads to its table. The displays below it get the league too.
///
///     LeagueBanner: {leaderboardButton: Leaderboard}
class LeagueBanner final : public CompoundObjectDisplay<Shared<League>>, public IEventSender {
 public:
  static constexpr char LEADERBOARD_OUTPUT[] = "Leaderboard";
  static constexpr DataKey<Shared<League>> LEAGUE_PARAMETER{"League"};

  void Describe(Fields& fields) override;
  void OpenLeaderboard();

 private:
  void OnDataChanged() override;

  Ref<Button> leaderboardButton_;
};

}  // namespace game
