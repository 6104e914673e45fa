/*
 * These tests run a physics system on a scene and check how it groups colliders, hands itself to
 * components and answers ray and sphere queries. Entities enter through the scene's Register,
 * which the system follows, so colliders are added to an entity before it is registered. The
 * queries take a group of colliders and an optional filter; those that return lists write them to
 * a vector shared by the fixture. The last test compares the queries with a plain loop over all
 * colliders in a random scene.
 */
#include "simulation/physics/physics_system.h"

#include <gmock/gmock.h>

#include "simulation/entities/entity_extensions.h"
#include "simulation/math/rng.h"
#include "simulation/physics/collider_components.h"
#include "simulation/units/unit_tags.h"
#include "tests/components.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using ID = ColliderGroups::ID;

constexpr Fixed EPSILON = Fixed::Epsilon;

class Turret final : public TestComponent<Turret>, public IPhysicsInteractor {
 public:
  int registrations = 0;
  // The parameter type needs its namespace, because within the class PhysicsSystem names the
  // inherited method. The base call stays in, so that the override adds counting without replacing
  // the usual registration.
  void RegisterPhysicsSystem(game::PhysicsSystem* physics) override {
    IPhysicsInteractor::RegisterPhysicsSystem(physics);
    ++registrations;
  }
};

// Members are destroyed in reverse order: the system goes before the scene it points to, and both
// go before the entities.
class PhysicsSystemTest : public testing::Test {
 protected:
  // Entities live on the heap, so the returned pointers stay valid while the vector grows. The
  // caller still has to register the entity with the scene.
  Entity* Add(const std::string& id) { return entities.emplace_back(std::make_unique<Entity>(id)).get(); }

  /// A sphere with a radius of 1.
  Entity* AddBall(const std::string& id, const Fixed3& position) {
    Entity* entity = Add(id);
    SetPosition(entity, position);
    entity->AddComponent<SphereColliderComponent>()->SetRadius(1);
    scene.Register(entity);
    return entity;
  }

  // Keeps the order of the colliders, since the tests check order as well as content. It is a
  // template so that it takes both the system's own groups and the result vector.
  template <class Colliders>
  static std::vector<std::string> Owners(const Colliders& colliders) {
    std::vector<std::string> owners;
    for (const ICollider3D* collider : colliders) owners.push_back(collider->Owner()->UID());
    return owners;
  }

  std::vector<std::unique_ptr<Entity>> entities;
  EntitySet scene{false};
  PhysicsSystem physics{&scene};
  std::vector<ICollider3D*> found;
};

TEST_F(PhysicsSystemTest, GroupsCollidersByWhatTheirOwnersAreWhenTheyCome) {
  Entity* wall = AddBall("wall", {});
  for (const bool isUnit : {false, true}) {
    for (const bool isEnvironment : {false, true}) {
      Entity* entity = Add(std::string(isUnit ? "unit" : "") + (isEnvironment ? "ground" : ""));
      if (isUnit) entity->AddComponent<DummyUnitComponent>();
      if (isEnvironment) entity->AddComponent<EnvironmentComponent>();
      entity->AddComponent<BoxColliderComponent>();
      scene.Register(entity);
    }
  }
  // The wall is already registered, so this does not move it to another group. It stays an
  // obstacle until it is unregistered and registered again, and then joins the end of the
  // environment group.
  wall->AddComponent<EnvironmentComponent>();
  EXPECT_THAT(Owners(physics.GetColliders(ID::All)), ElementsAre("wall", "", "ground", "unit", "unitground"));
  // Obstacles are colliders whose owner is neither a unit nor environment. An owner that is both
  // counts as environment.
  EXPECT_THAT(Owners(physics.GetColliders(ID::Obstacles)), ElementsAre("wall", ""));
  EXPECT_THAT(Owners(physics.GetColliders(ID::Environment)), ElementsAre("ground", "unitground"));

  scene.Unregister(wall);
  scene.Register(wall);
  EXPECT_THAT(Owners(physics.GetColliders(ID::Environment)), ElementsAre("ground", "unitground", "wall"));
  physics.Dispose();
  EXPECT_THAT(Owners(physics.GetColliders(ID::All)), IsEmpty());
}

TEST_F(PhysicsSystemTest, HandsItselfToWhoeverAsks) {
  RegisterTestComponent<Turret>();
  Entity* entity = AddBall("", {});
  auto* early = entity->AddComponent<Turret>();
  // The new system also registers with components that are already in the scene, which is the
  // second registration of the early turret. The late one gets both when it is added.
  PhysicsSystem second(&scene);
  auto* late = entity->AddComponent<Turret>();
  EXPECT_EQ(early->registrations, 2);
  EXPECT_EQ(late->registrations, 2);
  // The system that registered last replaces the one before.
  EXPECT_EQ(early->PhysicsSystem(), &second);
  second.Dispose();
  // With the second system disposed, registering the entity again leaves the first as the one that
  // hands itself out.
  scene.Unregister(entity);
  scene.Register(entity);
  EXPECT_EQ(early->PhysicsSystem(), &physics);
}

TEST_F(PhysicsSystemTest, FindsTheNearestHit) {
  AddBall("far", {9, 0, 0});
  AddBall("near", {5, 0, 0});
  AddBall("twin", {5, 0, 0});
  AddBall("behind", {-5, 0, 0});
  // Makes a filter that refuses colliders whose owner's id begins with the given text. A filter
  // returns true for colliders that may be hit.
  const auto no = [](const char* id) {
    return [id](const ICollider3D* collider) { return !collider->Owner()->UID().starts_with(id); };
  };
  const Ray3D ray({}, Fixed3::Right);
  // The spheres at x = 5 have their surface at 4, and that distance is inclusive: a limit of 4
  // hits, one EPSILON less misses. Of two equal hits the collider registered first wins. A pair of
  // points limits the ray to the segment between them: from y = 9 down to y = 1 it just touches
  // the far sphere after 8. A miss has the largest time and a zero normal.
  const struct {
    PhysicsSystem::Hit hit;
    const char* owner;
    Fixed time;
    Fixed3 normal;
  } cases[] = {
      {physics.Raycast(ID::All, ray, 100), "near", 4, Fixed3::Left},
      {physics.Raycast(ID::All, ray, 4), "near", 4, Fixed3::Left},
      {physics.Raycast(ID::All, ray, 4 - EPSILON), "", Fixed::MaxValue, {}},
      {physics.Raycast(ID::All, ray, 100, no("near")), "twin", 4, Fixed3::Left},
      {physics.Raycast(ID::All, ray, 100, no("")), "", Fixed::MaxValue, {}},
      {physics.Raycast(ID::Environment, ray, 100), "", Fixed::MaxValue, {}},
      {physics.Raycast(ID::All, {7, 9, 0}, {7, 0, 0}), "", Fixed::MaxValue, {}},
      {physics.Raycast(ID::All, {9, 9, 0}, {9, 1, 0}), "far", 8, Fixed3::Up},
      {physics.Raycast(ID::All, {9, 9, 0}, {9, 1 + EPSILON, 0}), "", Fixed::MaxValue, {}},
      {physics.Raycast(ID::All, {9, 0, 0}, {9, 0, 0}), "far", 0, Fixed3::Back},  // a zero-length ray points forward
      {physics.Raycast(ID::All, {9, 0, -2}, {9, 0, -2}), "", Fixed::MaxValue, {}},
      {physics.Raycast({physics.GetColliders(ID::Environment), physics.GetColliders(ID::Obstacles)}, ray, 100), "near",
       4, Fixed3::Left},
  };
  for (const auto& [hit, owner, time, normal] : cases) {
    // The collider is read only after a hit, as a miss has none to ask for its owner.
    EXPECT_EQ(hit ? hit.collider->Owner()->UID() : "", owner);
    EXPECT_EQ(hit.time, time) << owner;
    EXPECT_EQ(hit.surfaceNormal, normal) << owner;
  }
}

TEST_F(PhysicsSystemTest, ListsAllHitsInTheOrderOfTheColliders) {
  AddBall("far", {9, 0, 0});
  AddBall("near", {5, 0, 0});
  AddBall("beside", {5, 0, 3});
  const Ray3D ray({}, Fixed3::Right);
  // The far sphere comes first although it is hit later, because results follow the order of
  // registration. Its surface is at 8, which the limit includes, while the third sphere lies 3
  // beside the ray.
  physics.RaycastAll(ID::All, ray, 8, &found);
  EXPECT_THAT(Owners(found), ElementsAre("far", "near"));
  physics.RaycastAll(ID::All, ray, 7, &found);
  EXPECT_THAT(Owners(found), ElementsAre("near"));
  // The vector still holds the last result here, so this also shows that a query clears it first.
  physics.RaycastAll(ID::All, ray, 3, &found);
  EXPECT_THAT(found, IsEmpty());
}

TEST_F(PhysicsSystemTest, FindsWhatIsNear) {
  AddBall("low", {3, 0, 0});
  AddBall("high", {3, 9, 0});
  // The distance counts to the closest point and is inclusive: the low sphere starts at x = 2.
  // With ignoreY only the height of that point is dropped. For the high sphere it lies at x of
  // about 2.68, so a radius of 3 finds it and 2 does not. A radius of zero or less asks which
  // colliders contain the position, and then height counts even with ignoreY.
  const struct {
    Fixed3 position;
    Fixed radius;
    bool ignoreY;
    std::vector<std::string> owners;
  } cases[] = {
      {{}, 2, false, {"low"}},        {{}, 2 - EPSILON * 2, false, {}}, {{}, 3, true, {"low", "high"}},
      {{}, 2, true, {"low"}},  // the high sphere's closest point is on its underside
      {{3, 9, 0}, 0, true, {"high"}}, {{3, 9, 0}, -5, false, {"high"}}, {{3, 5, 0}, 0, true, {}},
  };
  for (const auto& [position, radius, ignoreY, owners] : cases) {
    physics.OverlapSphere(ID::All, position, radius, ignoreY, &found);
    EXPECT_EQ(Owners(found), owners) << position.ToString() << " " << radius.ToString() << " " << ignoreY;
  }
  physics.OverlapSphere(ID::All, {}, 100, false, &found, [](const ICollider3D*) { return false; });
  EXPECT_THAT(found, IsEmpty());
}

TEST_F(PhysicsSystemTest, SeesThatCollidersMoved) {
  Entity* entity = Add("");
  entity->AddComponent<SphereColliderComponent>()->SetRadius(1);
  scene.Register(entity);
  // Requires both kinds of query to agree, so a stale place in either of them fails the test. The
  // radius of 0 tests whether the position lies inside the sphere.
  const auto isAt = [&](const Fixed3& position) {
    physics.OverlapSphere(ID::All, position, 0, false, &found);
    return !found.empty() && physics.Raycast(ID::All, position + Fixed3::Up * 9, position);
  };
  EXPECT_TRUE(isAt({}));
  for (const Fixed3& position : {Fixed3(5, 0, 0), Fixed3(-5, 0, 0)}) {  // the first gives the entity its transform
    SetPosition(entity, position);
    EXPECT_TRUE(isAt(position));
    EXPECT_FALSE(isAt({}));
  }
}

/// Culling by bounds must not change any result, even where a ray's hit times overflow, and whether or not somebody has
/// asked for the shapes since they moved.
TEST_F(PhysicsSystemTest, SaysWhatTheShapesSay) {
  // The fixed seed gives the same scene and the same queries on each run, so a failure can be
  // repeated.
  RNG random(11);
  const auto between = [&](Fixed min, Fixed max) { return RNGUtils::RandomBetween(random, min, max); };
  // The coordinates are drawn in separate statements, because the order in which function
  // arguments are evaluated is unspecified and would change the sequence.
  const auto point = [&](Fixed reach) {
    const Fixed x = between(-reach, reach);
    const Fixed y = between(-reach, reach);
    const Fixed z = between(-reach, reach);
    return Fixed3(x, y, z);
  };
  for (int i = 0; i < 150; ++i) {
    Entity* entity = Add(std::to_string(i));
    const Fixed3 position = point(30);
    const Fixed3 rotation = i % 2 == 0 ? Fixed3::Zero : point(3);
    SetTransform(entity, position, rotation);
    // One in ten colliders may be up to 600 wide, far beyond the area of 30 to each side in which
    // they are placed, so large and small bounds are mixed.
    const Fixed size = between(1, i % 10 == 0 ? 600 : 12) + EPSILON;
    if (i % 3 == 0) {
      entity->AddComponent<BoxColliderComponent>()->SetSize({size, 2, size * Fixed::Half});
    } else if (i % 3 == 1) {
      auto* capsule = entity->AddComponent<CapsuleColliderComponent>();
      capsule->SetRadius(size * Fixed::Half);
      capsule->SetHeight(3);
    } else {
      entity->AddComponent<SphereColliderComponent>()->SetRadius(size * Fixed::Half);
    }
    scene.Register(entity);
  }
  const auto& all = physics.GetColliders(ID::All);
  // Sets each entity to the position it already has. No shape changes, but the colliders are told
  // of a move, so the next query can't rely on shapes that were already worked out.
  const auto moveAll = [&] {
    for (Entity* entity : scene) SetPosition(entity, GetPosition(entity));
  };

  size_t hits = 0;
  for (int i = 0; i < 300; ++i) {
    Fixed3 direction = point(1).Normalized();
    // Every second ray runs almost along z, with x and y at most three raw steps from zero.
    // Dividing by such tiny components is what makes hit times overflow.
    if (i % 2 == 0) direction = {Fixed::FromRaw(i % 7 - 3), Fixed::FromRaw(i % 5 - 2), i % 4 == 0 ? 1 : -1};
    const Ray3D ray(point(40), direction);
    std::vector<ICollider3D*> expected;
    for (ICollider3D* collider : all) {
      const RayHit3D hit = collider->Raycast(ray);
      if (hit && hit.time <= 50) expected.push_back(collider);
    }
    // The loop above has just asked each collider for its shape. Moving them in two of three
    // rounds covers the stale case, and the remaining rounds cover the fresh one.
    if (i % 3 > 0) moveAll();
    physics.RaycastAll(ID::All, ray, 50, &found);
    ASSERT_EQ(found, expected) << ray.Origin.ToString() << ray.Direction.ToString();
    hits += found.size();

    Fixed3 position = point(40);
    Fixed radius = between(0, 20);
    if (i % 3 == 0) {  // a sphere that just touches a collider
      ICollider3D* collider = all[static_cast<size_t>(i / 3)];
      // The widest shapes reach less than 350 from their centre, so 500 to the right is outside
      // all of them. The index i / 3 stays below 100, within the 150 colliders.
      position = collider->GetBoundingBox().Center + Fixed3::Right * 500;
      radius = position.X - collider->FindClosestPoint(position).X;
    }
    const bool ignoreY = i % 2 == 0;
    expected.clear();
    for (ICollider3D* collider : all) {
      const Fixed3 way = collider->FindClosestPoint(position) - position;
      // The height is dropped from the way to the closest point, after that point was found in
      // three dimensions. Flattening the position first would give other results.
      if ((ignoreY ? way.X0Z() : way).SqrMagnitude() <= radius * radius) expected.push_back(collider);
    }
    if (i % 3 > 0) moveAll();
    physics.OverlapSphere(ID::All, position, radius, ignoreY, &found);
    ASSERT_EQ(found, expected) << position.ToString() << " " << radius.ToString();
    hits += found.size();
  }
  // Two empty lists are equal as well, so this makes sure the random queries really found
  // something.
  EXPECT_GT(hits, 1000u);
}

}  // namespace
}  // namespace game
