/*
 * Gathers the match's settings from the data channel, with defaults for those that are absent, and
 * owns the resulting GameFacade. Initialize builds it and Update drives it. An exception in either
 * goes to Fail, which tears the match down and reports it. Dispose serves both that path and the
 * normal end of the node.
 */
#include "client/battle/steps/zoziz_flow_behaviour.h"

#include <stdexcept>
#include <utility>

#include "base/log.h"
#include "client/battle/steps/battle_data_keys.h"
#include "client/battle/steps/game_documents.h"
#include "client/connection/network_connection.h"
#include "client/player/data/player_data_service.h"
#include "engine/app/app.h"
#include "engine/core/chance.h"
#include "engine/core/guard.h"
#include "master_data/battle.h"
#include "master_data/campaigns.h"

namespace game {
namespace {

std::shared_ptr<IPlayerController> MakeLocalPlayer(const PlayerDataService& service) {
  core::ZozizPlayer player;
  player.set_playerid(service.PlayerID());
  player.set_isdebuguser(service.IsDebugUser());
  // With an empty army the match would be lost as it is built, before the player can choose another.
  std::shared_ptr<PlayerArmy> army = service.ActiveArmy();
  // Takes the first army that isn't empty, unless the active one will do. With an empty active
  // army and the list empty, A, B, it passes over the first, takes A and keeps it. If all are
  // empty, the last one stays.
  for (const auto& other : service.Data().Armies()) {
    if (!army || army->IsEmpty()) army = other;
  }
  if (army) *player.mutable_army() = service.MakePlayableArmy(*army);
  return std::make_shared<HumanPlayerController>(std::move(player));
}

}  // namespace

void ZozizFlowBehaviour::Initialize() {
  try {
    CreateZoziz();
  } catch (...) {
    Fail();
  }
}

void ZozizFlowBehaviour::CreateZoziz() {
  GameData data = CopyGameDocuments();
  const std::pair<const char*, int> lists[] = {{"entities", data.entities.sentities_size()},
                                               {"campaigns", data.campaigns.pvecampaigns_size()},
                                               {"sieges", data.sieges.ssieges_size()},
                                               {"objectives", data.objectives.objectivesets_size()}};
  // An empty list is reported here by name. The first campaign is also read by index just below,
  // which needs at least one.
  for (const auto& [name, size] : lists) {
    if (size == 0) throw std::runtime_error(fmt::format("[ZozizFlowBehaviour] No {} loaded", name));
  }

  const core::CampaignZoziz* first = GetZoziz(data.campaigns, data.campaigns.pvecampaigns(0).id(), 0, 0);
  // The id is copied into a string here because data, which the siege was looked up in, is moved
  // away below.
  const std::string zozizDataID = dataChannel_->Get(ZOZIZ_DATA_ID, first ? first->gamedata().uid() : "");
  const int32_t matchID = dataChannel_->Get(MATCH_ID, static_cast<int32_t>(Random().Index(INT32_MAX)));
  const PlayerDataService& player = Services::Get<PlayerDataService>();
  // The local player is built even if PLAYERS is set, since a default argument value is evaluated
  // before the call.
  game_ = MakeOwned<GameFacade>(matchID, zozizDataID, dataChannel_->Get(PLAYERS, {MakeLocalPlayer(player)}),
                                std::make_shared<BattleData>(std::move(data)), player.Data().Tags(),
                                dataChannel_->Get(PVP_CONNECTION).Get());
  dataChannel_->Set(GAME, game_.get());
  Log::Info("[ZozizFlowBehaviour] Zoziz created, matchID: {}", matchID);
}

void ZozizFlowBehaviour::Update(bool) {
  try {
    if (game_) game_->Update();
  } catch (...) {
    Fail();
  }
}

void ZozizFlowBehaviour::Fail() {
  // Has to be called from a catch block, as the logging below needs the current exception.
  if (!IsAlive()) return;  // a handler left the battle in the middle of its update
  LogCurrentException(this, "running the match");
  // The match goes before the event is sent, so receivers no longer find it under GAME.
  Dispose();
  SendEvent(GAME_FAILED, {{FAILURE_TITLE, "battle_failed_title"}, {FAILURE_MESSAGE, "battle_failed_message"}});
}

void ZozizFlowBehaviour::Dispose() {
  // Emptying game_ first makes a repeated call return early, as when the node ends after Fail. It
  // also does so if building the match threw.
  const Owned<GameFacade> game = std::move(game_);
  if (!game) return;
  dataChannel_->Unset(GAME);
  game->Dispose();
  // The next battle begins by unloading them anyway. Until then, they would fill the memory beside the menus' assets.
  App::Current().GetAssets().UnloadUnused();
}

}  // namespace game
