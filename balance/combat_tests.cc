#include "balance/combat_tests.h"

#include <fmt/format.h>

#include <stdexcept>

#include "schemas/physics.pb.h"
#include "schemas/units.pb.h"
#include "simulation/combat/health_component.h"
#include "simulation/entities/any_utils.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/faction_member_component.h"
#include "simulation/match/player_faction.h"
#include "simulation/navigation/flock_member_component.h"
#include "simulation/physics/collider_components.h"
#include "simulation/sieges/quantum_gate_component.h"
#include "simulation/sieges/zoziz.h"
#include "simulation/units/unit_tags.h"

namespace game {
namespace {

constexpr Fixed MAX_DURATION = 99;  // of the tests that wait for one side to fall

constexpr Fixed SPEED_DISTANCE = 30;
constexpr Fixed SPEED_MAX_DURATION = 30;

constexpr Fixed WARMUP_DURATION = 5;
constexpr Fixed TEST_DURATION = 15;

/// A match in which the unit has just been deployed. What `Place` adds belongs to the neutral side.
class TestMatch {
 public:
  TestMatch(const BattleData& data, const std::vector<Entity*>& dummies, const Entity* unit, int32_t level) {
    EntitySet blueprints(data.Blueprints());
    blueprints.RegisterBatch(dummies);
    core::ZozizPlayer player;
    core::PlayableUnit* owned = player.mutable_army()->add_units();
    owned->set_id(unit->UID());
    owned->set_level(level);
    const Entity noObjectives(NewEntityId());
    model_ = std::make_unique<GameModel>(0, CombatTestUtils::CreateTestZoziz(), &noObjectives, std::vector{player},
                                         blueprints, GameConfig(data.Data().game));
    deployPoint_ = Player()->DeployArea.Clamp(Fixed2::Zero, unit, 0).X0Y();
    Player()->Deploy(unit->UID(), deployPoint_);
  }

  PlayerFaction* Player() const { return model_->GetPlayerFaction(0); }
  Faction* Opponents() const {
    return model_->FactionManager()->GetFaction(FactionMemberComponent::NEUTRAL_FACTION_ID);
  }
  Fixed Time() const { return model_->CurrentTime(); }
  void SimulateFrame() { model_->SimulateFrame(); }

  /// Returns null if there is no such blueprint.
  Entity* Place(const std::string& blueprint, const Fixed3& offset, int32_t level = 0) {
    return model_->Scene()->Spawn(blueprint, [&](Entity* entity) {
      SetTransform(entity, deployPoint_ + offset, Fixed3::Zero);
      if (level > 0) SetRuntimeLevel(entity, level);
      SetFaction(entity, Opponents());
    });
  }

  /// Returns false if the player has nothing to aim.
  bool AimAt(const Entity* target) {
    for (Entity* group : *Player()) {
      if (!IsAimGroup(group)) continue;
      StartAiming(group);
      SetAim(group, GetAimTarget(target));
      StopAiming(group);
      return true;
    }
    return false;
  }

  /// Lets both sides fight until one of them has no units left, and returns the time.
  Fixed FightUntilGone(const Faction* side) {
    while (side->HasUnitsInScene() && Time() < MAX_DURATION) {
      for (const Entity* opponent : *Opponents()) {
        if (!IsUnit(opponent)) continue;
        AimAt(opponent);
        break;
      }
      SimulateFrame();
    }
    return Time();
  }

 private:
  std::unique_ptr<GameModel> model_;
  Fixed3 deployPoint_;
};

}  // namespace

ICombatTest::ICombatTest(std::string name, std::string description, CombatTestType type, std::string dataUnit,
                         const BattleData& data)
    : Name(std::move(name)),
      Description(std::move(description)),
      Type(type),
      DataUnit(std::move(dataUnit)),
      data_(data) {
  if (GameConfig(data.Data().game).FrameDuration() <= 0) {
    throw std::invalid_argument("[ICombatTest] Frames need a duration above 0");
  }
}

KillCombatTest::KillCombatTest(std::string name, std::string description, const BattleData& data,
                               std::vector<Target> targets)
    : ICombatTest(std::move(name), std::move(description), CombatTestType::LowerBetter, "sec", data),
      targets_(std::move(targets)) {}

Fixed KillCombatTest::RunTest(const Entity* unit, int32_t level) const {
  std::vector<Entity*> dummies;
  for (const Target& target : targets_) dummies.push_back(target.Dummy.get());
  TestMatch match(data_, dummies, unit, level);
  for (const Target& target : targets_) match.Place(target.Dummy->UID(), target.TargetOffset);
  return match.FightUntilGone(match.Opponents());
}

SurviveCombatTest::SurviveCombatTest(std::string name, std::string description, const BattleData& data,
                                     std::vector<Target> targets)
    : ICombatTest(std::move(name), std::move(description), CombatTestType::HigherBetter, "sec", data),
      targets_(std::move(targets)) {}

Fixed SurviveCombatTest::RunTest(const Entity* unit, int32_t level) const {
  TestMatch match(data_, {}, unit, level);
  for (const Target& target : targets_) match.Place(target.TargetUID, target.TargetOffset, target.TargetLevel);
  return match.FightUntilGone(match.Player());
}

SpeedCombatTest::SpeedCombatTest(std::string name, const BattleData& data, std::shared_ptr<Entity> dummy)
    : ICombatTest(std::move(name), fmt::format("Dist {}m", SPEED_DISTANCE.ToString()), CombatTestType::LowerBetter,
                  "sec", data),
      dummy_(std::move(dummy)) {}

Fixed SpeedCombatTest::RunTest(const Entity* unit, int32_t level) const {
  TestMatch match(data_, {dummy_.get()}, unit, level);
  const Entity* target = match.Place(dummy_->UID(), {0, 0, SPEED_DISTANCE});
  const Fixed health = GetHealth(target);
  bool hasAimed = false;
  while (match.Time() < SPEED_MAX_DURATION) {
    hasAimed = hasAimed || match.AimAt(target);
    match.SimulateFrame();
    if (GetHealth(target) < health) return match.Time();
  }
  return SPEED_MAX_DURATION;
}

DpsCombatTest::DpsCombatTest(std::string name, const BattleData& data, std::shared_ptr<Entity> dummy)
    : ICombatTest(std::move(name),
                  fmt::format("Sim {}s, {}s Warm", TEST_DURATION.ToString(), WARMUP_DURATION.ToString()),
                  CombatTestType::HigherBetter, "dps", data),
      dummy_(std::move(dummy)) {}

Fixed DpsCombatTest::RunTest(const Entity* unit, int32_t level) const {
  TestMatch match(data_, {dummy_.get()}, unit, level);
  const Entity* target = match.Place(dummy_->UID(), {0, 0, IsZozizEngine(unit) ? 25 : 2});
  Fixed healthAfterWarmup = GetHealth(target);
  bool hasAimed = false;
  while (match.Time() - WARMUP_DURATION < TEST_DURATION) {
    hasAimed = hasAimed || match.AimAt(target);
    match.SimulateFrame();
    if (match.Time() <= WARMUP_DURATION) healthAfterWarmup = GetHealth(target);
  }
  return (healthAfterWarmup - GetHealth(target)) / (match.Time() - WARMUP_DURATION);
}

std::shared_ptr<Entity> CombatTestUtils::CreateTargetDummy(Fixed health, Fixed armor, bool bio, bool tech,
                                                           bool quantumGate, bool taunt) {
  auto dummy = std::make_shared<Entity>(NewEntityId());
  dummy->AddComponent<FlockMemberComponent>([](FlockMemberComponent* member) {
    *member->MutableStored()->mutable_sradius() = ToStored(1);
    *member->MutableStored()->mutable_sweight() = ToStored(1);
  });
  dummy->AddComponent<HealthComponent>([&](HealthComponent* body) {
    *body->MutableStored()->add_smaxhealth() = ToStored(health);
    *body->MutableStored()->add_sarmor() = ToStored(armor);
  });
  dummy->AddComponent<CapsuleColliderComponent>([](CapsuleColliderComponent* collider) {
    *collider->MutableStored()->mutable_scenter() = ToStored(Fixed3(0, 2, 0));
    *collider->MutableStored()->mutable_sradius() = ToStored(1);
    *collider->MutableStored()->mutable_sheight() = ToStored(2);
  });
  if (quantumGate) {
    dummy->AddComponent<QuantumGateComponent>();
  } else {
    dummy->AddComponent<DummyUnitComponent>();
  }
  if (bio) dummy->AddComponent<BioComponent>();
  if (tech) dummy->AddComponent<TechComponent>();
  if (taunt) GiveTaunt(dummy.get(), 9999);
  dummy->Freeze();
  return dummy;
}

core::Zoziz CombatTestUtils::CreateTestZoziz() {
  core::Zoziz plain = CreateZoziz();
  *plain.mutable_settings() = ZozizSettings::CreateDefault();
  core::Entity* ground = plain.add_entitydata();
  ground->set_uid(NewEntityId());
  core::BoxColliderComponent soil;
  *soil.mutable_scenter() = ToStored(Fixed3(0, -3, 0));
  *soil.mutable_ssize() = ToStored(Fixed3(150, 6, 150));
  AnyUtils::Set(ground->add_scomponents(), soil);
  AnyUtils::Set(ground->add_scomponents(), core::EnvironmentComponent());
  return plain;
}

}  // namespace game
