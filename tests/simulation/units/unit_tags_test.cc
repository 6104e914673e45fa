#include "simulation/units/unit_tags.h"

#include <gmock/gmock.h>

#include "simulation/entities/entity_extensions.h"
#include "tests/components.h"

namespace game {
namespace {

TEST(UnitTags, MakeUnitsAndConstructs) {
  struct Case {
    core::Entity stored;
    bool isUnit, isConstruct;
  };
  for (const Case& each : {Case{StoredEntity("pylon", core::PylonComponent()), true, true},
                           {StoredEntity("drone", core::DroneComponent()), true, false},
                           {StoredEntity("dummy", core::DummyUnitComponent()), true, false},
                           {StoredEntity("fast", core::FastConstructComponent()), false, true},
                           {StoredEntity("heavy", core::HeavyConstructComponent()), false, true},
                           {StoredEntity("power", core::PowerComponent()), false, false}}) {
    Entity entity(each.stored);
    EXPECT_EQ(IsUnit(&entity), each.isUnit) << entity.UID();
    EXPECT_EQ(IsConstruct(&entity), each.isConstruct) << entity.UID();
  }
}

}  // namespace
}  // namespace game
