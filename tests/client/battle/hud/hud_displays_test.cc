#include <gmock/gmock.h>

#include "client/battle/hud/cards/hud_unit_recharge_effect.h"
#include "client/battle/hud/displays/aim_group_widgets.h"
#include "client/battle/hud/displays/health_bars.h"
#include "client/battle/view/highlight.h"
#include "client/flow/flow_scene_object.h"
#include "client/toolkit/effects/multi_image_fill.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/graphics/screen.h"
#include "engine/models/model_renderer.h"
#include "schemas/protocol/match_relay.pb.h"
#include "simulation/combat/damage_data.h"
#include "tests/client/battle/hud/played_siege.h"
#include "tests/client/battle/input/touched_match.h"

namespace game {

namespace {

/// The HUD of a ranked match, without the flow. By default it is over a bare field.
class ShownHud : public TouchedMatch {
 public:
  explicit ShownHud(const TestMatchOptions& options = {}) : TouchedMatch(options) {
    Screen->DestroyImmediate();
    Hud = Spawn("battle/hud/ranked_hud.yaml");
    Hud->GetComponent<FlowSceneObject>()->Initialize(std::make_shared<EventChannel>(), Channel);
    Hud->GetComponent<FlowSceneObject>()->FlowUpdate(true);
    Play(0.25);
  }

  void SetHealth(const std::string& id, Fixed share) {
    Match.Change([&](GameModel& model) {
      Entity* entity = model.ActiveEntities()->Get(id);
      TakeDamage(entity, {.Power = GetHealth(entity) - GetMaxHealth(entity) * share, .ArmorPiercing = 1});
    });
    Play(0.25);
  }

  void PlayUntil(double time) { Play(time - static_cast<double>(Match.View().Time())); }

  std::vector<Ref<HudUnitHealthBar>> Bars() const { return Hud->GetComponentsInChildren<HudUnitHealthBar>(); }
  std::string TextOf(const OnScreen& thing) const { return Player.Find(thing)->GetComponent<Label>()->Text(); }

  Ref<SceneObject> Hud;
};

TEST(HudDisplaysTest, HealthBarsFollowTheirUnitsWithTheNearestOnTop) {
  ShownHud hud;
  const std::string near = hud.Match.Spawn("lantern", 0, {0, 0, -15});
  const std::string far = hud.Match.Spawn("lantern", 1, {0, 0, 10});
  hud.Match.Spawn("wall", 1, {12, 0, 0});
  hud.Play(0.5);
  const Ref<HudHealthVisualizer> visualizer = hud.Hud->GetComponentInChildren<HudHealthVisualizer>();
  visualizer->Owner().SetActive(false);
  visualizer->Owner().SetActive(true);
  hud.Play(0.25);

  ASSERT_EQ(hud.Bars().size(), 2U) << "none for the wall, and none twice";
  const Ref<HudUnitHealthBar> top = hud.Bars().back();
  EXPECT_EQ(top->Data().ViewItem->ID, near);
  EXPECT_NEAR(top->GetTransform().Position().x, hud.OnScreenAt({0, 3, -15}).x, 5);
  EXPECT_GT(top->GetTransform().Position().y, hud.OnScreenAt({0, 2, -15}).y);
  EXPECT_FALSE(hud.Player.Sees("HealthBars/Bar")) << "at full health";

  hud.SetHealth(near, Fixed::Half);
  EXPECT_NEAR(hud.Player.Find("HealthBars/Fill")->GetComponent<Image>()->FillAmount(), 0.5, 0.01);
  hud.SetHealth(far, -1);
  EXPECT_THAT(hud.Bars(), testing::ElementsAre(top));
}

TEST(HudDisplaysTest, AUnitThatCannotActYetShowsHowLong) {
  ShownHud hud;
  hud.Match.Spawn("wisp", 0, {0, 0, -15});
  hud.Match.Spawn("lantern", 0, {10, 0, -15});
  hud.Play(1);
  const std::vector<SceneObject*> bars = OnScreen("HealthBars/Activating").FindAll();
  EXPECT_EQ(std::ranges::count_if(bars, &SceneObject::IsActive), 1);
  hud.Play(2);
  EXPECT_FALSE(hud.Player.Sees("HealthBars/Activating"));
}

TEST(HudDisplaysTest, TheGatesOfASideAreSummedOnceThereAreAny) {
  ShownHud hud;
  EXPECT_FALSE(hud.Player.Sees("EnemyGates/Bar"));
  hud.Match.Spawn("small_gate", 1, {-10, 0, 10});
  const std::string gate = hud.Match.Spawn("small_gate", 1, {10, 0, 10});
  hud.Play(0.25);
  EXPECT_EQ(hud.TextOf("EnemyGates/Points"), "6,000");
  EXPECT_FALSE(hud.Player.Sees("OwnGates/Bar"));

  hud.SetHealth(gate, -1);
  const Ref<MultiImageFill> fill = hud.Player.Find("EnemyGates/Track")->GetComponent<MultiImageFill>();
  EXPECT_EQ(hud.TextOf("EnemyGates/Points"), "3,000");
  EXPECT_GT(fill->FillAmount(), 0.6f);
  hud.Play(0.5);
  EXPECT_FLOAT_EQ(fill->FillAmount(), 0.5f);

  // What has just been lost is seen for a while.
  const Ref<MultiImageFill> lost = hud.Player.Find("EnemyGates/Lost")->GetComponent<MultiImageFill>();
  EXPECT_GT(lost->FillAmount(), 0.7f);
  hud.Play(10);
  EXPECT_EQ(lost->FillAmount(), fill->FillAmount());
}

TEST(HudDisplaysTest, AGroupOfEnginesCallsUntilItIsAimed) {
  ShownHud hud;
  hud.AddEngine("trebuchet", {0, 0, 25}, 1);
  hud.AddEngine("trebuchet", {-2, 0, -22});
  AimGroupInterpolator& group = hud.AddEngine("trebuchet", {3, 0, -22});
  ASSERT_EQ(hud.Hud->GetComponentsInChildren<HudAimGroupUI>().size(), 1U);
  EXPECT_EQ(hud.TextOf("Percent"), "+10%");
  EXPECT_TRUE(hud.Player.Sees("PlainWithBonus"));
  hud.Play(3);

  hud.TakePicture("hud_aim_group");
  hud.Player.Tap(hud.Player.Locate("CallingWithBonus"));
  EXPECT_TRUE(group.Selected());
  hud.Play(0.1);
  EXPECT_FALSE(hud.Player.Sees("Select"));

  hud.Player.Drag(Vector2(600, 300), Vector2(640, 400));
  hud.Play(4);
  EXPECT_TRUE(hud.Player.Sees("PlainWithBonus"));
}

TEST(HudDisplaysTest, GivingUpIsOfferedAfterAnUnpausedSecondWithoutUnits) {
  ShownHud hud;
  hud.Match.Change([](GameModel& model) { model.GetPlayerFaction(0)->LoadArmy({}); });
  hud.Play(0.75);
  hud.Match.Game().SetPaused(true);
  hud.Play(2);
  hud.Match.Game().SetPaused(false);
  hud.Play(0.75);
  EXPECT_FALSE(hud.Player.Sees("GiveUp"));
  hud.Play(0.5);

  hud.TakePicture("hud_give_up");
  hud.Player.Tap("GiveUp");

  ASSERT_EQ(hud.Commands.size(), 1U);
  EXPECT_TRUE(std::holds_alternative<core::ForfeitCommand>(hud.Commands[0]));
}

/// Whoever has no unit on the field for 20 seconds loses, but nobody loses just by running out of cards.
void LetTheEmptyFieldDecide(GameData& data) {
  for (core::Entity& set : *data.objectives.mutable_objectivesets()) {
    for (auto& packed : *set.mutable_scomponents()) {
      core::ObjectiveInactivity inactivity;
      *inactivity.mutable_sthresholdtime() = ToStored(20);
      inactivity.set_instantlose(true);
      if (packed.Is<core::ObjectiveInactivity>()) AnyUtils::Set(&packed, inactivity);
      if (packed.Is<core::ObjectiveOutOfUnits>()) AnyUtils::Set(&packed, core::ObjectiveOutOfUnits());
    }
  }
}

TEST(HudDisplaysTest, AnEmptyFieldAndTheNextWaveAreAnnounced) {
  ShownHud hud({.Battle = "rams_2", .EditData = LetTheEmptyFieldDecide});
  hud.PlayUntil(4.5);
  EXPECT_FALSE(hud.Player.Sees("Wave/Time"));
  hud.PlayUntil(9);
  EXPECT_EQ(hud.TextOf("Wave/Time"), "00:07");
  EXPECT_FALSE(hud.Player.Sees("EmptyField"));

  hud.PlayUntil(10.5);
  EXPECT_EQ(hud.TextOf("EmptyField/Seconds"), "10");
  EXPECT_TRUE(hud.Player.Sees("EmptyField/Call"));
  hud.TakePicture("hud_empty_field");
  hud.Match.Change([](GameModel& model) { model.GetPlayerFaction(0)->LoadArmy({}); });
  hud.Hud->GetComponentInChildren<HudUnitRechargeEffect>()->OutOfUnits();
  hud.PlayUntil(12.5);
  EXPECT_TRUE(hud.Player.Sees("EmptyField/Danger"));
  EXPECT_FALSE(hud.Player.Sees("EmptyField/Call")) << "there is no card left";
  for (const PixelSize size : {PixelSize(1024, 768), PixelSize(1280, 720), PixelSize(1560, 720)}) {
    CurrentScreen().SetNativeSize(size);
    hud.Play(0.25);
    hud.TakePicture(fmt::format("hud_worst_{}x{}", size.x, size.y));
  }

  hud.PlayUntil(16);
  EXPECT_FALSE(hud.Player.Sees("EmptyField")) << "the wave has come";
  EXPECT_FALSE(hud.Player.Sees("Wave/Time"));
}

TEST(HudDisplaysTest, TheOpponentIsBackOnlyAfterHavingBeenGone) {
  PlayedSiege siege;
  siege.Enter();
  siege.ShowNotices();
  const auto tell = [&](bool isOnline) {
    dtos::multiplayer::MultiplayerStatusChange status;
    status.set_online(isOnline);
    ServerConnection().Publish(msgtypes::MultiplayerStatusChange, status);
    siege.Player.Wait(1);
    return std::pair(siege.Player.Sees("OpponentGone"), siege.Player.Sees("OpponentBack"));
  };

  EXPECT_EQ(tell(true), std::pair(false, false));
  EXPECT_EQ(tell(false), std::pair(true, false));
  EXPECT_EQ(tell(false), std::pair(true, false));
  EXPECT_EQ(tell(true), std::pair(false, true)) << "one takes the place of the other";
  siege.Player.Wait(3);
  EXPECT_EQ(tell(true), std::pair(false, false));
}

TEST(HighlightTest, ALesserFlashWaitsUntilAGreaterOneFades) {
  ClientApp app({}, {.Drawing = Draws::Never, .LoadsContent = false});
  const Ref<SceneObject> unit = app.Spawn("models/units/raider.yaml");
  const Ref<ModelRenderer> model = unit->GetComponent<ModelRenderer>();

  HighlightExtensions::Highlight(*unit, Highlight::Type::Hit, 0);
  app.Frames(5, 0.01);
  HighlightExtensions::Highlight(*unit, Highlight::Type::Info, -1);
  const Color hit = model->Flash();
  EXPECT_GT(hit.r, hit.b);

  app.Frames(8, 0.01);
  EXPECT_LT(model->Flash().a, hit.a);
  HighlightExtensions::Highlight(*unit, Highlight::Type::Info, -1);
  EXPECT_GT(model->Flash().b, model->Flash().r);
  app.Frames(27, 0.01);
  EXPECT_EQ(model->Flash().a, 0);
}

}  // namespace

}  // namespace game
