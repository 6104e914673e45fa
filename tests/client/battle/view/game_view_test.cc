#include <gmock/gmock.h>

#include "client/battle/view/game_view_extensions.h"
#include "client/battle/view/graphic_parts.h"
#include "client/battle/view/graphics_interpolator.h"
#include "client/battle/view/zoziz_engine_preview_component.h"
#include "client/toolkit/fixed_conversions.h"
#include "simulation/combat/health_component.h"
#include "simulation/combat/zoziz_engine_component.h"
#include "simulation/match/preview_components.h"
#include "tests/client/battle/test_match.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr double MATCH_FRAME = 1.0 / 16;

class GameViews : public testing::Test {
 protected:
  GameViews() {
    ShowNoGraphics();
    match.emplace(app);
  }

  std::vector<GameViewItem*> Previews() {
    return match->View().GetViewItems(
        [](const auto& item) { return item.template HasComponent<PreviewInfoComponent>(); });
  }

  ClientApp app{{}, {.Drawing = Draws::Never}};
  std::optional<TestMatch> match;
};

TEST_F(GameViews, ShowAFightOneFrameBehindAndKeepTheDead) {
  const std::string hero = match->Spawn("warden", 0, {0, 0, -6});
  const std::string victim = match->Spawn("raiders", 1, {0, 0, 6});
  match->Play(0.5);
  GameView& view = match->View();
  EXPECT_TRUE(IsLocal(match->Item(hero)));
  EXPECT_EQ(GetEntityFaction(view, victim), 1);
  EXPECT_EQ(GetInventoryEntityID(view, victim), "raiders");
  EXPECT_EQ(GetLatestInstanceOfBlueprint(view, "raiders", 1), &match->Item(victim));
  EXPECT_EQ(GetLatestInstanceOfBlueprint(view, "raiders", 0), nullptr);
  EXPECT_TRUE(view.LocalPlayer()->HasUnitsInScene);
  EXPECT_THAT(view.LocalPlayer()->DeployableUnits, Contains("trebuchet"));

  int healthRemovals = 0;
  match->Item(victim).ComponentRemoved.Subscribe(
      &app, [&](const auto& component) { healthRemovals += ComponentAs<HealthComponent>(component.get()) != nullptr; });
  bool wasWalking = false;
  bool wasAttacked = false;
  for (int i = 0; i < 64 * 60 && IsAlive(match->Item(victim)); ++i) {
    const float before = GetEntityPosition(view, victim).z;
    app.Frames(1, 1.0 / 64);
    const float step = std::abs(GetEntityPosition(view, victim).z - before);
    ASSERT_LT(step, 0.15f);  // a quarter of what it covers in a simulated frame, at most
    wasWalking |= step > 0;
    wasAttacked |= IsAttacking(match->Item(hero)) && GetCurrentTarget(match->Item(hero)) == &match->Item(victim);
  }
  EXPECT_TRUE(wasWalking && wasAttacked);

  match->Play(0.5);
  const GameViewItem& dead = match->Item(victim);
  EXPECT_TRUE(IsDead(dead) && IsUnit(dead) && dead.TimeRemoved());
  EXPECT_EQ(healthRemovals, 1);
  EXPECT_FALSE(view.Container()->FindChild(victim));
  match->Change([&](GameModel& model) {
    EXPECT_LT(glm::distance(GetEntityPosition(view, hero), ToVector3(GetPosition(model.Scene()->Get(hero)))), 0.01f);
  });

  EXPECT_EQ(GetEntityPosition(view, "nobody"), Vector3(0));
  EXPECT_THAT(app.TakeErrors(), ElementsAre("[GameViewExtensions] Unable to find entity: nobody"));
}

TEST_F(GameViews, HoldTheirClockAtTheEndOfTheFrameAndWhilePaused) {
  match->Play(1 + MATCH_FRAME / 4);
  GameView& view = match->View();
  match->Game().RateManager().SetPause(true);
  match->Play(MATCH_FRAME / 2);
  EXPECT_FALSE(view.IsHalted());
  view.Paused = true;
  const Fixed time = view.Time();
  match->Play(1);
  EXPECT_EQ(view.Time(), time);

  view.Paused = false;
  match->Play(1);
  EXPECT_TRUE(view.IsHalted());
  EXPECT_EQ(view.Time(), match->Game().Controller().LastStateDelta().EndTime);
}

TEST_F(GameViews, MoveUnitsEvenlyWhateverTheLengthsOfTheDisplayedFrames) {
  match->Spawn("warden", 0, {0, 0, -30});
  const std::string walker = match->Spawn("raiders", 1, {0, 0, 30});
  match->Play(2, 60);  // until it walks at its full speed
  for (const int otherRate : {60, 70}) {
    std::vector<float> speeds;
    for (int i = 0; i < 60; ++i) {
      const double seconds = 1.0 / (i % 2 == 0 ? otherRate : 120 - otherRate);
      const Vector3 before = GetEntityPosition(match->View(), walker);
      app.Frames(1, seconds);
      speeds.push_back(glm::distance(GetEntityPosition(match->View(), walker), before) / static_cast<float>(seconds));
    }
    // The clock may have to shift a few times until it fits a new pace.
    std::ranges::sort(speeds);
    EXPECT_GT(speeds[10], 0.95f * speeds[50]) << otherRate;
  }
}

TEST_F(GameViews, ShowWhatAppearedInFramesThatWereSkipped) {
  const std::string walker = match->Spawn("raiders", 0, {0, 0, -20});
  match->Spawn("gate", 1, {0, 0, 20});
  for (int i = 0; i < 20; ++i) match->Game().Controller().StartSimulateFrame(nullptr);
  match->View().Update();
  EXPECT_EQ(GetEntityFaction(match->Item(walker)), 0);  // known only from its first record
  EXPECT_GT(GetEntityPosition(match->Item(walker)).z, -20);
}

TEST_F(GameViews, ShowTheLocalPreviewAtOnceUntilItsUnitIsDeployed) {
  std::vector<size_t> received;
  match->View().CommandReceived.Subscribe(&app,
                                          [&](const GameCommand& command) { received.push_back(command.index()); });
  match->Give(CommandAt<core::PreviewDeployCommand>("trebuchet", {30, 0, 0}));
  const Ref<GameViewItem> preview = &match->Item("trebuchet");
  EXPECT_EQ(GetEntityPosition(*preview), Vector3(30, 0, 0));
  EXPECT_NEAR(std::abs((GetEntityRotation(*preview) * WORLD_FORWARD).x), 1, 1e-3);
  EXPECT_EQ(preview->GetComponent<PreviewInfoComponent>()->Level(), 1);
  EXPECT_EQ(&preview->GetComponent<ZozizEnginePreviewComponent>()->ZozizEngineData,
            match->Game().Entities().Get("trebuchet")->TryGetComponent<ZozizEngineComponent>());

  // The simulation's copy of it gets no item, not even when it moves. The opponent's preview does.
  const size_t items = match->View().GetViewItems().size();
  match->Play(0.5);
  match->Give(CommandAt<core::PreviewDeployCommand>("trebuchet", {0, 0, -30}));
  match->Opponent->RecordCommand(CommandAt<core::PreviewDeployCommand>("trebuchet", {0, 0, 30}));
  match->Play(0.5);
  EXPECT_EQ(match->View().GetViewItems().size(), items + 1);
  EXPECT_EQ(Previews().back()->GetComponent<PreviewInfoComponent>()->FactionID(), 1);
  match->Opponent->RecordCommand(CommandAt<core::DeployCommand>("trebuchet", {0, 0, 30}));
  match->Play(0.5);
  ASSERT_TRUE(preview);

  match->View().SelectItem(preview.Get());
  match->View().RegisterDeselectBlocker(&app);
  match->Give(CommandAt<core::DeployCommand>("trebuchet", {0, 0, -30}, Fixed::Half));
  for (int i = 0; i < 64 && !GetLatestInstanceOfBlueprint(match->View(), "trebuchet", 0); ++i) match->Play(1.0 / 64);
  EXPECT_TRUE(preview);  // the frame of the deployment has only begun
  match->Play(MATCH_FRAME / 2);
  EXPECT_FALSE(preview);
  EXPECT_EQ(match->View().SelectedItem(), nullptr);

  match->Give(CommandAt<core::PreviewDeployCommand>("raiders", {0, 0, -30}));
  match->Give(CommandAt<core::CancelPreviewCommand>("raiders", {}));
  match->Give(CommandAt<core::CancelPreviewCommand>("0", {}));  // the ground, which is no preview
  EXPECT_EQ(match->View().GetViewItem("raiders"), nullptr);
  EXPECT_NE(match->View().GetViewItem("0"), nullptr);
  EXPECT_THAT(received, ElementsAre(0, 0, 1, 0, 2, 2));
}

TEST_F(GameViews, ChangeTheSelectionOnlyByForceWhileItIsBlocked) {
  GameView& view = match->View();
  GameViewItem* ground = view.GetViewItems().front();
  Owned<Object> blocker = MakeOwned<Object>();
  view.RegisterSelectBlocker(blocker.get());
  view.RegisterSelectBlocker(blocker.get());
  view.UnregisterSelectBlocker(blocker.get());
  view.SelectItem(ground);
  EXPECT_EQ(view.SelectedItem(), nullptr);
  view.SelectItem(ground, true);
  view.RegisterDeselectBlocker(blocker.get());
  view.DeselectItem();
  EXPECT_EQ(view.SelectedItem(), ground);
  blocker.reset();
  view.DeselectItem();
  EXPECT_EQ(view.SelectedItem(), nullptr);
}

TEST_F(GameViews, ReportTheInterpolatorsThatExistAndThoseThatCome) {
  const std::string first = match->Spawn("wall", 0, {0, 0, -5});
  match->Play(0.25);
  std::vector<std::string> seen;
  match->View().OnInterpolatorsAdded<FactionInterpolator>(&app,
                                                          [&](auto& added) { seen.push_back(added.ViewItem().ID); });
  const std::string second = match->Spawn("wall", 1, {0, 0, 5});
  match->Play(0.25);
  ASSERT_THAT(seen, testing::IsSupersetOf({first, second}));
  EXPECT_EQ(seen.size(), match->View().GetInterpolators<FactionInterpolator>().size());
  EXPECT_THAT(match->View().GetInterpolators<FactionInterpolator>(&FactionInterpolator::LocalFaction),
              testing::AllOf(Contains(match->Item(first).TryGetInterpolator<FactionInterpolator>()),
                             testing::Not(Contains(match->Item(second).TryGetInterpolator<FactionInterpolator>()))));
}

/// On a graphic. It lingers for a second.
class GraphicProbe final : public SceneComponent,
                           public IViewItemInteractor,
                           public ICommandPreviewer,
                           public IGraphicsDestructionObserver,
                           public IGraphicsDestructor {
 public:
  void PreviewCommand(const GameCommand&) override { Calls += "command "; }
  void BeforeDestroy() override { Calls += "before "; }
  void BeforeDestroyImmediate() override {}
  void DestroyGraphic() override { Owner().Destroy(1); }
  void DestroyGraphicImmediate() override { Owner().Destroy(); }

  std::string Calls;
};

TEST(GraphicsInterpolator, PlacesTheGraphicsOfACrowdTogetherAndLetsThemLinger) {
  ClientApp app({{"probe.yaml", "GraphicProbe: {}"}}, {.Drawing = Draws::Never, .Register = [](const Registries& all) {
                                                         all.Classes.Register<GraphicProbe>();
                                                       }});
  ShowNoGraphics();
  app->Global<InterpolatorTypes>().Add<GraphicsInterpolator>();
  const TestMatch match(
      app, {.EditData = [](GameData& data) { data.sieges.mutable_ssieges()->rbegin()->clear_entitydata(); }});
  std::vector<std::string> ids;
  match.Change([&](GameModel& model) {
    for (int i = 0; i < 30; ++i) {
      ids.push_back(model.Scene()
                        ->SpawnEmpty([](Entity* entity) {
                          SetPosition(entity, {1, 2, 3});
                          SetGraphic(entity, "probe.yaml");
                        })
                        ->UID());
    }
  });
  match.Play(2.0 / 64);
  EXPECT_FALSE(match.View().Initialized());
  match.Play(4.0 / 64);
  EXPECT_TRUE(match.View().Initialized());

  const Ref<GraphicProbe> probe = GetEntitySceneObject(match.View(), ids.back())->GetComponent<GraphicProbe>();
  EXPECT_EQ(probe->ViewItem()->ID, ids.back());
  EXPECT_EQ(probe->GetTransform().Position(), Vector3(1, 2, 3));
  match.Give(CommandAt<core::StartAimCommand>(ids.back(), {}));
  match.Change([&](GameModel& model) { model.Scene()->Get(ids.back())->Dispose(); });
  match.Play(0.9);
  EXPECT_EQ(probe->Calls, "command before ");
  match.Play(0.5);
  EXPECT_FALSE(match.View().Container()->FindChild(ids.back()));

  match.Game().Dispose();
  EXPECT_THAT(app->GetScene().FindComponents<GraphicProbe>(), IsEmpty());
}

}  // namespace
}  // namespace game
