/*
 * Sets up one match and ties its parts together. The constructor picks the siege and its
 * variation, adds bots, builds the controller from the complete player list, and then starts the
 * players, the view and last the pacing. From then on Update drives controller, rate manager and
 * view in that order, and each observed frame reaches the view through OnFrameSimulated. Dispose
 * undoes these links and ends with the controller, whose model the view may read until then.
 */
#include "client/battle/runner/game_facade.h"

#include <algorithm>
#include <stdexcept>

#include "client/battle/bots/bot_player_controller.h"
#include "client/battle/runner/match_recorder.h"
#include "client/battle/runner/network_simulation_rate_manager.h"
#include "client/battle/view/game_view.h"
#include "client/player/names/dynamic_text_service.h"
#include "engine/app/app.h"
#include "master_data/battle.h"
#include "master_data/bot_generation.h"
#include "master_data/campaigns.h"
#include "simulation/sieges/zoziz.h"

namespace game {
namespace {

std::vector<core::ZozizPlayer> GetPlayerData(const PlayerControllerList& players) {
  std::vector<core::ZozizPlayer> records;
  for (const auto& player : players) records.push_back(player->PlayerData());
  return records;
}

}  // namespace

GameFacade::GameFacade(int32_t matchID, const std::string& zozizDataID, PlayerControllerList players,
                       std::shared_ptr<const BattleData> data, const std::vector<std::string>& customTags,
                       NetworkConnection* connection)
    : data_(std::move(data)),
      zozizData_(GetZozizData(data_->Data().campaigns, zozizDataID)),
      configuration_(std::make_unique<GameConfig>(data_->Data().game)),
      players_(std::move(players)),
      recorder_(std::make_unique<MatchRecorder>()),
      isLocal_(!connection) {
  for (const auto& player : players_) {
    if (!humanPlayer_) humanPlayer_ = dynamic_cast<HumanPlayerController*>(player.get());
  }
  if (!humanPlayer_) throw std::logic_error("[GameFacade] There is no human player in this match, thats unsupported!");

  // If zozizData_ is null, zoziz_ stays null too and the error names the ID that was passed in;
  // otherwise it names the one derived from the variation. Past the check below, both pointers can
  // be used.
  std::string zozizID = zozizDataID;
  if (zozizData_) {
    zozizVariation_ = GetMatchingZozizVariation(*zozizData_, customTags);
    zozizID = GetZozizID(*zozizData_, zozizVariation_);
    zoziz_ = GetZoziz(data_->Data().sieges, zozizID);
  }
  if (!zoziz_) throw std::runtime_error("[GameFacade] Unable to load siege with id: " + zozizID);

  AddBots(matchID);
  BuildController(matchID);
  try {
    // The destructor doesn't run for an object whose constructor throws, so a failure from here on
    // calls Dispose to unhook the handlers and stop the controller.
    controller_->ExecuteOnModel([this](GameModel& model) { StartPlayersAndView(model); });
    StartPacing(connection);
  } catch (...) {
    Dispose();
    throw;
  }
}

// Defined here because the header only forward-declares GameView and MatchRecorder, and deleting
// them needs the complete types.
GameFacade::~GameFacade() = default;

void GameFacade::AddBots(int32_t matchID) {
  const bool isRanked = IsPvp(data_->Data().campaigns, zozizData_->uid()).has_value();
  // GenerateBots gets copies of the given players' data, and its bots are appended, so the given
  // players stay at the front of the list.
  for (GeneratedBot& bot :
       BotGeneration::GenerateBots(matchID, GetMinimumPlayerCount(*zoziz_), Entities(), GetPlayerData(players_),
                                   data_->Data().game.botsettings(), isRanked)) {
    bot.Player.set_playername(Services::Get<DynamicTextService>().AutogenerateBotName(-1, -1));
    players_.push_back(std::make_shared<BotPlayerController>(std::move(bot.Player), bot.Difficulty, bot.UsePowers));
  }
}

void GameFacade::BuildController(int32_t matchID) {
  dtos::validation::MatchRecord match;
  match.set_matchid(matchID);
  match.set_zozizdataid(zozizData_->uid());
  match.set_zozizvariationid(zozizVariation_);
  for (const auto& player : players_) *match.add_players() = player->PlayerData();
  controller_ = std::make_unique<GameController>(data_->Build(match), App::Current().Global<GameControllerOptions>());
  // The recorder subscribes to the controller's event, so controller_ must exist by now.
  recorder_->StartRecording(*this);
  controller_->FrameSimulationFinished.Add<&GameFacade::OnFrameSimulated>(this);
}

void GameFacade::StartPlayersAndView(GameModel& model) {
  std::vector<IViewFaction*> factions;
  for (const auto& player : players_) {
    const PlayerFaction* faction = model.GetPlayerFaction(model.GetPlayerNumber(player->PlayerData().playerid()));
    player->StartGame(faction->Identifier(), faction->DeployArea, Entities(), *controller_);
    factions.push_back(player.get());
  }
  view_ = MakeOwned<GameView>(*configuration_, std::move(factions), humanPlayer_->FactionIdentifier(), *controller_,
                              Entities());
  // The controller observed its initial state in its own constructor, before OnFrameSimulated was
  // added, so that state is passed to the view by hand.
  view_->Sync(model, controller_->LastStateDelta());
  humanPlayer_->CommandRecorded.Add<&GameView::CommandFired>(view_.get());
}

void GameFacade::StartPacing(NetworkConnection* connection) {
  std::vector<ICommandRecorder*> recorders;
  for (const auto& player : players_) {
    // Players that aren't an ICommandRecorder are left out of the pacing.
    if (auto* recorder = dynamic_cast<ICommandRecorder*>(player.get())) recorders.push_back(recorder);
  }
  const int32_t delay = configuration_->Stored().inputframedelay();
  if (connection) {
    rateManager_ = std::make_unique<NetworkSimulationRateManager>(std::move(recorders), *controller_, delay,
                                                                  SIMULATION_BUFFER, *connection);
  } else {
    rateManager_ = std::make_unique<LocalSimulationRateManager>(std::move(recorders), *controller_, delay);
  }
}

const Entity& GameFacade::ObjectiveSet() const {
  return data_->Objectives().GetObjectiveSet(zozizData_->sobjectiveid());
}

const IReadOnlyEntitySet& GameFacade::Entities() const { return data_->Blueprints(); }

std::shared_ptr<const Entity> GameFacade::GetBlueprint(const std::string& id) const {
  const Entity* blueprint = Entities().Get(id);
  // The pointer shares ownership of data_ but points at the blueprint, so whoever holds it keeps
  // the whole BattleData alive.
  return blueprint ? std::shared_ptr<const Entity>(data_, blueprint) : nullptr;
}

IPlayerController* GameFacade::GetPlayerController(int32_t factionID) const {
  const auto found = std::ranges::find(players_, factionID, &IPlayerController::FactionIdentifier);
  return found == players_.end() ? nullptr : found->get();
}

void GameFacade::ChangeSimulation(const std::function<void(GameModel&)>& change) {
  if (!isLocal_) throw std::logic_error("[GameFacade] A match over the relay can't be changed");
  // Marked before the change runs, so one that fails halfway still counts. FinishFrame then
  // completes the current frame, because ExecuteOnModel alone could park the model in the middle
  // of it.
  wasChanged_ = true;
  controller_->FinishFrame();
  controller_->ExecuteOnModel(change);
}

void GameFacade::SetPaused(bool paused) {
  rateManager_->SetPause(paused);
  // Read back instead of copied from the argument, because a match over the relay doesn't pause.
  view_->Paused = rateManager_->Pause();
}

// Observing a finished frame first lets OnFrameSimulated sync the view before the view's own
// update. After a failed frame this throws on every call, because the controller keeps the error.
void GameFacade::Update() {
  // Each step calls handlers, which may end the match.
  if (!isDisposed_) controller_->Update();
  if (!isDisposed_) rateManager_->Update();
  if (!isDisposed_) view_->Update();
}

void GameFacade::OnFrameSimulated(GameModel& model, const ObjectStateBuffer& state) {
  if (view_) view_->Sync(model, state);
}

void GameFacade::Dispose() {
  // Set before anything else, so a second call, even from a handler during disposal, does nothing,
  // and Update skips its remaining steps.
  if (std::exchange(isDisposed_, true)) return;
  controller_->FrameSimulationFinished.Remove<&GameFacade::OnFrameSimulated>(this);
  humanPlayer_->CommandRecorded.Remove<&GameView::CommandFired>(view_.get());
  for (const auto& player : players_) player->Dispose();
  if (rateManager_) rateManager_->Dispose();
  // Before the controller, because an interpolator may still look at the model when it is disposed.
  if (view_) view_->Dispose();
  view_.reset();
  // The controller object itself is kept, so results such as GameResult can still be read.
  controller_->Dispose();
}

}  // namespace game
