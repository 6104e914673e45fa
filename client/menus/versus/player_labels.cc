#include "client/menus/versus/player_labels.h"

#include "client/player/data/player_data_service.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/number_text.h"
#include "engine/assets/codecs.h"
#include "engine/text/label.h"
#include "protocol/leagues.h"

namespace game {

void ZozizPlayerDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("playerName", playerName_);
  fields.Add("playerElo", playerElo_);
}

void ZozizPlayerDisplay::OnDataChanged() {
  const PlayerDataService& player = Services::Get<PlayerDataService>();
  if (data_.playerid() != player.PlayerID()) return SetPlayerData(data_.playername(), data_.playerelo());
  SetPlayerData(player.Data().UserName, Services::Get<LeagueService>().PlayerRating());
}

void ZozizPlayerDisplay::SetPlayerData(const std::string& name, int32_t rating) {
  playerName_->SetPlayerName(name);
  ShowNumber(*playerElo_, rating);
}

void PlayerRankDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("rankDisplay", rankDisplay_);
  fields.Add("term", term_);
}

void PlayerRankDisplay::OnDataChanged() {
  if (!rankDisplay_) rankDisplay_ = GetComponent<DynamicLocalize>();
  const dtos::league::League& league = data_ ? data_->Message : dtos::league::League::default_instance();
  const int32_t rank = TryGetPlayerRank(league, Services::Get<PlayerDataService>().PlayerID()).value_or(0);
  rankDisplay_->SetLocalizedString({term_.Key, {{"NUM_RANK", rank}, {"NUM_TOTAL", league.members_size()}}});
}

void UserRatingDisplay::OnCreated() {
  Follow<&UserRatingDisplay::SetRating>(Services::Get<LeagueService>().PlayerRatingUpdated);
}

void UserRatingDisplay::SetRating() {
  ShowNumber(*GetComponent<Label>(), Services::Get<LeagueService>().PlayerRating());
}

void UserNameDisplay::OnCreated() {
  Follow<&UserNameDisplay::ShowName>(Services::Get<PlayerDataService>().UserNameChanged);
}

void UserNameDisplay::ShowName() { SetPlayerName(Services::Get<PlayerDataService>().Data().UserName); }

}  // namespace game
