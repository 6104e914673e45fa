#include "client/menus/versus/waiting_screen.h"

#include "client/battle/runner/game_facade.h"
#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"
#include "engine/device/random_id.h"

namespace game {

void WaitingForPlayersPopup::Describe(Fields& fields) {
  fields.Add("timerAnimationController", timerAnimationController_);
}

void WaitingForPlayersPopup::OnStart() {
  const float seconds = FindData(TIMEOUT_SECONDS);
  if (seconds > 0) timerAnimationController_->SetFloat("Speed", 1 / seconds);
}

void PvpPlayerInfo::ZozizPlayerData::Describe(Fields& fields) {
  fields.Add("PlayerName", PlayerName);
  fields.Add("PlayerElo", PlayerElo);
}

core::ZozizPlayer PvpPlayerInfo::ZozizPlayerData::GetZozizPlayer() const {
  core::ZozizPlayer player;
  player.set_playerid(RandomId());
  player.set_isbot(true);
  player.set_playername(PlayerName);
  player.set_playerelo(PlayerElo);
  return player;
}

void PvpPlayerInfo::Describe(Fields& fields) {
  fields.Add("defaultOpponent", defaultOpponent_);
  fields.Add("friendlyPlayers", friendlyPlayers_);
  fields.Add("opponentPlayers", opponentPlayers_);
}

Routine PvpPlayerInfo::ShowPlayers() {
  while (!FindData(GAME)) co_await NextFrame();
  const Ref<GameFacade> game = dataChannel_->Get(GAME);
  std::vector<core::ZozizPlayer> friends, opponents;
  for (const auto& controller : game->PlayerControllers()) {
    const core::ZozizPlayer& player = controller->PlayerData();
    (player.playerid() == game->HumanPlayer().PlayerData().playerid() ? friends : opponents).push_back(player);
  }
  if (opponents.empty()) opponents.push_back(defaultOpponent_.GetZozizPlayer());
  friendlyPlayers_->SetData(MakeList(std::move(friends)));
  opponentPlayers_->SetData(MakeList(std::move(opponents)));
}

}  // namespace game
