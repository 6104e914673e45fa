#include "simulation/entities/entity.h"

#include "simulation/entities/blueprint_components.h"
#include "simulation/entities/entity_library.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/physics/transform_component.h"
#include "simulation/units/level_component.h"
#include "tests/components.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::ThrowsMessage;

core::LevelComponent Level(int32_t level) {
  core::LevelComponent stored;
  stored.set_slevel(level);
  return stored;
}

core::InstanceComponent InstanceOf(const std::string& blueprint) {
  core::InstanceComponent stored;
  stored.set_sblueprint(blueprint);
  return stored;
}

core::UpgradableComponent UpgradableTo(int32_t level) {
  core::UpgradableComponent stored;
  stored.set_smaxlevel(level);
  return stored;
}

TEST(Entity, SmokeFallsBackToItsBlueprint) {
  core::EntityLibrary stored;
  *stored.add_sentities() = StoredEntity("knight", Level(3), UpgradableTo(9), core::TransformComponent());
  const auto library = std::make_unique<EntityLibrary>(stored);
  Entity placed(StoredEntity("placed", InstanceOf("knight"), Level(5)));
  placed.SetEntityLibrary(library.get());
  EXPECT_EQ(placed.TryGetComponent<LevelComponent>()->Level(), 5);
  EXPECT_EQ(placed.TryGetComponent<UpgradableComponent>()->MaxLevel(), 9);
  int observable = 0;
  for (IObservable* each : placed.GetComponents<IObservable>()) observable += each != nullptr;
  EXPECT_EQ(observable, 2);
  const auto copy = placed.FlattenedCopy("0");
  EXPECT_EQ(copy->TryGetComponent<CloneComponent>()->OriginalEntityUID(), "placed");
}

}  // namespace
}  // namespace game
