#include <functional>
#include <random>

#include "client/battle/input/button_input_module.h"
#include "client/battle/input/world_marker.h"
#include "client/battle/previews/trajectory_visualizer.h"
#include "client/battle/view/game_view_extensions.h"
#include "engine/canvas/screen_points.h"
#include "engine/graphics/screen_utils.h"
#include "tests/client/battle/input/touched_match.h"

namespace game {

namespace {

using testing::IsEmpty;

constexpr Fixed3 ENGINE_PLACE{0, 0, -28};

/// A started match with one trebuchet, whose range is 12 to 64.
class Gunner : public TouchedMatch {
 public:
  explicit Gunner(AssetFiles assets = {}) : TouchedMatch({}, assets), Group(AddEngine("trebuchet", ENGINE_PLACE)) {
    World->OnGameStart();
  }

  AimGroupInterpolator& Group;

  void Select() { Match.View().SelectItem(&Group.ViewItem()); }
  void BeginAim() {
    Select();
    Player.Press(OnScreenAt({0, 0, -15}));
    Player.MoveTo(OnScreenAt({5, 0, -10}), 0.1);
  }
  /// As the simulation sees it, once the input's delay has passed.
  bool IsFiring() {
    Play(0.5);
    return Group.Component()->Fireing();
  }
  void Post(const TouchEvent& touch) {
    Input::Current().Post(touch);
    Play(FRAME);
  }
};

TEST(AimInput, AimsOneCentimetreBeyondTheFingerAndWithinTheRange) {
  Gunner app;
  const Vector3 engine = ToVector3(ENGINE_PLACE);
  const auto aim = [&](Vector2 finger) {
    app.Select();
    app.Player.Drag(Vector2(900, 300), finger, 0.1);
    EXPECT_EQ(app.TakeAimCommands(), "SAE");
    EXPECT_FALSE(app.Match.View().SelectedItem());
    app.Select();
    app.Match.View().DeselectItem();
    EXPECT_FALSE(app.Match.View().SelectedItem());
    return app.LastAim;
  };

  const Vector2 finger = app.OnScreenAt({8, 0, -12});
  const Vector2 beyond = glm::normalize(finger - app.OnScreenAt(engine)) * ScreenUtils::CentimeterToPixels(1);
  EXPECT_LT(glm::distance(app.OnScreenAt(aim(finger)), finger + beyond), 0.5f);
  EXPECT_TRUE(app.IsFiring());
  EXPECT_LT(glm::distance(ToVector3(*app.Group.Component()->DesiredTarget()), app.LastAim), 0.01f);

  EXPECT_NEAR(glm::distance(aim(app.OnScreenAt(engine) - Vector2(0, 5)), engine), 12, 0.01);
  EXPECT_NEAR(glm::distance(aim({1100, 715}), engine), 64, 0.01);
  EXPECT_EQ(app.Rig->Angle(), 0);
}

TEST(AimInput, TheTrajectoryFollowsInTheSameFrame) {
  Gunner app;
  app.BeginAim();
  app.Post({0, TouchPhase::Moved, app.OnScreenAt({-9, 0, -5})});
  app.TakeAimCommands();
  const auto shown = GetEntitySceneObject(app.Group.Members().at(0)->ViewItem())->GetComponent<TrajectoryVisualizer>();
  EXPECT_LT(app.LastAim.x, -9);
  EXPECT_EQ(ToVector3(shown->Shown().AimTarget.value()), app.LastAim);
  EXPECT_LT(shown->Shown().Velocity.X, 0);
}

TEST(AimInput, TheSkyIsNeverAimedAt) {
  Gunner app;
  app.Rig->Camera()->GetTransform().SetLocalEulerAngles({-40, 0, 0});
  app.Select();
  app.Player.Drag(Vector2(600, 700), Vector2(650, 690), 0.1);
  EXPECT_EQ(app.TakeAimCommands(), "");

  app.Player.Press(Vector2(600, 20));
  app.Player.MoveTo(Vector2(700, 30), 0.1);
  EXPECT_EQ(app.TakeAimCommands(), "SA");
  const Vector3 lastOnGround = app.LastAim;
  app.Post({0, TouchPhase::Moved, {700, 700}});
  app.Post({0, TouchPhase::Ended, {700, 700}});
  EXPECT_EQ(app.TakeAimCommands(), "AE");
  EXPECT_EQ(app.LastAim, lastOnGround);
}

TEST(AimInput, AnInterruptedAimEndsWhereItWas) {
  const std::pair<const char*, std::function<void(Gunner&)>> interruptions[] = {
      {"the system takes the finger",
       [](Gunner& app) {
         app.Post({0, TouchPhase::Cancelled, {0, 0}});
       }},
      {"the pause menu opens", [](Gunner& app) { app.World->BecameNonInteractive(); }},
      {"the HUD is hidden", [](Gunner& app) { app.World->SetEnabled(false); }},
      {"another engine's card is dragged",
       [](Gunner& app) {
         app.Preview("trebuchet", {15, 0, -28});
       }},
      {"the HUD goes", [](Gunner& app) { app.Screen->DestroyImmediate(); }}};
  Gunner app;
  for (const auto& [what, interrupt] : interruptions) {
    SCOPED_TRACE(what);
    app.BeginAim();
    EXPECT_EQ(app.TakeAimCommands(), "SA");
    EXPECT_FALSE(app.IsFiring());
    interrupt(app);
    app.Player.MoveTo(Vector2(200, 500), 0.1);
    const GameViewItem* selected = app.Match.View().SelectedItem();
    app.Player.Release();

    EXPECT_EQ(app.TakeAimCommands(), "E");
    EXPECT_EQ(app.Match.View().SelectedItem(), selected) << "the release was taken for a tap";
    EXPECT_TRUE(app.IsFiring());
    EXPECT_EQ(app.Rig->Angle(), 0);
    app.Cancel("trebuchet");
    if (app.World) app.World->SetEnabled(true);
  }
}

TEST(AimInput, SurvivesTheEndOfItsGroupAndOfTheMatch) {
  Gunner app;
  app.BeginAim();
  app.Match.Change(
      [&](GameModel& model) { model.ActiveEntities()->Get(app.Group.Component()->MemberIDs()[0])->Dispose(); });
  app.Play(0.5);
  app.TakeAimCommands();
  app.Player.MoveTo(Vector2(200, 500), 0.1);
  app.Player.Release();
  EXPECT_EQ(app.TakeAimCommands(), "");
  EXPECT_FALSE(app.Match.View().SelectedItem());

  app.Match.View().SelectItem(&app.AddEngine("ballista", ENGINE_PLACE).ViewItem());
  app.Player.Press(Vector2(600, 300));
  app.Player.MoveTo(Vector2(700, 400), 0.1);
  EXPECT_EQ(app.TakeAimCommands(), "SA");
  Services::Get<EngineCallbackService>().UpdateEvent.UnsubscribeAll(&app.Match);
  app.Match.Game().Dispose();
  app.Match.Game().HumanPlayer().FlushInputs();
  app.Player.MoveTo(Vector2(200, 500), 0.1);
  app.Player.Release();
  app.Player.Tap(Vector2(200, 500));
  EXPECT_EQ(app.Match.Game().HumanPlayer().FlushInputs().scommands_size(), 0);
}

TEST(AimInput, OtherFingersTurnTheCameraAndTheAimStaysUnderItsOwn) {
  Gunner app;
  app.BeginAim();
  app.TakeAimCommands();
  const Vector3 before = app.LastAim;
  Transform& camera = Camera::Main()->GetTransform();
  camera.SetLocalPosition(camera.LocalPosition() + Vector3(0.3f, 0, 0));  // as an explosion shakes it
  app.Player.Tap(Vector2(1000, 500));
  EXPECT_EQ(app.TakeAimCommands(), "");
  app.Player.Drag(Vector2(1000, 500), Vector2(800, 500), 0.1);
  app.Play(1);
  EXPECT_EQ(app.TakeAimCommands(), "A");
  EXPECT_TRUE(app.Group.Selected());
  EXPECT_NE(app.Rig->Angle(), 0);

  const Vector3 shown = app.LastAim;
  EXPECT_GT(glm::distance(shown, before), 1);
  app.Player.Release();
  EXPECT_EQ(app.TakeAimCommands(), "AE");
  EXPECT_LT(glm::distance(app.LastAim, shown), 0.01f) << "it fires where the trajectory ended";
}

TEST(AimInput, ValidatorsInsistOnTheMarkedPlace) {
  Gunner app({{"lesson.yaml", R"(
use: battle/aiming/world_input.yaml
/Marker: {RectTransform: {}, WorldMarker: {worldPosition: [6, 0, 0]}}
/Near: {PositionAimValidator: {worldInputModule: .., targetPosition: Marker, distanceThreshold: 3}}
/Towards: {active: false, PositionAimValidator: {worldInputModule: .., targetPosition: Marker, type: Angle}})"}});
  app.World->Owner().DestroyImmediate();
  const Ref<SceneObject> lesson = app.Show("lesson.yaml", app.Screen.Get());
  lesson->GetComponent<WorldInputModule>()->OnGameStart();
  app.Play(0.1);
  const auto aimAt = [&](Vector3 point) {
    const Vector2 wanted = app.OnScreenAt(point);
    const Vector2 back = glm::normalize(app.OnScreenAt(ToVector3(ENGINE_PLACE)) - wanted);
    app.Select();
    app.Player.Drag(Vector2(900, 200), wanted + back * ScreenUtils::CentimeterToPixels(1), 0.1);
    return app.TakeAimCommands();
  };

  EXPECT_EQ(aimAt({6, 0, 3.2f}), "SA");
  EXPECT_TRUE(app.Group.Selected());
  EXPECT_EQ(aimAt({6, 0, 2.8f}), "SAE");
  EXPECT_EQ(app.LastAim, Vector3(6, 0, 0));

  lesson->FindChild("Near")->SetActive(false);
  lesson->FindChild("Towards")->SetActive(true);
  EXPECT_EQ(aimAt({-3, 0, 0}), "SA");
  EXPECT_EQ(aimAt({9, 0, 14}), "SAE");
  EXPECT_EQ(app.LastAim, Vector3(6, 0, 0));
}

TEST(AimInput, ThePreviewOfAnEngineHandsItsAimToTheRealGroup) {
  struct Case {
    bool Aims, LiftsBeforeTheDeployment;
    std::string Commands;
  };
  for (const Case& with : {Case{false, false, ""}, Case{true, true, "SAE"}, Case{true, false, "SA"}}) {
    SCOPED_TRACE(with.Commands);
    TouchedMatch app;
    app.World->OnGameStart();
    app.Preview("trebuchet", ENGINE_PLACE);
    app.Play(0.2);
    if (with.Aims) {
      app.Player.Press(Vector2(600, 300));
      app.Player.MoveTo(Vector2(700, 350), 0.1);
    }
    if (with.LiftsBeforeTheDeployment) app.Player.Release();
    EXPECT_EQ(app.TakeAimCommands(), "");

    app.Deploy("trebuchet", ENGINE_PLACE);
    app.Play(1);
    EXPECT_EQ(app.TakeAimCommands(), with.Commands);
    AimGroupInterpolator& group = app.GroupOf(*GetLatestInstanceOfBlueprint(app.Match.View(), "trebuchet", 0));
    EXPECT_EQ(group.Selected(), !with.LiftsBeforeTheDeployment);
    if (with.Aims && !with.LiftsBeforeTheDeployment) {
      app.Player.MoveTo(Vector2(500, 350), 0.1);
      app.Player.Release();
      EXPECT_EQ(app.TakeAimCommands(), "AE");
    }
    app.Play(0.5);
    EXPECT_EQ(group.Component()->Fireing(), with.Aims);
  }
}

TEST(SelectInput, ATapSelectsAnOwnGroupWithinThreeMetresOfItsEdge) {
  Gunner app;
  app.AddEngine("trebuchet", {0, 0, -10}, 1);
  const float edge = static_cast<float>(app.Group.Members().at(0)->Radius());
  const std::pair<Vector3, bool> taps[] = {
      {{0, 0, -28}, true}, {{edge + 3.1f, 0, -28}, false}, {{edge + 2.9f, 0, -28}, true}, {{0, 0, -10}, false}};
  for (const auto& [point, selects] : taps) {
    app.Player.Tap(app.OnScreenAt(point));
    EXPECT_EQ(app.Match.View().SelectedItem(), selects ? &app.Group.ViewItem() : nullptr) << point.x << " " << point.z;
  }
  EXPECT_THAT(app.Commands, IsEmpty());
}

TEST(ButtonInput, OnlyAVisibleButtonTakesTheTapFromTheSelection) {
  Gunner app({{"button.yaml", "{RectTransform: {size: [80, 80]}, WorldInputButton: {}}"}});
  const auto button = app.Spawn("button.yaml", app.Screen.Get())->GetComponent<WorldInputButton>();
  app.World->GetInputModule<ButtonInputModule>()->RegisterButton(button);
  int clicks = 0;
  button->OnClick.Subscribe(&app, [&] { ++clicks; });
  app.Select();

  app.Player.Tap(Vector2(670, 390));
  EXPECT_EQ(clicks, 1);
  EXPECT_TRUE(app.Group.Selected());
  button->Owner().SetActive(false);
  app.Player.Tap(Vector2(670, 390));
  EXPECT_EQ(clicks, 1);
  EXPECT_FALSE(app.Group.Selected());
}

TEST(CameraInput, FingersAndTheMouseTurnAndZoom) {
  Gunner app;
  const auto height = [&] {
    app.Play(1);
    return app.Rig->Camera()->GetTransform().Position().y;
  };
  const float farthest = height();
  app.Player.Drag({{Vector2(600, 400), Vector2(400, 400)}, {Vector2(700, 400), Vector2(900, 400)}});
  const float pinched = height();
  EXPECT_LT(pinched, farthest - 3);

  app.Player.TurnWheel(Vector2(600, 400), {0, -1});
  EXPECT_THAT(height(), testing::AllOf(testing::Gt(pinched + 0.5f), testing::Lt(farthest - 1)));

  // The second button turns even while a group is selected.
  const float before = app.Rig->Angle();
  app.Select();
  app.Post({MOUSE_FINGER, TouchPhase::Began, {600, 400}, PointerButton::Secondary});
  app.Post({MOUSE_FINGER, TouchPhase::Moved, {750, 400}, PointerButton::Secondary});
  app.Post({MOUSE_FINGER, TouchPhase::Ended, {750, 400}, PointerButton::Secondary});
  app.Play(1);
  EXPECT_GT(std::abs(app.Rig->Angle() - before), 5);
  EXPECT_TRUE(app.Group.Selected());
  EXPECT_THAT(app.Commands, IsEmpty());
}

TEST(WorldInput, RandomTouchesLeaveEveryAimEnded) {
  Gunner app;
  AimGroupInterpolator& other = app.AddEngine("ballista", {12, 0, -26});
  std::mt19937 random(7);
  bool isDown[3] = {};
  for (int step = 0; step < 1500; ++step) {
    const auto finger = static_cast<int>(random() % 3);
    const auto choice = random() % 20;
    const Vector2 anywhere(static_cast<float>(random() % 1400) - 60, static_cast<float>(random() % 800) - 40);
    const Vector2 place = isDown[finger] ? anywhere : glm::clamp(anywhere, Vector2(1), Vector2(1279, 719));
    if (choice == 0) app.Match.View().SelectItem(&(finger == 0 ? other : app.Group).ViewItem());
    if (choice == 1) app.World->BecameNonInteractive();
    const TouchPhase phase = !isDown[finger] ? TouchPhase::Began
                             : choice < 4    ? TouchPhase::Cancelled
                             : choice < 9    ? TouchPhase::Ended
                                             : TouchPhase::Moved;
    isDown[finger] = phase == TouchPhase::Began || phase == TouchPhase::Moved;
    app.Post({finger, phase, place});
  }
  for (int finger = 0; finger < 3; ++finger) app.Post({finger, TouchPhase::Ended, {5, 5}});

  EXPECT_THAT(app.TakeAimCommands(), testing::MatchesRegex("(SAE){10,}"));
  app.Play(0.5);
  EXPECT_FALSE(app.Group.Component()->Aiming() || other.Component()->Aiming());
}

TEST(InspectInput, AUnitShowsItsLevelAndNothingIsSelected) {
  TouchedMatch app;
  app.AddEngine("trebuchet", ENGINE_PLACE);
  app.Player.Tap(app.OnScreenAt({0, 1, -28}));
  app.Player.WaitFor(OnScreen::Text("1").Inside("Title"), 1);
  EXPECT_FALSE(app.Match.View().SelectedItem());
  app.Play(0.5);
  app.TakePicture("inspect_unit");

  app.Player.Tap(app.Player.Locate(OnScreen::Text("Trebuchet")));
  app.Play(0.1);
  EXPECT_FALSE(app.World->Owner().FindDescendant("Halo")->IsActive());
}

TEST(WorldMarker, FindsItsEntityAndFollowsIt) {
  Gunner app({{"marker.yaml", R"(
RectTransform: {anchors: TopLeft}
ZozizEntityMarker:
  {componentTypeName: Game.Core.HealthComponent, worldOffset: [0, 3, 0], filterFaction: true, faction: 1,
   filterLocation: true, location: [10, 0, 0]})"}});
  const Ref<SceneObject> marker = app.Show("marker.yaml", app.Screen.Get());
  const auto distanceTo = [&](Vector3 world) {
    return glm::distance(LocalPointToScreenPoint(marker->GetTransform(), Vector2(0)), app.OnScreenAt(world));
  };
  app.Match.Spawn("wall", 0, {10, 0, 3});
  app.Match.Spawn("wall", 1, {10, 0, 6});
  app.Play(0.3);
  EXPECT_LT(distanceTo(Vector3(0)), 0.1f);

  const std::string id = app.Match.Spawn("raiders", 1, {10, 0, -3});
  app.Rig->SetRotation(0.2f);
  app.Play(2);
  const Vector3 walked = GetEntityPosition(app.Match.Item(id));
  EXPECT_GT(glm::distance(walked, Vector3(10, 0, -3)), 2);
  EXPECT_LT(distanceTo(walked + WORLD_UP * 3.0f), 0.1f);
}

}  // namespace

}  // namespace game
