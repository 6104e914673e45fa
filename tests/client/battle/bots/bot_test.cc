#include <gmock/gmock.h>

#include <set>

#include "client/battle/bots/bot_player_controller.h"
#include "client/battle/runner/game_controller.h"
#include "master_data/battle.h"
#include "simulation/abilities/status_effects.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/game_input.h"
#include "simulation/match/player_faction.h"
#include "tests/project_folders.h"
#include "tests/simulation/match/duel.h"

namespace game {
namespace {

/// A bot in the north of a field with the real units. The south has a gate, and does nothing.
class BotField {
 public:
  template <class Command>
  struct Given {
    Fixed Time;
    Command Body;
  };

  BotField(std::initializer_list<const char*> army, Fixed difficulty, bool usePowers, int32_t seed = 1)
      : bot_(Duel::Player("north", army), difficulty, usePowers) {
    static const BattleData data(ReadGameDataSources(SourceFolder() / "content"));
    core::Zoziz map;
    *map.mutable_settings()->mutable_deploymentarea()->mutable_smaxangle() = ToStored(60);
    auto model = std::make_unique<GameModel>(seed, map, nullptr, std::vector{Duel::Player("a", {}), bot_.PlayerData()},
                                             data.Blueprints(), GameConfig(data.Data().game));
    model_ = model.get();
    Place("ground", 0, {});
    Gate = Place("gate", 0, {0, 0, -14});
    game_.emplace(std::move(model), GameControllerOptions{.HasThread = false, .TakesSnapshots = false});
    bot_.StartGame(1, Area(), model_->EntityLibrary(), *game_);
  }

  Entity* Gate;

  BotPlayerController& Bot() { return bot_; }
  const DeploymentArea& Area() const { return model_->GetPlayerFaction(1)->DeployArea; }
  uint64_t StateHash() const { return model_->StateHash(); }

  /// Spawns something that stays where it is.
  Entity* Place(const std::string& id, int32_t side, const Fixed3& position) {
    return model_->Scene()->Spawn(id, [&](Entity* entity) {
      SetPosition(entity, position);
      if (id != "ground") SetFaction(entity, model_->GetPlayerFaction(side));
      if (!IsMeleeUnit(entity) && !IsRangedUnit(entity)) return;
      auto* stun = entity->AddComponent<StunnedComponent>();
      *stun->MutableStored()->add_sduration() = ToStored(1000);
    });
  }

  void Play(Fixed until) {
    while (model_->CurrentTime() < until) {
      core::GameInputFrame input;
      Add(&input, bot_.FlushInputs());
      for (const auto& packed : GetPlayerInput(input, 1)->scommands()) {
        commands_.push_back({model_->CurrentTime(), *ReadCommand(packed)});
        EXPECT_EQ(FrameProgress(commands_.back().Body), 1);
      }
      game_->StartSimulateFrame(&input);
      game_->FinishFrame();
    }
  }

  template <class Command>
  std::vector<Given<Command>> Commands() const {
    std::vector<Given<Command>> found;
    for (const auto& [time, command] : commands_) {
      if (const auto* body = std::get_if<Command>(&command)) found.push_back({time, *body});
    }
    return found;
  }

  /// Where the unit or power was first deployed.
  std::optional<Fixed3> DeployPoint(const std::string& id) const {
    for (const auto& deploy : Commands<core::DeployCommand>()) {
      if (deploy.Body.sentity() == id) return ToFixed(deploy.Body.sposition());
    }
    return std::nullopt;
  }

 private:
  BotPlayerController bot_;
  GameModel* model_;
  std::optional<GameController> game_;
  std::vector<Given<GameCommand>> commands_;
};

auto IsBetween(double min, double max) { return testing::AllOf(testing::Ge(Fixed(min)), testing::Le(Fixed(max))); }

TEST(BotTest, DragsEachUnitInFromTheRim) {
  BotField field({"crossbowmen"}, 0, false);
  field.Play(3);
  const auto previews = field.Commands<core::PreviewDeployCommand>();
  const auto deploys = field.Commands<core::DeployCommand>();
  ASSERT_THAT(previews.size(), testing::AnyOf(5, 6));
  ASSERT_EQ(deploys.size(), 1);
  EXPECT_EQ(previews[0].Time, 1);
  EXPECT_EQ(deploys[0].Time, previews.back().Time + Fixed::One / 16);

  const Fixed3 point = ToFixed(deploys[0].Body.sposition());
  const Fixed3 rim = point.Normalized() * field.Area().MaxRadius;
  EXPECT_LT((ToFixed(previews[0].Body.sposition()) - rim).Magnitude(), Fixed(0.01));
  EXPECT_LT((ToFixed(previews.back().Body.sposition()) - point).Magnitude(), (rim - point).Magnitude() / 4);
}

TEST(BotTest, DeploysFasterTheHarderItIs) {
  BotField easy({"raiders"}, 0, false), hard({"raiders"}, 1, false);
  easy.Play(30);
  hard.Play(8);
  const auto slow = easy.Commands<core::DeployCommand>();
  const auto fast = hard.Commands<core::DeployCommand>();
  ASSERT_EQ(slow.size(), 2);
  ASSERT_EQ(fast.size(), 2);
  EXPECT_THAT(slow[1].Time - slow[0].Time, IsBetween(16.9, 25.7));
  EXPECT_LT(fast[0].Time, Fixed::Half);
  EXPECT_THAT(fast[1].Time - fast[0].Time, IsBetween(6, 6.6));  // the unit's cooldown is 6
}

TEST(BotTest, PutsMeleeUnitsTowardsTheirTargetAndEnginesFarBackAtTheSide) {
  std::set<int32_t> engineSides;
  for (int32_t seed = 1; seed <= 6; ++seed) {
    BotField field({"berserker", "judge", "bombard"}, 1, false, seed);
    field.Gate->Dispose();
    field.Place("gate", 0, {10, 0, 10});
    field.Play(32);
    const DeploymentArea& area = field.Area();
    const Fixed2 melee = field.DeployPoint("berserker").value().XZ();
    EXPECT_LT((melee - Fixed2(1, 1).Normalized() * area.MinRadius).Magnitude(), 4);
    EXPECT_TRUE(area.IsInDeployArea(field.DeployPoint("judge").value().XZ()));
    const Fixed2 engine = field.DeployPoint("bombard").value().XZ();
    EXPECT_TRUE(area.IsInDeployArea(engine));
    EXPECT_GT(engine.Magnitude(), Fixed::Lerp(area.MinRadius, area.MaxRadius, Fixed(0.66)));
    EXPECT_GT(Fixed::Abs(engine.X), engine.Y);
    engineSides.insert(Fixed::Sign(engine.X));
  }
  EXPECT_THAT(engineSides, testing::ElementsAre(-1, 1));
}

TEST(BotTest, WaitsWhileThereIsNothingToAttackAndStopsWhenDisposed) {
  BotField field({"raiders"}, 1, true);
  field.Gate->Dispose();
  field.Place("wall", 0, {});
  field.Play(5);
  EXPECT_FALSE(field.DeployPoint("raiders"));
  field.Place("gate", 0, {0, 0, -14});
  field.Play(6);
  field.Bot().Dispose();
  field.Play(20);
  EXPECT_EQ(field.Commands<core::DeployCommand>().size(), 1);
}

TEST(BotTest, AimsAtTheNearestOpponentAndAgainOnlyWhenItsShotsHitNothing) {
  BotField field({}, 1, false);
  field.Place("wall", 0, {10, 0, 20});
  Entity* near = field.Place("warden", 0, {0, 0, 5});
  field.Place("warden", 0, {0, 0, -20});
  field.Place("sling", 1, {0, 0, 30});
  field.Play(12);
  const auto starts = field.Commands<core::StartAimCommand>();
  const auto stops = field.Commands<core::StopAimCommand>();
  const auto aims = field.Commands<core::AimCommand>();
  ASSERT_EQ(starts.size(), 1);
  ASSERT_EQ(stops.size(), 1);
  EXPECT_EQ(starts[0].Time, 3);
  EXPECT_THAT(stops[0].Time, IsBetween(3.33, 3.5));
  EXPECT_EQ(aims.back().Time, stops[0].Time);
  EXPECT_EQ(ToFixed(aims.back().Body.starget()), GetAimTarget(near));

  near->Dispose();
  field.Play(20);
  EXPECT_EQ(ToFixed(field.Commands<core::AimCommand>().back().Body.starget()), GetAimTarget(field.Gate));
}

TEST(BotTest, CastsPowersOnHeroesFirstAndNeverOnBuildings) {
  BotField field({"pyromancer", "warden"}, 1, true);
  field.Play(4);
  EXPECT_FALSE(field.DeployPoint("firestorm") || field.DeployPoint("bastion"));  // no opposing unit yet
  field.Place("raiders", 0, {-10, 0, -30});
  field.Place("judge", 0, {0, 0, -30});
  field.Place("raiders", 0, {10, 0, -30});
  field.Place("wall", 0, {20, 0, -30});
  field.Play(6);
  EXPECT_EQ(field.DeployPoint("firestorm"), Fixed3(0, 0, -30));
  EXPECT_GT(field.DeployPoint("bastion").value().Z, 0);  // on its own hero
}

TEST(BotTest, AnEasyBotCastsLateAndOneWithoutPowersNever) {
  BotField easy({"pyromancer"}, 0, true), without({"pyromancer"}, 1, false);
  for (BotField* field : {&easy, &without}) {
    field->Place("warden", 0, {0, 0, -35});
    field->Play(15);
    EXPECT_FALSE(field->DeployPoint("firestorm"));
  }
  easy.Play(24);
  EXPECT_TRUE(easy.DeployPoint("firestorm"));
}

TEST(BotTest, PlaysTheSameWayWithTheSameSeed) {
  const auto play = [](int32_t seed) {
    BotField field({"berserker", "raiders", "crossbowmen", "bombard"}, Fixed(0.8), true, seed);
    field.Play(30);
    std::string commands;
    for (const auto& deploy : field.Commands<core::DeployCommand>()) commands += deploy.Body.SerializeAsString();
    return std::pair(commands, field.StateHash());
  };
  EXPECT_EQ(play(5), play(5));
  EXPECT_NE(play(5).first, play(6).first);
}

}  // namespace
}  // namespace game
