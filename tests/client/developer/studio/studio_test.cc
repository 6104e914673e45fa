#include <gmock/gmock.h>

#include "client/developer/unused/trace_engine_events.h"
#include "engine/animation/clip_player.h"
#include "engine/autoplay/scripted_player.h"
#include "engine/scene/transform.h"
#include "tests/client/client_app.h"

namespace game {
namespace {

/// One of the scenes that show_scene opens.
class StudioTest : public testing::Test {
 protected:
  void Open(const std::string& scene) {
    CurrentScene().LoadScene(scene);
    app_.Frames(2);
  }
  static Ref<SceneObject> Find(const std::string& name) {
    for (SceneObject* root : CurrentScene().Roots()) {
      if (root->Name() == name) return root;
    }
    return nullptr;
  }

  ClientApp app_;
  ScriptedPlayer player_{*app_};
};

TEST_F(StudioTest, TheInspectorShowsEveryModelInARing) {
  Open("developer/model_inspector.yaml");
  const Ref<SceneObject> turntable = Find("World")->FindChild("Turntable");
  const auto shown = [&] { return turntable->Children().at(0)->Name(); };
  const std::string first = shown();
  player_.Tap(OnScreen::Text("Previous"));
  EXPECT_EQ(shown(), "wolf");
  player_.Tap(OnScreen::Text("Next"));
  EXPECT_EQ(shown(), first);

  const auto angle = [&] { return turntable->GetTransform().LocalEulerAngles().y; };
  const float before = angle();
  player_.Wait(1);
  EXPECT_NEAR(angle() - before, 20, 1);
  player_.Press(Vector2(600, 500));
  const float held = angle();
  player_.Wait(1);
  EXPECT_EQ(angle(), held);
  player_.MoveTo(Vector2(700, 500));
  EXPECT_GT(std::abs(angle() - held), 10);
}

TEST_F(StudioTest, TheTunerSetsTheSpeedOfTheWalkingUnit) {
  Open("developer/move_speed.yaml");
  const Ref<SceneObject> walk = Find("Walk");
  player_.Tap("Slider");
  EXPECT_NEAR(walk->GetComponentInChildren<ClipPlayer>()->FindState("move")->Speed, 2, 0.1);
  EXPECT_THAT(player_.ReadScreen(), testing::IsSupersetOf({"Speed of the clip", "2.00", "For each m/s", "0.667"}));
  const float start = walk->GetTransform().Position().z;
  player_.Wait(10 / 3.0);  // once along the track
  EXPECT_NEAR(walk->GetTransform().Position().z, start, 0.2);
  app_.TakePicture("studio_move_speed");
}

TEST_F(StudioTest, ATraceShowsTheOrderOfTheEnginesCalls) {
  std::vector<std::string> calls;
  app_->LogReceived.Subscribe(
      &app_, [&](LogType, const std::string& line) { calls.push_back(line.substr(0, line.find(' '))); });
  SceneObject::Create("Trace")->AddComponent<TraceEngineEvents>();
  app_.Frames(1);
  app_->LogReceived.UnsubscribeAll(&app_);
  EXPECT_THAT(calls,
              testing::ElementsAre("created", "enabled", "started", "frame", "routine", "late_frame", "end_of_frame"));
}

}  // namespace
}  // namespace game
