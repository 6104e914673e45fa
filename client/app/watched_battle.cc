/*
 * Builds a match from its options and runs it with the app's frames. The local player "Blue" is a
 * human controller, and with HasBots an autopilot beside it decides its moves, which Give() passes
 * on as that player's commands. The templates that Show() adds receive the match through the
 * shared data channel. Update() then advances the game on each UpdateEvent.
 */
#include "client/app/watched_battle.h"

#include <stdexcept>
#include <utility>

#include "client/flow/screen_parts.h"
#include "engine/app/app.h"
#include "engine/app/engine_callback_service.h"
#include "engine/app/services.h"
#include "engine/scene/instantiate.h"
#include "master_data/battle.h"
#include "master_data/campaigns.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/faction_member_component.h"
#include "simulation/match/game_model.h"

namespace game {

namespace {

// Used for the opponent and the autopilot alike.
constexpr Fixed BOT_DIFFICULTY = Fixed::Half;

// Accepts the id of a battle or of its map, but returns the battle's uid in both cases. If several
// battles share the map, the first one wins.
std::string FindBattle(const core::CampaignLibrary& campaigns, const std::string& name) {
  for (const core::ZozizData* battle : GetSieges(campaigns)) {
    if (battle->uid() == name || battle->szozizid() == name) return battle->uid();
  }
  throw std::invalid_argument("[WatchedBattle] There is no battle or map " + name);
}

core::ZozizPlayer MakeWatchedPlayer(const std::string& id, const std::vector<std::string>& army, int32_t level) {
  core::ZozizPlayer player;
  player.set_playerid(id);
  player.set_playername(id);
  for (const std::string& unitId : army) {
    core::PlayableUnit* unit = player.mutable_army()->add_units();
    unit->set_id(unitId);
    unit->set_level(level);
  }
  return player;
}

}  // namespace

WatchedBattle::WatchedBattle(std::shared_ptr<const BattleData> data, const WatchedBattleOptions& options)
    : level_(options.Level) {
  // Used twice: for the human controller, and for the autopilot, which thus plays with the same
  // army.
  const core::ZozizPlayer local = MakeWatchedPlayer("Blue", options.Army, options.Level);
  PlayerControllerList players = {std::make_shared<HumanPlayerController>(local)};
  if (!options.OpposingArmy.empty()) {
    const core::ZozizPlayer opponent = MakeWatchedPlayer("Red", options.OpposingArmy, options.Level);
    players.push_back(std::make_shared<BotPlayerController>(opponent, BOT_DIFFICULTY, true, options.ShowsPreviews));
  }
  // Has to be done before `data` is moved into the game.
  const std::string battle = FindBattle(data->Data().campaigns, options.Battle);
  game_ = MakeOwned<GameFacade>(options.Seed, battle, std::move(players), std::move(data));

  if (options.HasBots) {
    HumanPlayerController& human = game_->HumanPlayer();
    autopilot_ = std::make_unique<BotPlayerController>(local, BOT_DIFFICULTY, true, options.ShowsPreviews);
    // The autopilot isn't among the players given to the game, so it is started here by hand, with
    // the human player's faction and area.
    autopilot_->StartGame(human.FactionIdentifier(), human.DeployArea(), game_->Entities(), game_->Controller());
    autopilot_->CommandRecorded.Add<&WatchedBattle::Give>(this);
  } else {
    // Goes through the game's own list, because `players` has been moved away and the game may
    // have chosen a bot itself.
    for (const auto& player : game_->PlayerControllers()) player->Dispose();
  }

  // The match is in the channel before the first template is registered with it, and it is
  // unpaused only once the scene stands. The subscription comes last, when everything that
  // Update() needs exists.
  channel_->Set(GAME, game_.get());
  scene_ = Show(SCENE);
  game_->SetPaused(false);
  Services::Get<EngineCallbackService>().UpdateEvent.Subscribe<&WatchedBattle::Update>(this);
}

WatchedBattle::~WatchedBattle() {
  // The objects go first, since their parts were given a plain pointer to the game. One that is
  // already gone is skipped. The autopilot follows, as it was started with the game's entities,
  // and the game itself is last.
  for (const Ref<SceneObject>& shown : shown_) {
    if (shown) shown->DestroyImmediate();
  }
  if (autopilot_) autopilot_->Dispose();
  game_->Dispose();
}

Ref<SceneObject> WatchedBattle::Show(const std::string& name) {
  const Ref<SceneObject> original = App::Current().GetAssets().Load<SceneObject>(name);
  if (!original) throw std::invalid_argument("[WatchedBattle] There is no template " + name);
  const Ref<SceneObject> shown = shown_.emplace_back(Instantiate(*original));
  // Inactive parts are included, so that those which are activated later have the match too.
  for (const auto& part : shown->GetComponentsInChildren<IDataInteractor>(Inactive::Include)) {
    if (part) part->RegisterDataChannel(channel_);
  }
  return shown;
}

// The id is set by the inner callback, while the entity is being spawned. The two players'
// factions are 0 and 1, so `1 - own` is the opponent: 1 for 0, and 0 for 1. The entity gets the
// level of the options, like the armies.
std::string WatchedBattle::Spawn(const std::string& blueprint, bool isOwn, const Fixed3& position) const {
  const int32_t own = game_->HumanPlayer().FactionIdentifier();
  std::string id;
  game_->ChangeSimulation([&](GameModel& model) {
    model.Scene()->Spawn(blueprint, [&](Entity* entity) {
      id = entity->UID();
      SetPosition(entity, position);
      SetRuntimeLevel(entity, level_);
      // Without a second player, it joins the map's defenders.
      Faction* faction = model.FactionManager()->GetFaction(isOwn ? own : 1 - own);
      if (!faction) faction = model.FactionManager()->GetFaction(FactionMemberComponent::NEUTRAL_FACTION_ID);
      SetFaction(entity, faction);
    });
  });
  return id;
}

// Called only through the autopilot's event, so autopilot_ is set. The command is recorded again
// with the human player, because that is the controller which belongs to the match.
void WatchedBattle::Give(const GameCommand& command) {
  autopilot_->FlushInputs();
  game_->HumanPlayer().RecordCommand(command);
}

void WatchedBattle::Update() { game_->Update(); }

}  // namespace game
