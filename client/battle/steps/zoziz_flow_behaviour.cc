#include "client/battle/steps/zoziz_flow_behaviour.h"

#include "base/log.h"
#include "client/battle/steps/battle_data_keys.h"
#include "client/connection/network_connection.h"
#include "client/content/resource_manager_service.h"
#include "client/player/data/player_data_service.h"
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
  for (const auto& other : service.Data().Armies()) {
    if (!army || army->IsEmpty()) army = other;
  }
  if (army) *player.mutable_army() = service.MakePlayableArmy(*army);
  return std::make_shared<HumanPlayerController>(std::move(player));
}

}  // namespace

ZozizFlowBehaviour::ZozizFlowBehaviour() = default;
ZozizFlowBehaviour::~ZozizFlowBehaviour() = default;

template <class Document>
void ZozizFlowBehaviour::Load(void (ZozizFlowBehaviour::*onLoaded)(const Document&)) {
  Services::Get<ResourceManagerService>().LoadConfiguration<Document>()->Finished(
      this, [this, onLoaded](const std::shared_ptr<const Document>& document) { (this->*onLoaded)(*document); });
}

void ZozizFlowBehaviour::Initialize() {
  loaded_ = std::make_unique<GameData>();
  Load(&ZozizFlowBehaviour::OnEntities);
}

void ZozizFlowBehaviour::OnEntities(const core::EntityLibrary& entities) {
  if (entities.sentities().empty()) return Log::Error("[ZozizFlowBehaviour] No entities loaded");
  loaded_->entities = entities;
  Log::Info("[ZozizFlowBehaviour] Entity library loaded");
  Load(&ZozizFlowBehaviour::OnCampaigns);
}

void ZozizFlowBehaviour::OnCampaigns(const core::CampaignLibrary& campaigns) {
  if (campaigns.pvecampaigns().empty()) return Log::Error("[ZozizFlowBehaviour] No campaigns loaded");
  loaded_->campaigns = campaigns;
  const core::CampaignZoziz* first = GetZoziz(campaigns, campaigns.pvecampaigns(0).id(), 0, 0);
  zozizDataID_ = dataChannel_->Get(ZOZIZ_DATA_ID, first ? first->gamedata().uid() : "");
  Log::Info("[ZozizFlowBehaviour] ZozizData Loaded");
  Load(&ZozizFlowBehaviour::OnSieges);
}

void ZozizFlowBehaviour::OnSieges(const core::ZozizLibrary& sieges) {
  if (sieges.ssieges().empty()) return Log::Error("[ZozizFlowBehaviour] No sieges loaded");
  loaded_->sieges = sieges;
  Log::Info("[ZozizFlowBehaviour] Zoziz library loaded");
  Load(&ZozizFlowBehaviour::OnObjectives);
}

void ZozizFlowBehaviour::OnObjectives(const core::ObjectiveLibrary& objectives) {
  if (objectives.objectivesets().empty()) return Log::Error("[ZozizFlowBehaviour] No objectives loaded");
  loaded_->objectives = objectives;
  Log::Info("[ZozizFlowBehaviour] Objective library loaded");
  Load(&ZozizFlowBehaviour::OnConfig);
}

void ZozizFlowBehaviour::OnConfig(const core::GameConfig& config) {
  loaded_->game = config;
  Log::Info("[ZozizFlowBehaviour] Game config loaded");
  try {
    CreateZoziz();
  } catch (...) {
    Fail();
  }
}

void ZozizFlowBehaviour::CreateZoziz() {
  const PlayerDataService& player = Services::Get<PlayerDataService>();
  const int32_t matchID = dataChannel_->Get(MATCH_ID, static_cast<int32_t>(Random().Index(INT32_MAX)));
  game_ = MakeOwned<GameFacade>(matchID, zozizDataID_, dataChannel_->Get(PLAYERS, {MakeLocalPlayer(player)}),
                                std::make_shared<BattleData>(std::move(*loaded_)), player.Data().Tags(),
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
  if (!IsAlive()) return;  // a handler left the battle in the middle of its update
  LogCurrentException(this, "running the match");
  Dispose();
  SendEvent(GAME_FAILED, {{FAILURE_TITLE, "battle_failed_title"}, {FAILURE_MESSAGE, "battle_failed_message"}});
}

void ZozizFlowBehaviour::Dispose() {
  const Owned<GameFacade> game = std::move(game_);
  if (!game) return;
  dataChannel_->Unset(GAME);
  game->Dispose();
}

}  // namespace game
