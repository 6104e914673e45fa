#include "client/battle/hud/help/sequence_conditions.h"
#include "engine/graphics/camera.h"
#include "simulation/combat/health_component.h"
#include "simulation/combat/zoziz_engine_component.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/game_model.h"
#include "tests/client/battle/hud/played_siege.h"

namespace game {
namespace {

/// A new player whose battles begin with lessons.
class Pupil : public PlayedSiege {
 public:
  explicit Pupil(PixelSize size = {1280, 720}, Draws drawing = Draws::Never)
      : PlayedSiege({.Size = size, .Drawing = drawing}) {
    Client.Get<TutorialService>().TutorialsActive = true;
  }

  void TakePicture(const std::string& name) {
    const PixelSize size = CurrentScreen().Size();
    Client.Use().TakePicture(fmt::format("lesson_{}_{}x{}", name, size.x, size.y));
  }
};

TEST(LessonsTest, TheRaidersComeFirst) {
  Pupil pupil;
  pupil.Enter();
  pupil.Deploy("berserker");
  EXPECT_EQ(pupil.CardsLeft("berserker"), 1);
  EXPECT_EQ(pupil.TakeCommands(), "") << "only the raiders can be lifted";
  pupil.Player.Drag(pupil.CardPoint("raiders"), "FirstSiege/Spot/Ring");
  pupil.Player.WaitUntilGone("FirstSiege/Spot");
  EXPECT_EQ(pupil.CardsLeft("raiders"), 3);
  pupil.WaitForRecharge();
  pupil.Deploy("berserker");
  EXPECT_EQ(pupil.CardsLeft("berserker"), 0);
}

TEST(LessonsTest, BeginWithAFlightFromTheEnemysGate) {
  Pupil pupil;
  pupil.Load();
  pupil.Player.WaitFor("Timer");
  const Vector3 start = Camera::Main()->GetTransform().Position();
  pupil.Player.Wait(3.5);
  EXPECT_GT(glm::distance(start, Camera::Main()->GetTransform().Position()), 20);
}

TEST(LessonsTest, TheBombardIsPlacedAndAimedAndThenFireFalls) {
  Pupil pupil({1280, 720}, Draws::ForPictures);
  pupil.Enter("start_2");
  pupil.Player.Wait(1);
  pupil.TakePicture("bombard");
  pupil.Player.Drag(pupil.CardPoint("bombard"), "BombardHint/Spot/Ring");
  pupil.Player.WaitFor("AimHint/Spot/Ring");
  pupil.Player.Wait(3);
  pupil.TakePicture("aim");
  EXPECT_FALSE(pupil.Player.Sees("PowerHint/Spot"));
  EXPECT_FALSE(pupil.Player.Sees("AimHelp/Hint/Ahead/Text")) << "the engine's own hint points elsewhere";
  while (!pupil.Player.Sees("PowerHint/Spot/Ring")) ASSERT_TRUE(pupil.Siege.PlayOneMove());
  pupil.Player.Wait(0.7);
  pupil.TakePicture("power");
  pupil.Player.Drag(pupil.CardPoint("firestorm"), "PowerHint/Spot/Ring");
  pupil.Player.WaitUntilGone("PowerHint/Spot");
}

TEST(LessonsTest, TheDragThatTheHandShowsHitsTheGate) {
  Pupil pupil;
  pupil.Enter("start_2");
  pupil.Player.WaitFor("BombardHint/Spot/Ring");
  const auto bombard = pupil.Player.Locate("BombardHint/Spot/Ring");
  pupil.Player.Drag(pupil.CardPoint("bombard"), bombard);
  pupil.Player.WaitFor("AimHint/Spot/Ring");
  pupil.Player.Wait(1);
  const auto gate = pupil.Player.Locate("AimHint/Spot/Ring");
  pupil.Player.Tap(gate);  // the bombard stays selected
  pupil.Player.Drag(bombard, gate);
  pupil.Player.WaitFor("PowerHint/Spot/Ring");
  const auto hasLostHealth = [&] {
    bool isHit = false;
    pupil.Game().Controller().ExecuteOnModel([&](GameModel& model) {
      for (const Entity* entity : model.Scene()->Members()) {
        isHit |= IsQuantumGate(entity) && GetHealth(entity) < GetMaxHealth(entity);
      }
    });
    return isHit;
  };
  pupil.Player.WaitUntil("the gate is hit", hasLostHealth, 20);
}

TEST(LessonsTest, NoneWaitsForAnEngineThatHasFallen) {
  Pupil pupil;
  pupil.Enter("start_2");
  pupil.Player.Drag(pupil.CardPoint("bombard"), "BombardHint/Spot/Ring");
  pupil.Player.WaitFor("AimHint/Spot/Ring");
  pupil.Player.Wait(1);
  pupil.Game().Controller().FinishFrame();
  pupil.Game().Controller().ExecuteOnModel([](GameModel& model) {
    for (const Entity* entity : model.Scene()->Members()) {
      if (entity->HasComponent<ZozizEngineComponent>()) entity->TryGetComponent<HealthComponent>()->Kill();
    }
  });
  pupil.Player.WaitFor("PowerHint/Spot/Ring", AimUnitSequenceCondition::SECONDS_WITHOUT_ENGINE + 3);
}

TEST(LessonsTest, LookRightOnEveryScreen) {
  for (const PixelSize size : {PixelSize(1280, 720), {1680, 720}, {960, 720}}) {
    Pupil pupil(size, Draws::ForPictures);
    pupil.Load();
    pupil.Player.WaitFor("Timer");
    pupil.Player.Wait(0.5);
    pupil.TakePicture("arrival");
    pupil.Enter();
    pupil.Player.Wait(0.7);
    pupil.TakePicture("drag");
  }
}

}  // namespace
}  // namespace game
