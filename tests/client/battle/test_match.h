#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "client/battle/runner/game_facade.h"
#include "client/battle/view/faction_interpolator.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/interpolator_types.h"
#include "client/battle/view/transform_interpolator.h"
#include "client/flow/screen_parts.h"
#include "engine/app/engine_callback_service.h"
#include "master_data/battle.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/math/stored_fixed.h"
#include "tests/client/client_app.h"

// A match with the game's own units inside a test's client, without the flow.
//
//     ClientApp app;
//     TestMatch match(app);
//     const std::string id = match.Spawn("raiders", 0, {0, 0, -10});
//     match.Play(1);
//     EXPECT_TRUE(IsAlive(match.Item(id)));

namespace game {

/// Later matches of the current `App` get only anchors and factions, and so need no graphics.
inline void ShowNoGraphics() {
  InterpolatorTypes& types = App::Current().Global<InterpolatorTypes>();
  types.Clear();
  types.Add<TransformInterpolator>();
  types.Add<FactionInterpolator>();
}

/// With the data that the flow gives to a screen.
inline Ref<SceneObject> SpawnAsScreen(TestApp& app, const std::string& name,
                                      const std::shared_ptr<DataChannel>& channel) {
  const Ref<SceneObject> screen = app.Spawn(name);
  for (const auto& part : screen->GetComponentsInChildren<IDataInteractor>(Inactive::Include)) {
    part->RegisterDataChannel(channel);
  }
  return screen;
}

inline core::ZozizPlayer MakeTestPlayer(const std::string& id, const std::vector<std::string>& army) {
  core::ZozizPlayer player;
  player.set_playerid(id);
  for (const std::string& unitId : army) {
    core::PlayableUnit* unit = player.mutable_army()->add_units();
    unit->set_id(unitId);
    unit->set_level(1);
  }
  return player;
}

/// `CommandAt<core::DeployCommand>("raiders", {0, 0, -30})`
template <class Command>
Command CommandAt(const std::string& entityId, const Fixed3& position, Fixed progress = 0) {
  Command command;
  command.set_sentity(entityId);
  *command.mutable_stime() = ToStored(progress);
  if constexpr (requires { command.mutable_sposition(); }) *command.mutable_sposition() = ToStored(position);
  if constexpr (requires { command.mutable_starget(); }) *command.mutable_starget() = ToStored(position);
  return command;
}

struct TestMatchOptions {
  /// The `uID` of a battle in the campaigns; bots take its free seats. The default is bare ground without objectives,
  /// where the local player is faction 0 in the south, and the test also plays the opponent.
  std::string Battle = "test_field";
  std::vector<std::string> Army = {"raiders", "crossbowmen", "trebuchet", "warden"};
  int32_t Seed = 1;
  /// Without a thread, a test goes the same way in every run.
  bool HasThread = false;
  NetworkConnection* Relay = nullptr;
  std::function<void(GameData&)> EditData = {};
};

/// It runs from its construction on, and is updated in every frame of the client.
class TestMatch : public Object {
 public:
  explicit TestMatch(TestApp& app, const TestMatchOptions& options = {}) : app_(app) {
    app->Global<GameControllerOptions>().HasThread = options.HasThread;
    GameData data = ReadGameData(BuildFolder() / "content");
    AddField(&data);
    if (options.EditData) options.EditData(data);
    Data = std::make_shared<BattleData>(std::move(data));

    PlayerControllerList players = {std::make_shared<HumanPlayerController>(MakeTestPlayer("a", options.Army))};
    if (options.Battle == "test_field") {
      const core::ZozizPlayer other = MakeTestPlayer("b", options.Army);
      players.push_back(std::make_shared<RemotePlayerController>(other));
      if (!options.Relay) players.back() = Opponent = std::make_shared<HumanPlayerController>(other);
    }
    game_ =
        MakeOwned<GameFacade>(options.Seed, options.Battle, players, Data, std::vector<std::string>(), options.Relay);
    game_->SetPaused(false);
    Services::Get<EngineCallbackService>().UpdateEvent.Subscribe(this, [this] { game_->Update(); });
  }
  ~TestMatch() override { game_->Dispose(); }

  std::shared_ptr<const BattleData> Data;
  /// On the default field.
  std::shared_ptr<HumanPlayerController> Opponent;

  GameFacade& Game() const { return *game_; }
  GameView& View() const { return game_->View(); }
  /// Throws if the view doesn't know the entity.
  GameViewItem& Item(const std::string& id) const { return *Ref<GameViewItem>(View().GetViewItem(id)); }

  void Play(double seconds, int framesPerSecond = 64) const {
    app_.Frames(static_cast<int>(std::lround(seconds * framesPerSecond)), 1.0 / framesPerSecond);
  }
  /// A command of the local player.
  void Give(const GameCommand& command) const { game_->HumanPlayer().RecordCommand(command); }

  /// Changes the simulation between two frames. The view learns of it with the next.
  void Change(const std::function<void(GameModel&)>& change) const {
    game_->Controller().FinishFrame();
    game_->Controller().ExecuteOnModel(change);
  }
  /// One entity, not a squad. Returns its id.
  std::string Spawn(const std::string& blueprint, int32_t faction, const Fixed3& position) const {
    std::string id;
    Change([&](GameModel& model) {
      model.Scene()->Spawn(blueprint, [&](Entity* entity) {
        id = entity->UID();
        SetPosition(entity, position);
        SetRuntimeLevel(entity, 1);
        SetFaction(entity, model.GetPlayerFaction(faction));
      });
    });
    return id;
  }

 private:
  static void AddField(GameData* data) {
    core::Zoziz* map = data->sieges.add_ssieges();
    map->set_uid("test_field");
    *map->mutable_settings()->mutable_deploymentarea()->mutable_smaxangle() = ToStored(60);
    core::Entity* ground = map->add_entitydata();
    ground->set_uid("field");
    core::InstanceComponent instance;
    instance.set_sblueprint("ground");
    AnyUtils::Set(ground->add_scomponents(), instance);
    data->objectives.add_objectivesets()->set_uid("test_field");
    core::ZozizData* battle = data->campaigns.add_pvparenas()->add_sieges();
    battle->set_uid("test_field");
    battle->set_szozizid("test_field");
    battle->set_sobjectiveid("test_field");
  }

  TestApp& app_;
  Owned<GameFacade> game_;
};

}  // namespace game
