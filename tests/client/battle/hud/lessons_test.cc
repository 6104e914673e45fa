#include "client/battle/hud/help/sequence_conditions.h"
#include "engine/graphics/camera.h"
#include "simulation/combat/health_component.h"
#include "simulation/combat/zoziz_engine_component.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/game_model.h"
#include "simulation/units/unit_tags.h"
#include "tests/client/battle/hud/played_siege.h"
#include "tests/client/seen_hints.h"

namespace game {
namespace {

struct PupilScreen {
  const char* Name;
  PixelSize Size;
  float Dpi;
};

constexpr PupilScreen MONITOR = {"monitor", {1280, 720}, 96};
constexpr PupilScreen SCREENS[] = {MONITOR, {"phone", {2400, 1080}, 400}, {"tablet", {1024, 768}, 132}};

/// A new player whose battles begin with lessons.
class Pupil : public PlayedSiege {
 public:
  explicit Pupil(const PupilScreen& screen = MONITOR, Draws drawing = Draws::Never)
      : PlayedSiege({.Size = screen.Size,
                     .Drawing = drawing,
                     .Setup = [dpi = screen.Dpi](AppOptions& options) { options.Screen.Dpi = dpi; }}),
        screen_(screen) {
    Client.Get<TutorialService>().TutorialsActive = true;
  }

  void TakePicture(const std::string& name) {
    Client.Use().TakePicture(fmt::format("lesson_{}_{}", name, screen_.Name));
  }

  /// Does what the hint shows, if it can be seen.
  void Follow(const std::string& hint) {
    Player.WaitFor(hint + "/Spot/Ring", 15);
    Player.Wait(1);
    if (App::Current().GetScreen().Processor()) {
      TakePicture(hint.substr(hint.rfind('/') + 1));
      EXPECT_GT(GetSeenShare(Client.Use(), Player.Find(hint + "/Spot/Line")), 0.8) << hint << " on a " << screen_.Name;
    }
    FollowHand(Player, hint);
    Player.WaitUntilGone(hint + "/Spot");
  }

  /// Counts what is left in the match.
  int Count(const std::function<bool(const Entity&)>& isMeant) {
    int count = 0;
    Game().Controller().ExecuteOnModel([&](GameModel& model) {
      for (const Entity* entity : model.Scene()->Members()) count += game::IsAlive(entity) && isMeant(*entity);
    });
    return count;
  }

 private:
  PupilScreen screen_;
};

TEST(LessonsTest, TheRaidersComeFirst) {
  Pupil pupil;
  pupil.Enter();
  pupil.Deploy("berserker");
  EXPECT_EQ(pupil.CardsLeft("berserker"), 1);
  EXPECT_EQ(pupil.TakeCommands(), "") << "only the raiders can be lifted";
  pupil.Follow("FirstSiege/Hint");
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

TEST(LessonsTest, WhoeverFollowsTheHandsHitsTheGateAndOpensTheWall) {
  for (const PupilScreen& screen : SCREENS) {
    Pupil pupil(screen, Draws::ForPictures);
    pupil.Enter("start_2");
    const auto countWalls = [&] {
      return pupil.Count([](const Entity& entity) {
        return entity.HasComponent<FortressPieceComponent>() && !IsQuantumGate(&entity);
      });
    };
    const int walls = countWalls();
    pupil.Follow("BombardHint");
    pupil.Player.WaitFor("AimHint/Spot/Ring");
    EXPECT_FALSE(pupil.Player.Sees("AimHelp/Hint/Ahead/Text")) << "the engine's own hint points elsewhere";
    pupil.Player.Tap(pupil.Player.Locate("AimHint/Spot/Ring"));  // the bombard stays selected
    pupil.Follow("AimHint");
    pupil.Player.WaitUntil(
        "the gate is hit",
        [&] {
          return pupil.Count([](const Entity& entity) {
            return IsQuantumGate(&entity) && GetHealth(&entity) < GetMaxHealth(&entity);
          }) > 0;
        },
        20);
    pupil.Follow("PowerHint");
    pupil.Follow("RamHint");
    pupil.Player.WaitUntil(
        "the wall is open", [&] { return countWalls() < walls; }, 40);
    pupil.TakePicture("wall_open");
  }
}

TEST(LessonsTest, AnAimBeforeItsHintCounts) {
  Pupil pupil;
  pupil.Enter("start_2");
  pupil.Player.WaitFor("BombardHint/Spot/Ring");
  const Vector2 bombard = pupil.Player.Locate("BombardHint/Spot/Ring");
  const Vector2 gate = Camera::Main()->WorldToScreenPoint({0, 0, 4}, true);
  pupil.Player.Drag(pupil.CardPoint("bombard"), bombard);
  pupil.Player.Drag(bombard, gate, 0.1);
  pupil.Player.WaitFor("PowerHint/Spot/Ring", 3);
}

TEST(LessonsTest, NoneWaitsForAnEngineThatHasFallenOrStayedAtHome) {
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

  Pupil other;
  other.FillArmy(0, "", {0, 1, 2, 3, 4, 5, 7});
  other.Load("start_2");
  other.Player.WaitFor("Timer");
  other.Player.WaitFor("PowerHint/Spot/Ring", 6);
}

TEST(LessonsTest, LookRightOnEveryScreen) {
  for (const PupilScreen& screen : SCREENS) {
    Pupil pupil(screen, Draws::ForPictures);
    pupil.Load();
    pupil.Player.WaitFor("Timer");
    pupil.Player.Wait(0.5);
    pupil.TakePicture("arrival");
    pupil.Enter();
    pupil.Player.Tap(pupil.CardPoint("raiders"));
    pupil.Player.Wait(0.5);
    pupil.TakePicture("card");
    EXPECT_GT(GetSeenShare(pupil.Client.Use(), pupil.Player.Find("unit_tooltip")), 0.8) << "the hint covers it";
    pupil.Player.Tap(Vector2(screen.Size) * Vector2(0.8f, 0.5f));
    pupil.Follow("FirstSiege/Hint");
  }
}

}  // namespace
}  // namespace game
