#include <gmock/gmock.h>

#include "simulation/entities/entity_extensions.h"
#include "simulation/physics/collider_components.h"

namespace game {
namespace {

TEST(EntityQueries, AimAtTheMiddleOfWhatHasNoTarget) {
  Entity entity("a");
  EXPECT_EQ(GetAimTarget(&entity), Fixed3::Zero);
  SetPosition(&entity, {1, 0, 0});
  entity.AddComponent<BoxColliderComponent>([](BoxColliderComponent* box) {
    box->SetCenter({0, 2, 0});
    box->SetSize({2, 4, 2});
  });
  EXPECT_EQ(GetAimTarget(&entity, 5), Fixed3(1, 2, 0));
  EXPECT_EQ(GetHealthBarOffset(&entity), 4);
}

TEST(EntityQueries, StandOnTheGroundUpToASmallHeight) {
  for (const auto& [height, isGrounded] :
       {std::pair(Fixed(-7), true), {Fixed::SmallNumber, true}, {Fixed::SmallNumber + Fixed::Epsilon, false}}) {
    Entity entity("a");
    SetPosition(&entity, {0, height, 0});
    EXPECT_EQ(IsGrounded(&entity), isGrounded) << height.ToString();
  }
}

}  // namespace
}  // namespace game
