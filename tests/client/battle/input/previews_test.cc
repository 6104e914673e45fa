/*
 * Checks what the player sees before a card is deployed or an engine fires: the zone, the ghosts,
 * the circles and links, and the trajectories. The tests preview, deploy and aim in a
 * TouchedMatch, let it play for a moment and then look at the scene's objects or take a Sketch. A
 * Sketch records the immediate draw calls of one picture by shader name, so the tests can count
 * shapes and compare their vertices with the simulation. Several then let the match go on, to see
 * that the squad or the shot ends up where the preview had shown it.
 */
#include <algorithm>
#include <filesystem>
#include <map>

#include "client/battle/effects/fx_anim_events_manager.h"
#include "client/battle/effects/fx_controller.h"
#include "client/battle/graphics/team_colors.h"
#include "client/battle/previews/area_previewers.h"
#include "client/battle/previews/deploy_area_effects.h"
#include "client/battle/previews/deployment_area_visualization.h"
#include "client/battle/previews/trajectory_drawers.h"
#include "client/battle/previews/trajectory_visualizer.h"
#include "client/battle/previews/zoziz_engine_preview_interpolator.h"
#include "client/battle/view/game_view_extensions.h"
#include "engine/animation/clip_player.h"
#include "engine/effects/immediate_drawing.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/material.h"
#include "engine/models/model_renderer.h"
#include "simulation/combat/area_targetter_component.h"
#include "tests/client/battle/input/touched_match.h"

namespace game {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

/// What is drawn immediately in one picture, by the name of its material's shader.
class Sketch : public Object {
 public:
  // Index i means the same vertex in both lists, which the tests rely on when they look up a
  // vertex's alpha.
  struct Shape {
    std::vector<Vector3> Vertices;  // in the world
    std::vector<Color32> Colors;
  };

  // Listens during a single picture and then unsubscribes, so a sketch stays as it was while the
  // match goes on and can be compared with what happens later. Shapes of one shader are kept in
  // the order in which they were drawn.
  explicit Sketch(TouchedMatch& app, const std::string& picture = "") {
    ImmediateDrawing::Current().Drawn.Subscribe(this, [this](const DrawCall& call) {
      // The key is the file name without folder and extension: a shader named
      // "previews/zone.shader" would be found as "zone".
      Shape& shape = shapes_[std::filesystem::path(call.Look->GetShader()->Name()).stem()].emplace_back();
      for (const Vector3 vertex : call.Geometry->Data().Positions) {
        shape.Vertices.emplace_back(call.ToWorld * Vector4(vertex, 1));
      }
      shape.Colors = call.Geometry->Data().Colors;
    });
    app.TakePicture(picture);
    ImmediateDrawing::Current().Drawn.UnsubscribeAll(this);
  }

  // A shader that drew nothing gives an empty list, not an error, so tests can ask for shapes that
  // should be missing.
  const std::vector<Shape>& operator[](const std::string& shader) { return shapes_[shader]; }

 private:
  std::map<std::string, std::vector<Shape>> shapes_;
};

/// The pictures of these tests show a real map.
TestMatchOptions OnTheOutpost() {
  return {.Battle = "start_2", .Army = {"shieldmen", "trebuchet", "lantern", "fire_mine", "pyromancer"}};
}

// The local player's preview is a view item under the id of its card. For the opponent's cards,
// pass the ID of the preview's view item.
std::vector<Ref<ModelRenderer>> GetGhosts(const TouchedMatch& app, const std::string& card) {
  return GetEntitySceneObject(app.Match.Item(card))->GetComponentsInChildren<ModelRenderer>();
}

TEST(DeploymentZone, IsDrawnWhereTheCardsCanGo) {
  TouchedMatch app(OnTheOutpost());
  app.Rig->SetRotation(0.05f);
  app.Preview("shieldmen", {-8, 0, -30});
  app.Play(1.5);
  Sketch sketch(app, "preview_squad");
  // The first shape covers the deployment area, and the second the ground where cards can't go.
  ASSERT_THAT(sketch["zone"], SizeIs(2));

  const DeploymentArea& area = app.Match.Game().HumanPlayer().DeployArea();
  // The rig's angle is in degrees and turns the other way, hence the conversion and the minus
  // sign.
  const Fixed cameraAngle(-glm::radians(app.Rig->Angle()));
  for (const Vector3 vertex : sketch["zone"][0].Vertices) {
    const Fixed2 point = ToFixed3(vertex).XZ();
    // Clamp leaves a point inside the area where it is, so the distance is 0 there and tells
    // elsewhere how far a vertex sticks out.
    ASSERT_LT(static_cast<float>((area.Clamp(point, Fixed::Zero, cameraAngle) - point).Magnitude()), 0.3f);
  }
  // Each vertex is first moved by a hundredth of its way to a point at z 30, so that those on the
  // common border count as outside. One at z -10 moves by 0.4 to -9.6.
  for (const Vector3 vertex : sketch["zone"][1].Vertices) {
    // Its ends touch the area's.
    const Vector3 inside = glm::mix(vertex, Vector3(0, 0, 30), 0.01f);
    ASSERT_FALSE(area.IsInDeployArea(ToFixed3(inside).XZ()));
  }
}

TEST(DeploymentZone, FollowsTheCardsOfUnits) {
  TouchedMatch app;
  const auto zone = app.World->GetComponent<DeploymentAreaVisualization>();
  const auto after = [&](double seconds) {
    app.Play(seconds);
    return zone->Progress();
  };
  // The bastion's card doesn't bring up the zone, while that of the raiders does. Progress runs
  // from 0 for hidden to 1 for fully shown.
  app.Preview("bastion", {0, 0, 0});
  EXPECT_EQ(after(0.4), 0);
  app.Preview("raiders", {0, 0, -30});
  EXPECT_EQ(after(0.4), 1);
  app.Cancel("raiders");
  EXPECT_EQ(after(0.4), 0);

  // After a deployment the zone lingers before it fades. It is still full 0.45 seconds later, when
  // the next card comes. Another 0.5 make 0.95, by which time it would be gone without that card,
  // as the last check shows with 0.9.
  app.Preview("raiders", {0, 0, -30});
  app.Deploy("raiders", {0, 0, -30});
  EXPECT_EQ(after(0.45), 1);
  app.Preview("warden", {0, 0, -30});
  EXPECT_EQ(after(0.5), 1) << "the next card didn't stop the fade";
  app.Deploy("warden", {0, 0, -30});
  EXPECT_EQ(after(0.9), 0);
}

TEST(Ghosts, StandWhereTheSquadWillAndAreGreyUntilItCanBeDeployed) {
  TouchedMatch app;
  const Fixed3 place{14, 0, -27};
  app.Preview("crossbowmen", place);
  app.Play(0.3);
  const Color ready = GetGhosts(app, "crossbowmen").at(0)->Tint();
  // The positions are copied before the deployment, because the ghosts vanish when the squad
  // comes.
  std::vector<Vector3> ghosts;
  for (const auto& ghost : GetGhosts(app, "crossbowmen")) ghosts.push_back(ghost->GetTransform().Position());
  app.Deploy("crossbowmen", place);
  app.Play(0.1);
  EXPECT_GT(GetGhosts(app, "crossbowmen").at(0)->OwnMaterial().GetColor("_UnitHighlight").a, 0.5f);
  // The preview's item lasts beyond the deploy command and goes when the squad arrives, so its
  // absence is the signal to look for the units.
  app.Player.WaitUntil("the squad has come", [&] { return !app.Match.View().GetViewItem("crossbowmen"); });

  const auto squad = app.Match.View().GetViewItems([](const GameViewItem& item) { return IsUnit(item); });
  ASSERT_THAT(squad, SizeIs(ghosts.size()));
  // Pairs them by index, so the units must come in the order of their ghosts.
  for (size_t i = 0; i < squad.size(); ++i) EXPECT_LT(glm::distance(GetEntityPosition(*squad[i]), ghosts[i]), 0.4f);

  app.Preview("raiders", place);
  app.Play(0.3);
  const Ref<ModelRenderer> next = GetGhosts(app, "raiders").at(0);
  // The deployment has just started a recharge, so the same place now gives another tint than it
  // did for the first card.
  EXPECT_NE(next->Tint(), ready);
  app.Player.WaitUntil(
      "it is ready", [&] { return next->Tint() == ready; }, 20);
  // The card turns ready ahead of its time, as a command needs four steps to take effect: 4 *
  // 0.0625 is 0.25 seconds. The tolerance is a little more than one step.
  const Fixed early = app.Match.View().LocalPlayer()->NextUnitDeploymentTime - app.Match.View().Time();
  EXPECT_NEAR(static_cast<float>(early), 4 * 0.0625, 0.07) << "the input's delay";
}

TEST(Ghosts, TheOpponentsAreRedAndItsPowersShowNoTargets) {
  TouchedMatch app({.Army = {"raiders", "crossbowmen", "pyromancer", "ballista"}});
  // It stands one unit from the centre of the opponent's firestorm, so a target would be marked if
  // the opponent's powers showed any.
  app.Match.Spawn("ballista", 0, {5, 0, -5});
  app.Match.Opponent->RecordCommand(CommandAt<core::PreviewDeployCommand>("raiders", {-5, 0, 27}));
  app.Match.Opponent->RecordCommand(CommandAt<core::PreviewDeployCommand>("firestorm", {4, 0, -5}));
  app.Play(1);
  app.Preview("crossbowmen", {-8, 0, -28});
  app.Play(0.3);
  app.Deploy("crossbowmen", {-8, 0, -28});
  app.Play(0.1);
  Sketch sketch(app, "preview_opponent");
  EXPECT_THAT(sketch["circle"], SizeIs(1));
  EXPECT_THAT(sketch["beam"], IsEmpty());
  EXPECT_THAT(sketch["target"], IsEmpty());

  // The opponent's preview has an ID of its own, so it is found by the card that it belongs to.
  const auto previews = app.Match.View().GetInterpolators<PreviewInfoInterpolator>(
      [](const PreviewInfoInterpolator& preview) { return preview.InventoryEntity()->UID() == "raiders"; });
  EXPECT_EQ(GetGhosts(app, previews.at(0)->ViewItem().ID).at(0)->TeamColor(), TeamColors::ENEMY);
}

TEST(Ghosts, EveryCardHasOne) {
  TouchedMatch app;
  int cards = 0;
  // Goes through the game's blueprints and passes over those without a preview graphic. The count
  // at the end makes sure that the loop did test cards.
  for (const Entity* blueprint : app.Match.Game().Entities()) {
    if (!GetPreviewGraphic(blueprint)) continue;
    SCOPED_TRACE(blueprint->UID());
    app.Preview(blueprint->UID(), {0, 0, -30});
    app.Play(0.2);
    ASSERT_TRUE(GetEntitySceneObject(app.Match.Item(blueprint->UID())));
    const std::vector<Ref<ModelRenderer>> ghosts = GetGhosts(app, blueprint->UID());
    // A power has no ghosts, and a squad has one for each of its deployment offsets.
    EXPECT_EQ(ghosts.size(), IsPower(blueprint) ? 0 : GetDeploymentOffsets(blueprint).size());
    for (const auto& ghost : ghosts) EXPECT_TRUE(ghost->GetModel());
    // Takes the card back, so that each is checked without the previews of those before it.
    app.Cancel(blueprint->UID());
    ++cards;
  }
  EXPECT_GT(cards, 30);
}

TEST(AreaPreviews, ShowTheRadiusAndWhatItWouldReach) {
  TouchedMatch app(OnTheOutpost());
  // The first vertex of a circle is its centre and the second lies on the rim.
  const auto radiusOf = [](const Sketch::Shape& circle) {
    return glm::distance(circle.Vertices[0], circle.Vertices[1]);
  };
  // This squad is about 2.8 from the lantern's first place and the other about 18, so a radius of
  // 7 reaches only this one.
  const std::string near = app.Match.Spawn("shieldmen", 0, {-8, 0, -26});
  app.Match.Spawn("shieldmen", 0, {8, 0, -26});
  app.Preview("lantern", {-10, 0, -28});
  app.Play(0.4);
  Sketch aura(app, "preview_aura");
  const auto previewer = GetEntitySceneObject(app.Match.Item("lantern"))->GetComponent<AreaTargetterPreviewer>();
  EXPECT_THAT(previewer->Targets(), ElementsAre(testing::Key(near)));
  EXPECT_THAT(aura["target"], SizeIs(1));
  EXPECT_NEAR(radiusOf(aura["circle"].at(0)), 7, 0.01);
  EXPECT_GT(GetEntitySceneObject(app.Match.Item(near))->GetComponentInChildren<ModelRenderer>()->Flash().a, 0);

  // Now the near squad is about 12 away. A single frame must be enough to drop it from the
  // targets.
  app.Preview("lantern", {-20, 0, -28});
  app.Play(TouchedMatch::FRAME);
  EXPECT_THAT(previewer->Targets(), IsEmpty());
  app.Cancel("lantern");

  app.Preview("fire_mine", {-10, 0, -28});
  app.Preview("firestorm", {-5, 0, -5});
  app.Play(0.4);
  Sketch both(app, "preview_power");
  // The circles come in the order of the two previews: the mine's with radius 3, then the
  // firestorm's with 6.
  EXPECT_NEAR(radiusOf(both["circle"].at(0)), 3, 0.01);
  EXPECT_NEAR(radiusOf(both["circle"].at(1)), 6, 0.01);
  EXPECT_THAT(both["beam"], SizeIs(1));
}

TEST(EnginePreviews, LinkToTheEnginesThatTheyWillJoin) {
  TouchedMatch app(OnTheOutpost());
  AimGroupInterpolator& group = app.AddEngine("trebuchet", {-12, 0, -27});
  app.AddEngine("bombard", {-6, 0, -30});
  app.AddEngine("ballista", {8, 0, -29});
  app.Preview("trebuchet", {1, 0, -30});
  app.Play(0.4);
  const auto& preview = app.Match.Item("trebuchet").GetInterpolator<ZozizEnginePreviewInterpolator>();
  // The bombard at x -6 is 7 away from the ghost, which is near enough to join its group.
  EXPECT_EQ(preview.LinkedGroup().Get(), &group);
  EXPECT_FALSE(app.Match.View().SelectedItem());
  Sketch sketch(app, "preview_engine");
  EXPECT_THAT(sketch["link"], SizeIs(2 * 3)) << "a chain and two clasps in the group, and to the ghost";
  EXPECT_THAT(sketch["engine_ring"], SizeIs(3));

  // The ballista is of a kind that it doesn't pair with.
  app.Preview("trebuchet", {4, 0, -30});
  // From x 4 the bombard is 10 away, too far to link. The ballista is nearer, at about 4. Without
  // a link the preview itself is the selected one.
  EXPECT_FALSE(preview.WillBeLinked());
  EXPECT_TRUE(preview.Selected());
}

TEST(AimedEngines, ShowWhereTheirShotsWillLand) {
  TouchedMatch app(OnTheOutpost());
  AimGroupInterpolator& group = app.AddEngine("trebuchet", {-12, 0, -27});
  app.AddEngine("rot_thrower", {-6, 0, -30});
  // Selects the group and aims without StopAimCommand, so nothing is fired while the trajectory is
  // looked at. The 0.75 seconds let it settle.
  const auto aimAt = [&](AimGroupInterpolator& aimed, const Fixed3& point) {
    app.Match.View().SelectItem(&aimed.ViewItem());
    app.Match.Give(CommandAt<core::StartAimCommand>(aimed.ViewItem().ID, {}));
    app.Match.Give(CommandAt<core::AimCommand>(aimed.ViewItem().ID, point));
    app.Play(0.75);
  };
  const ZozizEngineInterpolator& engine = *group.Members().at(0);

  aimAt(group, {0, 0, 5});
  EXPECT_TRUE(engine.GetTrajectory().IsDamaging);
  app.TakePicture("aim_hitting");

  aimAt(group, {-17, 0, 3});
  EXPECT_FALSE(engine.GetTrajectory().IsDamaging);
  Sketch sketch(app, "aim_missing");
  ASSERT_THAT(sketch["band"], SizeIs(2));
  // Aims at the same point again and lets go, which fires the shot that the sketch has foretold.
  app.Match.Give(CommandAt<core::AimCommand>(group.ViewItem().ID, {-17, 0, 3}));
  app.Match.Give(CommandAt<core::StopAimCommand>(group.ViewItem().ID, {}));
  app.Player.WaitUntil("a shot has landed", [&] { return engine.ImpactPoint().has_value(); });
  // The last vertex of a band is its landing end. The sketch dates from before the shot, so this
  // compares the promise with the result.
  EXPECT_LT(glm::distance(sketch["band"][0].Vertices.back(), ToVector3(*engine.ImpactPoint())), 1.2f);

  // The ballista shoots flat, so its line ends in a tip of facets and has no band on the ground.
  aimAt(app.AddEngine("ballista", {8, 0, -29}), {6, 0, -4});
  Sketch flat(app, "aim_flat");
  EXPECT_THAT(flat["band"], IsEmpty());
  EXPECT_THAT(flat["facets"], SizeIs(1));
}

TEST(AimedEngines, DrawNothingBeyondTheirReach) {
  TouchedMatch app;
  for (const char* id :
       {"bombard", "scorcher", "trebuchet", "ballista", "sling", "geyser", "rot_thrower", "void_lance"}) {
    SCOPED_TRACE(id);
    AimGroupInterpolator& group = app.AddEngine(id, {0, 0, -28});
    app.Match.View().SelectItem(&group.ViewItem());
    // The argument only names the command's type. Each command gets the same point, 38 units ahead
    // of the engine, which may be more than it can reach.
    const auto give = [&]<class Command>(Command) {
      app.Match.Give(CommandAt<Command>(group.ViewItem().ID, {0, 0, 10}));
    };
    give(core::StartAimCommand());
    give(core::AimCommand());
    app.Play(0.75);
    Sketch sketch(app);
    // Starts at the engine itself, so if nothing is drawn the comparison with the impact fails.
    Vector3 farthest(0, 0, -28);
    for (const char* shader : {"arrow", "band"}) {
      for (const Sketch::Shape& shape : sketch[shader]) {
        for (size_t i = 0; i < shape.Vertices.size(); ++i) {
          // Leaves out vertices with an alpha of 25 or less, about a tenth of full, as the lines
          // fade out and their last part can hardly be seen.
          if (shape.Colors[i].a > 25 && shape.Vertices[i].z > farthest.z) farthest = shape.Vertices[i];
        }
      }
    }

    give(core::AimCommand());
    give(core::StopAimCommand());
    const ZozizEngineInterpolator& engine = *group.Members().at(0);
    app.Player.WaitUntil("a shot has landed", [&] { return engine.ImpactPoint().has_value(); });
    EXPECT_NEAR(farthest.z, static_cast<float>(engine.ImpactPoint()->Z), 3);
    EXPECT_LT(farthest.y, 2);
    // Removes the engine, since the next one is placed on the same spot and should be alone there.
    app.Match.Change([&](GameModel& model) { model.ActiveEntities()->Get(engine.ViewItem().ID)->Dispose(); });
    app.Play(0.5);
  }
}

TEST(AimedEngines, TurnFireOnceForEachVolleyAndWindUpAgain) {
  TouchedMatch app;
  AimGroupInterpolator& group = app.AddEngine("trebuchet", {0, 0, -28});
  const Ref<SceneObject> graphic = GetEntitySceneObject(group.Members().at(0)->ViewItem());
  const Transform& beam = graphic->FindDescendant("Beam")->GetTransform();
  const ClipState& fire = *graphic->GetComponentInChildren<ClipPlayer>()->FindState("fire");
  app.Play(1);
  const Quaternion loaded = beam.LocalRotation();
  // The angle in degrees between the beam's present rotation and the one it had when loaded.
  const auto fromLoaded = [&] { return glm::degrees(glm::angle(glm::inverse(loaded) * beam.LocalRotation())); };
  app.Match.Give(CommandAt<core::StartAimCommand>(group.ViewItem().ID, {}));
  app.Match.Give(CommandAt<core::AimCommand>(group.ViewItem().ID, {20, 0, -8}));
  app.Match.Give(CommandAt<core::StopAimCommand>(group.ViewItem().ID, {}));
  EXPECT_TRUE(group.Firing());

  app.Play(1);
  // From (0, -28) to (20, -8) is 20 along both axes, hence the diagonal.
  EXPECT_LT(glm::distance(graphic->FindDescendant("Turn")->GetTransform().Forward(), glm::normalize(Vector3(1, 0, 1))),
            0.02f);
  EXPECT_GT(fromLoaded(), 45);
  // One second after the order the clip is at 0.7, so it began 0.3 seconds after it. Another 4.5
  // bring it to 5.2 without a restart. At 7 seconds it is at 0.7 again, so the second volley began
  // at about 6.3; a clip that had played on would be at 6.7.
  EXPECT_NEAR(fire.Time(), 0.7, 0.15);
  app.Play(4.5);
  EXPECT_NEAR(fire.Time(), 5.2, 0.15);
  EXPECT_LT(fromLoaded(), 25);
  app.Play(1.5);
  EXPECT_NEAR(fire.Time(), 0.7, 0.2);
}

// Holds a visualizer that isn't tied to an engine, so a test can hand it any trajectory. The
// drawer is given as asset text, and the base class must be ready before the gun that refers to it
// can be spawned.
class DrawnShot : public TouchedMatch {
 public:
  explicit DrawnShot(const std::string& drawer)
      : TouchedMatch({},
                     {{"drawer.yaml", drawer}, {"gun.yaml", "TrajectoryVisualizer: {trajectoryDrawer: drawer.yaml}"}}),
        Visualizer(Spawn("gun.yaml")->GetComponent<TrajectoryVisualizer>()) {
    Visualizer->Active = true;
    Frames(1, 0.1);  // so long that the flight time isn't eased
  }

  const Ref<TrajectoryVisualizer> Visualizer;
};

TEST(TrajectoryDrawers, AnArcIsSampledByItsLength) {
  DrawnShot app("BallisticTrajectoryDrawer: {trajectoryMissingMaterial: battle/previews/materials/band.yaml}");
  Trajectory shot{.AimTarget = {}, .Position = {}, .Velocity = {0, 10, 10}, .Gravity = 5, .BatterySize = 1};
  // Each entry is a flight time and the number of vertex pairs along the band: 0.25 seconds give
  // 14 pairs, which is 28 vertices. Without flight time no band is drawn, and the 2 below stands
  // for that single pair.
  for (const auto& [seconds, pairs] : {std::pair(0.0f, 1u), std::pair(0.25f, 14u), std::pair(3.0f, 25u)}) {
    shot.FlightTime = Fixed(seconds);
    app.Visualizer->UpdateVisuals(shot, true);
    Sketch sketch(app);
    EXPECT_EQ(sketch["band"].empty() ? 2 : sketch["band"][0].Vertices.size(), 2 * pairs) << seconds;
  }

  app.Frames(1, 1.0 / 60);
  shot.FlightTime = 1;
  app.Visualizer->UpdateVisuals(shot, false);
  // In a short frame the flight time moves only part of the way: from 3 towards 1 by a quarter of
  // the difference, which gives 2.5.
  EXPECT_NEAR(static_cast<float>(app.Visualizer->Shown().FlightTime), 2.5, 0.01);
  EXPECT_THAT(Sketch(app)["band"], IsEmpty());
}

TEST(TrajectoryDrawers, TheLinesOfAGroupFadeBehindTheAimPoint) {
  DrawnShot app(R"(
DirectTrajectoryDrawer:
  {arrowMaterial: battle/previews/materials/arrow.yaml, tipMissingMaterial: battle/previews/materials/tip.yaml})");
  Trajectory shot{.AimTarget = Fixed3(0, 0, 20), .Position = {}, .Velocity = {0, 0, 25}, .Gravity = 0, .FlightTime = 1};
  // The alpha is shared among the engines of a group: 255 for one, and 255 / 2, cut to 127, for
  // each of two.
  for (const auto& [engines, alpha] : {std::pair(1, 255), std::pair(2, 127)}) {
    shot.BatterySize = engines;
    app.Visualizer->UpdateVisuals(shot, true);
    Sketch sketch(app);
    EXPECT_THAT(sketch["arrow"], SizeIs(8));
    EXPECT_NEAR(sketch["facets"].at(0).Colors.at(0).a, alpha, 1);
    // The tip lies where the shot ends, not at the aim point: 25 a second for 1 second is z 25,
    // while the aim point is at 20.
    EXPECT_LT(glm::distance(sketch["facets"][0].Vertices.at(0), Vector3(0, 0, 25)), 0.01f);
  }
}

TEST(AreaGraphics, FollowTheRadiusAndMarkEachTargetOnce) {
  // Replaces the lantern's graphic in the game data before the match starts, so that the test's
  // own aura.yaml is shown in its place.
  const auto useTestGraphic = [](GameData& data) {
    core::GraphicComponent graphic;
    graphic.set_sgraphic("aura.yaml");
    for (core::Entity& entity : *data.entities.mutable_sentities()) {
      for (auto& component : *entity.mutable_scomponents()) {
        if (entity.uid() == "lantern" && component.Is<core::GraphicComponent>()) AnyUtils::Set(&component, graphic);
      }
    }
  };
  TouchedMatch app({.EditData = useTestGraphic}, {{"mark.yaml", "/Mark: {}"}, {"aura.yaml", R"(
AreaTargetterTargetsVisualizer: {effectTemplate: mark.yaml}
AreaTargetterRadiusVisualizer: {targetTransform: Mist, alphaFadeSpeed: 10}
KeepAliveDestructor: {keepAliveTime: 2}
/Mist: {}
/Dome: {AreaTargetterRadiusScaler: {}})"}});
  const std::string lantern = app.Match.Spawn("lantern", 0, {0, 0, -10});
  app.Match.Spawn("raiders", 0, {2, 0, -10});
  app.Match.Spawn("raiders", 0, {-2, 0, -10});
  app.Match.Spawn("raiders", 0, {20, 0, -10});
  app.Play(1.5);
  const Ref<SceneObject> graphic = GetEntitySceneObject(app.Match.Item(lantern));
  const auto sizeOf = [&](const char* child) { return graphic->FindChild(child)->GetTransform().LocalScale().x; };
  // The dome takes the radius at once, so it is exact. The mist eases towards it and comes only
  // close.
  EXPECT_EQ(sizeOf("Dome"), 7);
  EXPECT_NEAR(sizeOf("Mist"), 7, 0.01);
  // Each mark is its own object in the view's container. Two raiders are 2 away from the lantern
  // and get one each; the third, at 20, is beyond the radius of 7.
  EXPECT_EQ(std::ranges::count_if(app.Match.View().Container()->Children(),
                                  [](const SceneObject* child) { return static_cast<bool>(child->FindChild("Mark")); }),
            2);

  // The graphic outlives its entity by the 2 seconds of keepAliveTime, so after 1 second the mist
  // can still be measured while it has shrunk to nothing.
  app.Match.Change([&](GameModel& model) { model.ActiveEntities()->Get(lantern)->Dispose(); });
  app.Play(1);
  EXPECT_NEAR(sizeOf("Mist"), 0, 0.01);
}

TEST(DeployAreaEffects, TurnToThePlayerAndPoolTheirHits) {
  TouchedMatch app(OnTheOutpost(), {{"hit.yaml", "{FXController: {}, ParticleSystem: {duration: 0.5, lifetime: 0.1}}"},
                                    {"shield.yaml", R"(
DeployAreaController: {hitEffectTemplate: hit.yaml, maxHitEffects: 2}
MeshRenderer: {}
/Banner: {DeployAreaRotation: {angleOffset: 90}})"}});
  const Ref<SceneObject> shield = app.Spawn("shield.yaml");
  for (const auto& part : shield->GetComponentsInChildren<IViewItemInteractor>())
    part->SetViewItem(app.Match.View().GetViewItems().at(0));
  app.Play(0.1);
  const DeploymentArea& zone = app.Match.Game().HumanPlayer().DeployArea();
  // Half of the summed angles is taken from 180 degrees: a sum of 120 would give 180 - 60 = 120.
  EXPECT_NEAR(shield->GetComponent<Renderer>()->Values().GetFloat("_InvalidAreaAngle"),
              180 - glm::degrees(static_cast<float>(zone.MaxAngle + zone.Angle)) / 2, 0.01);
  EXPECT_TRUE(zone.IsInDeployArea(ToFixed3(shield->GetTransform().Forward() * 30.0f).XZ()));
  EXPECT_NEAR(shield->FindChild("Banner")->GetTransform().Forward().x, 1, 0.001);

  // Reports a hit and returns the colours of the effects under the shield, which shows both how
  // many were made and whose hit each displays. The colour follows from the normal: forward gives
  // the friend's, right the enemy's.
  const auto hit = [&](float x, Vector3 normal) {
    shield->GetComponent<DeployAreaController>()->OnProjectileHit({x, 0, 0}, normal, -normal);
    std::vector<Color> colors;
    for (const auto& effect : shield->GetComponentsInChildren<FXController>()) colors.push_back(effect->CurrentColor());
    return colors;
  };
  constexpr Color FRIEND = UnitColor::FriendlyUnitColor, ENEMY = UnitColor::EnemyUnitColor;
  EXPECT_THAT(hit(0, WORLD_FORWARD), ElementsAre(FRIEND));
  EXPECT_THAT(hit(0.1f, WORLD_RIGHT), ElementsAre(FRIEND)) << "the same spot";
  EXPECT_THAT(hit(5, WORLD_RIGHT), ElementsAre(FRIEND, ENEMY));
  EXPECT_THAT(hit(9, WORLD_RIGHT), ElementsAre(FRIEND, ENEMY)) << "the pool is full";
  // The effects last 0.5 seconds, plus 0.1 for their particles, so both are free again. The next
  // hit reuses the first one and recolours it, while the second stays in the pool with its old
  // colour.
  app.Play(1);
  EXPECT_THAT(hit(9, WORLD_RIGHT), ElementsAre(ENEMY, ENEMY));
}

}  // namespace

}  // namespace game
