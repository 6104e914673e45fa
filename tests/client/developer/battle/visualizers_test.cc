#include "client/developer/battle/visualizers.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "client/app/watched_battle.h"
#include "client/toolkit/fixed_conversions.h"
#include "engine/autoplay/scripted_player.h"
#include "engine/effects/immediate_drawing.h"
#include "master_data/battle.h"
#include "tests/client/client_app.h"

namespace game {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::Each;

/// A battle between two gates.
class VisualizersTest : public testing::Test {
 protected:
  struct Batch {
    MeshData::Topology Connects;
    std::vector<Vector3> Positions;
    std::vector<Color32> Colors;
  };

  VisualizersTest() {
    app_->Global<GameControllerOptions>().HasThread = false;
    battle_ = MakeOwned<WatchedBattle>(std::make_shared<BattleData>(ReadGameData(BuildFolder() / "content")),
                                       WatchedBattleOptions{.Battle = "twin_gates", .HasBots = false});
    battle_->Spawn("raiders", true, {0, 0, -12});
    battle_->Spawn("fire_mine", true, MINE);
  }

  void Show(const std::string& name) {
    screen_ = battle_->Show("developer/visualizers.yaml");
    for (const char* overlay : {"Thoughts", "Colliders", "Navigation"}) {
      screen_->FindChild(overlay)->SetActive(name == overlay);
    }
    app_.Frames(32, 1.0 / 16);
  }

  /// What one drawn frame draws with all that is shown.
  std::vector<Batch> Draw(const std::string& picture) {
    std::vector<Batch> batches;
    const Owned<Object> listener = MakeOwned<Object>();
    ImmediateDrawing::Current().Drawn.Subscribe(listener.get(), [&](const DrawCall& call) {
      const MeshData& data = call.Geometry->Data();
      batches.push_back({data.Connects, data.Positions, data.Colors});
    });
    app_.TakePicture(picture);
    return batches;
  }

  static constexpr Fixed3 MINE{20, 0, -20};  // away from everything else

  ClientApp app_;
  Owned<WatchedBattle> battle_;
  Ref<SceneObject> screen_;
};

TEST_F(VisualizersTest, SayWhatUnitsDoAndWhereTheyWalk) {
  Show("Thoughts");
  const std::vector<Batch> batches = Draw("debug_thoughts");
  ASSERT_EQ(batches.size(), 1u);
  const std::vector<std::string> thoughts = ScriptedPlayer(*app_).ReadScreen();
  EXPECT_THAT(thoughts, AllOf(Contains("Move to Target"), Contains("Idle")));
  screen_->FindChild("Thoughts")->SetActive(false);
  app_.Frames(1);
  EXPECT_THAT(ScriptedPlayer(*app_).ReadScreen(), testing::IsEmpty());
  EXPECT_TRUE(Draw("").empty());

  screen_->FindChild("Thoughts")->SetActive(true);
  app_.Frames(1);
  EXPECT_THAT(ScriptedPlayer(*app_).ReadScreen(), Contains("Idle"));
  screen_->GetComponentInChildren<GameAIVisualizer>()->RegisterDataChannel(nullptr);  // as if the battle were over
  app_.Frames(1);
  EXPECT_THAT(ScriptedPlayer(*app_).ReadScreen(), testing::IsEmpty());
}

TEST_F(VisualizersTest, OutlineTheColliders) {
  Show("Colliders");
  const std::vector<Batch> batches = Draw("debug_colliders");
  ASSERT_EQ(batches.size(), 1u);
  EXPECT_EQ(batches[0].Connects, MeshData::Topology::Lines);
  EXPECT_THAT(batches[0].Colors, Each(Color32{0, 255, 0, 255}));
  const auto isAtTheMine = [](Vector3 point) { return glm::distance(point, ToVector3(MINE)) < 1; };
  EXPECT_EQ(std::ranges::count_if(batches[0].Positions, isAtTheMine), 3 * 24 * 2) << "a sphere of three circles";
}

TEST_F(VisualizersTest, PaintWallsAndPaths) {
  Show("Navigation");
  const std::vector<Batch> batches = Draw("debug_navigation");
  ASSERT_EQ(batches.size(), 1u);
  EXPECT_THAT(batches[0].Colors, AllOf(Contains(Color32{255, 0, 0, 51}), Contains(Color32{0, 0, 255, 255})));
  EXPECT_TRUE(std::ranges::all_of(batches[0].Positions, [](Vector3 point) { return point.y == 0; }));
}

}  // namespace
}  // namespace game
