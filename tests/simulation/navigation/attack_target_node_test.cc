#include "simulation/navigation/attack_target_node.h"

#include <gmock/gmock.h>

#include "simulation/abilities/stat_modifiers.h"
#include "simulation/combat/capabilities.h"
#include "simulation/combat/health_component.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"
#include "tests/components.h"

namespace game {
namespace {

using testing::ElementsAre;

class CountingBow final : public TestComponent<CountingBow>, public IAttackComponent {
 public:
  Recorder* Time = nullptr;
  Fixed Duration;
  std::vector<std::string> Log;

  Fixed Range() const override { return 0; }
  Attack CreateAttack(Entity*) override {
    return {Duration, [this] { Log.push_back(Time->CurrentTime().ToString()); }};
  }
  void Interrupt() override { Log.push_back("interrupted"); }
};

/// Attacks from time 0.25 on. Frames last 1/8 second.
struct Bowman final : IRecordable {
  game::Recorder Time{Fixed(1) / 8};
  Entity Unit{"archer"}, Target{"target"};
  BrainData Data{&Target};
  CountingBow* Weapon;
  std::unique_ptr<AttackTargetNode> Node;
  std::string Results;

  Bowman(Fixed duration, AttackTargetNode::Manner manner = {}) {
    RegisterTestComponent<CountingBow>();
    Weapon = Unit.AddComponent<CountingBow>();
    Weapon->Time = &Time;
    Weapon->Duration = duration;
    Node = std::make_unique<AttackTargetNode>("", &Unit, &Data, &Time, manner);
    Time.Update();
    Time.Register(this);
  }

  void Update() override {
    Node->Update();
    Results += Node->Execute() == NodeResult::Running ? 'r' : 'f';
  }
  void Run(int frames) {
    for (int i = 0; i < frames; ++i) Time.Update();
  }
};

TEST(AttackTargetNode, BeginsEachAttackWhenTheLastOneIsDue) {
  Bowman archer(Fixed(5) / 16);
  archer.Run(5);
  EXPECT_THAT(archer.Weapon->Log, ElementsAre("0.25", "0.5625", "0.8125"));
  EXPECT_EQ(archer.Results, "rrrrr");

  Bowman slow(Fixed(1) / 8);
  slow.Unit.AddComponent<TimeModifierComponent>(
      [](auto* slowness) { *slowness->MutableStored()->mutable_smodifier() = Levels({Fixed::Half}); });
  slow.Run(4);
  EXPECT_THAT(slow.Weapon->Log, ElementsAre("0.25", "0.4375", "0.5625", "0.6875"));

  Bowman quick(0);
  quick.Run(2);
  EXPECT_THAT(quick.Weapon->Log, ElementsAre("0.25", "0.375"));
  EXPECT_EQ(quick.Results, "ff");
}

TEST(AttackTargetNode, StopsWhenItsTargetIsGone) {
  Bowman committed(Fixed(3) / 8);
  committed.Run(1);
  EXPECT_FALSE(committed.Node->Interuptable());
  committed.Target.AddComponent<DeadComponent>();
  committed.Run(3);
  EXPECT_THAT(committed.Weapon->Log, ElementsAre("0.25", "interrupted"));
  EXPECT_EQ(committed.Results, "rrrf");

  Bowman flexible(Fixed(3) / 8, {.InteruptableDuringAttack = true});
  flexible.Run(1);
  EXPECT_TRUE(flexible.Node->Interuptable());
  flexible.Data.Target = nullptr;
  flexible.Run(1);
  EXPECT_THAT(flexible.Weapon->Log, ElementsAre("0.25", "interrupted"));
}

TEST(AttackTargetNode, MayTurnToItsTarget) {
  for (const bool faces : {true, false}) {
    Bowman archer(1, {.FaceAttacker = faces});
    SetPosition(&archer.Target, {5, 2, 0});
    archer.Run(1);
    EXPECT_EQ(GetForward(&archer.Unit).X > Fixed(0.99), faces);
  }
}

TEST(AttackTargetNode, StaysTurnedToWhereItsTargetWas) {
  Bowman archer(1, {.FaceAttacker = true});
  SetPosition(&archer.Unit, {1, 0, 0});
  SetPosition(&archer.Target, {5, 0, 0});
  archer.Run(1);
  archer.Target.Dispose();
  archer.Run(1);
  EXPECT_GT(GetForward(&archer.Unit).X, Fixed(0.99));
}

TEST(AttackTargetNode, FailsWithoutAWeapon) {
  Bowman archer(1);
  archer.Unit.DestroyComponent(archer.Weapon);
  archer.Node =
      std::make_unique<AttackTargetNode>("", &archer.Unit, &archer.Data, &archer.Time, AttackTargetNode::Manner());
  archer.Run(1);
  EXPECT_EQ(archer.Results, "f");
}

}  // namespace
}  // namespace game
