/*
 * Checks how a scene numbers and releases its entities, and how a graveyard collects the dead of a
 * battle. Entities are compared by their ids, in the order of the set.
 */
#include "simulation/match/scene.h"

#include <gmock/gmock.h>

#include "tests/simulation/battle.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> Ids(const IReadOnlyEntitySet& set) {
  std::vector<std::string> ids;
  for (const Entity* entity : set) ids.push_back(entity->UID());
  return ids;
}

TEST(Scene, NumbersWhatItMakes) {
  EntitySet library(false);
  Entity blueprint("knight"), gate("gate"), rules("rules");
  library.Register(&blueprint);
  Scene scene(&library, nullptr, nullptr, {&gate, &rules});
  EXPECT_EQ(GetOriginalEntityUID(scene.Get("0")), "gate");
  EXPECT_EQ(GetOriginalEntityUID(scene.Get("1")), "rules");

  // A failed spawn returns null and uses up no number, so the knight gets 2, right behind the gate
  // and the rules. GetEntityID does take one, which moves the next entity on to 4.
  EXPECT_EQ(scene.Spawn("dragon", nullptr), nullptr);
  EXPECT_EQ(scene.Spawn("", nullptr), nullptr);
  EXPECT_EQ(scene.Spawn("knight", nullptr)->UID(), "2");
  EXPECT_EQ(scene.GetEntityID(), "3");
  EXPECT_EQ(scene.SpawnEmpty(nullptr)->UID(), "4");

  scene.Dispose();
  EXPECT_THAT(Ids(scene), IsEmpty());
  EXPECT_THAT(Ids(library), ElementsAre("knight"));
}

TEST(Graveyard, TakesTheDeadAtOnce) {
  Battle battle({StoredEntity("knight", Health(100)), StoredEntity("ghost", core::DeadComponent())});
  Entity* knight = battle.Place("knight", &battle.Attackers, {});
  knight->TryGetComponent<HealthComponent>()->Kill();
  // The ghost is dead from the start, so it goes to the graveyard without being killed.
  battle.Place("ghost", &battle.Attackers, {});
  EXPECT_THAT(Ids(battle.ActiveEntities), IsEmpty());
  EXPECT_THAT(Ids(battle.Dead), ElementsAre("0", "1"));
  battle.Dead.Dispose();
  EXPECT_FALSE(knight->HasComponent<HealthComponent>());
}

}  // namespace
}  // namespace game
