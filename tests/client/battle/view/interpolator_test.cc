/*
 * Tests how interpolators turn recorded component snapshots into callbacks and scene state as time
 * moves on. Snapshots built by hand go into a GameItem, which is either passed straight to a probe
 * that writes down its callbacks, or set on a GameViewItem whose Update drives the interpolators
 * it holds. An interpolator keeps its last value from one record to the next, so the steps within
 * a test depend on each other and on their order. The last test looks at a display that finds an
 * interpolator for itself and follows it.
 */
#include <gmock/gmock.h>

#include "client/battle/view/interpolator_display.h"
#include "client/battle/view/transform_interpolator.h"
#include "simulation/units/level_component.h"
#include "tests/client/battle/test_match.h"

namespace game {
namespace {

using testing::ElementsAre;
using Kind = ComponentSnapshot::Type;

/// Writes down what it is told to show.
class LevelProbe final : public BaseInterpolator<LevelComponent> {
 public:
  using BaseInterpolator::BaseInterpolator;
  using BaseInterpolator::ShowOnlyChanges;

  // Hands out the callbacks of this one update and empties the record, so each expectation covers
  // its own step alone.
  std::string ShowAt(double time, const std::shared_ptr<const GameItem>& item) {
    Update(Fixed(time), item);
    return std::exchange(calls_, "");
  }

 private:
  void OnActivate() override { calls_ += "on "; }
  void OnDeactivate() override { calls_ += " off"; }
  void SetValue(const LevelComponent& value) override { calls_ += std::to_string(value.Level()); }
  void Interpolate(const LevelComponent& before, const LevelComponent& after, float delta) override {
    calls_ += fmt::format("{}>{}@{}", before.Level(), after.Level(), delta);
  }

  std::string calls_;
};

ComponentSnapshot LevelSnapshot(double time, int32_t level, Kind kind = Kind::Change) {
  const auto component = std::make_shared<LevelComponent>();
  component->SetLevel(level);
  return {Fixed(time), kind, component};
}

// The angle turns about the y axis and is given in degrees, while the component takes radians. The
// scale is the same on all three axes.
ComponentSnapshot PlaceSnapshot(double time, const Fixed3& position, Fixed degrees, Fixed scale,
                                Kind kind = Kind::Change) {
  const auto component = std::make_shared<TransformComponent>();
  component->Set(position, {0, degrees * Fixed::Deg2Rad, 0}, Fixed3::One * scale);
  return {Fixed(time), kind, component};
}

std::shared_ptr<const GameItem> RecordOf(const std::vector<ComponentSnapshot>& snapshots,
                                         std::optional<Fixed> endTime = std::nullopt) {
  return std::make_shared<GameItem>("unit", 0, endTime, snapshots);
}

class Interpolators : public testing::Test {
 protected:
  // The match needs the app and the item needs the match's view, so they are built in this order.
  // The match is optional so that it can wait until ShowNoGraphics has run.
  Interpolators() {
    ShowNoGraphics();
    match.emplace(app);
    item = MakeOwned<GameViewItem>("unit", match->View());
  }
  // The body runs before the members are destroyed, so the item is disposed of while the match and
  // the app still exist.
  ~Interpolators() override { item->Dispose(); }

  ClientApp app{{}, {.Drawing = Draws::Never}};
  std::optional<TestMatch> match;
  Owned<GameViewItem> item;
};

TEST_F(Interpolators, FollowTheSnapshotsFromTheFirstToTheFinalOne) {
  LevelProbe& probe = item->GetInterpolator<LevelProbe>();
  const auto first = RecordOf({LevelSnapshot(1, 1, Kind::First), LevelSnapshot(2, 2), LevelSnapshot(3, 3)});
  EXPECT_EQ(probe.ShowAt(0.5, first), "");
  EXPECT_EQ(probe.ShowAt(1.25, first), "on 1>2@0.25");
  // Exactly on a snapshot, the pair that begins there is used with fraction 0, not the end of the
  // pair before it.
  EXPECT_EQ(probe.ShowAt(2, first), "2>3@0");

  // The end of a record that wasn't reached carries over, and holds through records about other components.
  EXPECT_EQ(probe.ShowAt(3, RecordOf({PlaceSnapshot(4, {}, 0, 1)})), "3");
  // The blend to level 4 starts at 9, the first update with this record, and not at 3, where level
  // 3 was recorded. So 9.5 is half way to 10; counted from 3 it would be about 0.93.
  const auto late = RecordOf({LevelSnapshot(10, 4)});
  EXPECT_EQ(probe.ShowAt(9, late), "3>4@0");
  EXPECT_EQ(probe.ShowAt(9.5, late), "3>4@0.5");
  EXPECT_EQ(probe.ShowAt(15, late), "4");

  // After standing still, it starts from the present.
  const auto last = RecordOf({LevelSnapshot(22, 5, Kind::Final), LevelSnapshot(24, 6, Kind::First)});
  EXPECT_EQ(probe.ShowAt(20, last), "4>5@0");
  // A Final snapshot still shows its value before the deactivation. Nothing is shown from then
  // until the First one at 24, which sets 6 outright instead of blending from 5.
  EXPECT_EQ(probe.ShowAt(22, last), "5 off");
  EXPECT_EQ(probe.ShowAt(23, last), "");
  EXPECT_EQ(probe.ShowAt(24, last), "on 6");

  // From here on, an update that would only show level 6 again makes no call, while the blend to 7
  // and its end are still reported.
  probe.ShowOnlyChanges();
  EXPECT_EQ(probe.ShowAt(25, last), "");
  const auto changed = RecordOf({LevelSnapshot(27, 7)});
  EXPECT_EQ(probe.ShowAt(26, changed), "6>7@0");
  EXPECT_EQ(probe.ShowAt(27, changed), "7");

  // Without an item the update makes no callback and logs an error instead of throwing.
  EXPECT_EQ(probe.ShowAt(28, nullptr), "");
  EXPECT_THAT(app.TakeErrors(), ElementsAre("[BaseInterpolator<LevelComponent>] Unable to update with a item!"));
}

TEST_F(Interpolators, TurnAnAnchorTheShorterWayAndKeepItWhileSomethingHangsFromIt) {
  // From 350 to 30 degrees the shorter way is 40 degrees through zero, so the middle is 10; plain
  // averaging would give 190. The other values at half time are simple means: (2, 0, 4) and scale
  // 2.
  item->SetToGameItem(RecordOf({PlaceSnapshot(0, {0, 0, 0}, 350, 1), PlaceSnapshot(1, {4, 0, 8}, 30, 3, Kind::Final)}));
  const TransformInterpolator& shown = item->GetInterpolator<TransformInterpolator>();
  const Ref<Transform> anchor = shown.Transform();
  EXPECT_EQ(anchor->Owner().Path(), "GameView/unit");

  item->Update(Fixed::Half);
  EXPECT_EQ(anchor->Position(), Vector3(2, 0, 4));
  EXPECT_EQ(anchor->LocalScale(), Vector3(2));
  EXPECT_NEAR(anchor->EulerAngles().y, 10, 0.01);
  EXPECT_NEAR(shown.Forward().x, std::sin(glm::radians(10.0f)), 1e-4);

  // The corpse is a child of the anchor's object. The anchor has to outlast the Final snapshot at
  // 1 until this child is gone, and Position() must still answer with the last place after that.
  const Ref<SceneObject> corpse = SceneObject::Create("Corpse", &anchor->Owner());
  item->Update(1);
  app.Frames(2);
  EXPECT_TRUE(anchor);
  corpse->Destroy();
  app.Frames(2);
  EXPECT_FALSE(anchor);
  EXPECT_EQ(shown.Position(), Vector3(4, 0, 8));
}

TEST_F(Interpolators, LeaveNoAnchorOfAnEntityThatCameAndWentUnseen) {
  // Both snapshots fall between the updates at 0 and 3, so no update meets the entity while it
  // exists.
  item->SetToGameItem(RecordOf({PlaceSnapshot(1, {}, 0, 1, Kind::First), PlaceSnapshot(2, {}, 0, 1, Kind::Final)}, 2));
  item->Update(0);
  item->Update(3);
  app.Frames(2);
  EXPECT_FALSE(item->GetInterpolator<TransformInterpolator>().Transform());
}

/// Asks for a sibling of higher priority in the middle of the item's update, and then fails.
class Meddler final : public BaseInterpolator<LevelComponent> {
 public:
  using BaseInterpolator::BaseInterpolator;
  // Lies between the other two priorities in the test below, 30 and 10, so the sibling it asks for
  // is sorted in ahead of it.
  int Priority() const override { return 15; }
  int Updates = 0;

 private:
  // Counts before it throws, so a failed update is counted too. The request adds to the item's
  // interpolators while the item is going through them.
  void SetValue(const LevelComponent&) override {
    ++Updates;
    ViewItem().GetInterpolator<TransformInterpolator>();
    throw std::runtime_error("broken");
  }
};

TEST_F(Interpolators, AreEachUpdatedOnceEvenIfOneAddsAnotherOrThrows) {
  const auto member = std::make_shared<FactionMemberComponent>();
  member->SetFactionID(1);
  item->SetToGameItem(RecordOf({LevelSnapshot(0, 1), {0, Kind::First, member}}));
  const Meddler& meddler = item->GetInterpolator<Meddler>();
  const FactionInterpolator& faction = item->GetInterpolator<FactionInterpolator>();
  EXPECT_EQ(faction.FactionID(), -999);

  // The new sibling moves Meddler from the first place to the second. A walk by plain index would
  // meet it there again and count 2. The faction comes after Meddler and must get its value in
  // spite of the exception.
  item->Update(0);
  EXPECT_EQ(meddler.Updates, 1);
  EXPECT_EQ(faction.FactionID(), 1);
  EXPECT_THAT(app.TakeErrors(), ElementsAre(testing::HasSubstr("broken")));
  std::vector<int> priorities;
  for (const auto* each : item->TryGetInterpolators<IGameItemInterpolator>()) priorities.push_back(each->Priority());
  EXPECT_THAT(priorities, ElementsAre(30, 15, 10));
}

class ProbeDisplay final : public InterpolatorDisplay<LevelProbe> {
 public:
  void Animate() { Start(AnimateValueTo(10, 20)); }
  std::vector<std::string> TakeCalls() { return std::exchange(calls_, {}); }

  // What the next search finds. While it is empty the display stays hidden, and the search has to
  // be repeated for a later assignment to be noticed.
  Ref<LevelProbe> Available;

 private:
  void ShowDisplay(bool show) override { calls_.push_back(show ? "show" : "hide"); }
  void SetDisplayValue(float value) override { calls_.push_back(fmt::format("{}", value)); }
  Routine FindInterpolator() override {
    interpolator_ = Available;
    co_return;
  }
  void InitializeInterpolator() override { calls_.push_back("subscribe"); }
  void CleanInterpolator() override { calls_.push_back("unsubscribe"); }

  std::vector<std::string> calls_;
};

TEST_F(Interpolators, AreFoundByTheirDisplayWhichAnimatesInRealTime) {
  const Ref<ProbeDisplay> display = SceneObject::Create("Display")->AddComponent<ProbeDisplay>();
  app.Frames(3);
  EXPECT_THAT(display->TakeCalls(), ElementsAre("hide"));
  display->Available = &item->GetInterpolator<LevelProbe>();
  app.Frames(3);
  EXPECT_THAT(display->TakeCalls(), ElementsAre("subscribe", "show"));

  // With the time scale at 0 only real time passes, and the animation from 10 to 20 must still
  // advance with the frames of 0.25 seconds.
  Time().SetTimeScale(0);
  display->Animate();
  app.Frames(3, 0.25);
  EXPECT_THAT(display->TakeCalls(), ElementsAre("15", "20", "20"));

  // Disabling drops the animation, so no number appears among the calls. No frame runs after
  // enabling again, so the interpolator has to be found and shown within SetEnabled itself.
  display->Animate();
  display->SetEnabled(false);
  app.Frames(3);
  display->SetEnabled(true);
  EXPECT_THAT(display->TakeCalls(), ElementsAre("unsubscribe", "hide", "subscribe", "show"));
}

}  // namespace
}  // namespace game
