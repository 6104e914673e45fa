#include "client/menus/leagues/league_displays.h"

#include "client/player/data/player_data_service.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/timer_displays.h"
#include "engine/widgets/button.h"
#include "protocol/countdowns.h"
#include "protocol/leagues.h"

namespace game {

void CurrentLeagueDisplay::Describe(Fields& fields) {
  CompoundObjectDisplay::Describe(fields);
  fields.Add("whileRanked", whileRanked_);
}

void CurrentLeagueDisplay::OnStart() {
  LeagueService& leagues = Services::Get<LeagueService>();
  Follow<&CurrentLeagueDisplay::ShowLeague>(leagues.CurrentLeagueChanged, leagues.CurrentLeagueUpdated);
  if (leagues.IsAssignedToLeague()) leagues.UpdateCurrentLeague();  // others may have fought in the meantime
}

void CurrentLeagueDisplay::ShowLeague() {
  const Shared<League>& league = Services::Get<LeagueService>().CurrentLeague();
  if (whileRanked_) {
    whileRanked_->SetActive(league && TryGetPlayerRank(league->Message, Services::Get<PlayerDataService>().PlayerID()));
  }
  SetData(league);
}

void LeagueTitleDisplay::OnDataChanged() {
  GetComponent<DynamicLocalize>()->SetLocalizedString(
      {LOCALIZATION_TERM, {{"NUM", data_ ? data_->Message.counter() : 1}}});
}

void LeagueTimer::OnDataChanged() { GetComponent<CountdownTimer>()->SetEndTime(data_ ? EndsAt(*data_) : UtcTime()); }

void LeagueBanner::Describe(Fields& fields) {
  CompoundObjectDisplay::Describe(fields);
  fields.Add("leaderboardButton", leaderboardButton_);
  fields.Add("OpenLeaderboard", &LeagueBanner::OpenLeaderboard);
}

void LeagueBanner::OnDataChanged() {
  CompoundObjectDisplay::OnDataChanged();
  leaderboardButton_->SetInteractable(data_ != nullptr);
}

void LeagueBanner::OpenLeaderboard() { SendEvent(LEADERBOARD_OUTPUT, {{LEAGUE_PARAMETER, data_}}); }

}  // namespace game
