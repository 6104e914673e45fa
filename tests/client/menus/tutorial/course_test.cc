#include "tests/client/menus/tutorial/novice.h"

namespace game {
namespace {

constexpr const char* CHAPTERS[] = {"first_siege", "upgrade", "combat_training", "story", "keys", "army"};

TEST(CourseTest, LeadsWhoeverFollowsItThroughTheWholeGame) {
  OnlineGame game(1, Newcomers::AreGuided);
  Novice novice(game, {.Drawing = Draws::ForPictures});
  novice.StepSeen = [&](const std::string& step) { novice.TakePicture("course_" + step); };
  for (const char* chapter : CHAPTERS) {
    novice.Learn(chapter);
    EXPECT_THAT(novice.Client.Use().TakeErrors(), testing::IsEmpty()) << chapter;
  }
}

}  // namespace
}  // namespace game
