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
  pupil.Player.Drag(pupil.CardPoint("raiders"), Vector2(640, 600));
  EXPECT_EQ(pupil.CardsLeft("raiders"), 4) << "they fly back from a place that wasn't meant";

  pupil.Player.Drag(pupil.CardPoint("raiders"), "FirstSiege/Spot/Ring");
  pupil.Player.WaitUntilGone("FirstSiege/Spot");
  EXPECT_EQ(pupil.CardsLeft("raiders"), 3);
  pupil.WaitForRecharge();
  pupil.Deploy("berserker");
  EXPECT_EQ(pupil.CardsLeft("berserker"), 0);
}

TEST(LessonsTest, LooksRightOnEveryScreen) {
  for (const PixelSize size : {PixelSize(1280, 720), {1680, 720}, {960, 720}}) {
    Pupil pupil(size, Draws::ForPictures);
    pupil.Load();
    pupil.Player.WaitFor("FirstSiege");
    pupil.Player.Wait(0.4);
    pupil.TakePicture("arrival");
    pupil.Enter();
    pupil.Player.Wait(1);
    pupil.TakePicture("drag");
  }
}

}  // namespace
}  // namespace game
