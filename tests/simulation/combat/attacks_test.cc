#include "simulation/combat/capabilities.h"
#include "tests/simulation/battle.h"

namespace game {
namespace {

using testing::ElementsAre;

core::Entity Knight() {
  core::AnimationComponent clips;
  *clips.add_animations() = Clip("strike", 1, {Fixed::Half});
  core::MeleeUnitComponent sword;
  sword.add_regularattackanimations("strike");
  *sword.mutable_sdamagepersecond() = Levels({20});
  sword.set_sexplosion("blow");
  return StoredEntity("knight", Health(100), Body(1), clips, sword);
}

core::Entity Blow() {
  core::DamageComponent blow;
  *blow.mutable_sdamageradius() = ToStored(2);
  blow.set_falloff(core::NoFalloff);
  blow.set_faction(core::Opponent);
  return StoredEntity("blow", blow);
}

TEST(Attacks, MeleeStrikesWhenItsClipHits) {
  Battle battle({Knight(), Blow()});
  Entity* attacker = battle.Place("knight", &battle.Attackers, {0, 0, 0});
  Entity* target = battle.Place("knight", &battle.Defenders, {1, 0, 0});
  Attack attack = attacker->TryGetComponent<IAttackComponent>()->CreateAttack(target);
  battle.Time.Record(battle.Time.CurrentTime(), attack.Execute);
  battle.RunUntil(2);
  EXPECT_THAT(battle.Log, ElementsAre("0.25 knight appears", "0.25 knight appears", "0.75 blow appears",
                                      "0.75 knight 100 > 80", "0.75 blow leaves"));
}

}  // namespace
}  // namespace game
