/*
 * These tests check how box, capsule and sphere colliders turn stored values and their entity's
 * transform into a world shape, and how they answer queries about it. Builders make the stored
 * components, and most tests then load an entity from them, move it and compare bounds, hits or
 * contained points. Colliders keep their shape between queries, so several tests depend on the
 * order in which the entity is changed and the collider is asked. The last tests cover the helpers
 * that combine all colliders of an entity.
 */
#include "simulation/physics/collider_components.h"

#include <gmock/gmock.h>

#include <thread>

#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"
#include "simulation/math/stored_fixed.h"
#include "tests/components.h"

namespace game {
namespace {

using testing::Eq;
using testing::Optional;

// Tolerance for results that went through rotation or a square root, where fixed-point rounding
// rules out exact equality.
constexpr Fixed NEAR = Fixed::SmallNumber;

// The size is the full edge length: an edge of 2 reaches 1 to each side of the centre.
core::BoxColliderComponent BoxOf(const Fixed3& center, const Fixed3& size) {
  core::BoxColliderComponent stored;
  *stored.mutable_scenter() = ToStored(center);
  *stored.mutable_ssize() = ToStored(size);
  return stored;
}

// The height excludes the round caps. With radius 0.5 and height 3 the capsule is 3 + 2 * 0.5 = 4
// long, and it stands along the y axis until its entity turns.
core::CapsuleColliderComponent CapsuleOf(const Fixed3& center, Fixed radius, Fixed height) {
  core::CapsuleColliderComponent stored;
  *stored.mutable_scenter() = ToStored(center);
  *stored.mutable_sradius() = ToStored(radius);
  *stored.mutable_sheight() = ToStored(height);
  return stored;
}

core::SphereColliderComponent SphereOf(const Fixed3& center, Fixed radius) {
  core::SphereColliderComponent stored;
  *stored.mutable_scenter() = ToStored(center);
  *stored.mutable_sradius() = ToStored(radius);
  return stored;
}

// Looks the collider up by its interface, so one loop can test all shapes. The entity keeps
// ownership, so the pointer must not outlive it.
ICollider3D* ColliderOn(const Entity& entity) { return entity.TryGetComponent<ICollider3D>(); }

TEST(Colliders, TakePlaceTurnAndScaleFromTheirEntity) {
  const Fixed half = Fixed::Half;
  // The box's centre is scaled and turned: {0, 1, 0} doubles to {0, 2, 0}, a quarter turn about z
  // makes it {-2, 0, 0}, and the position {10, 0, 5} brings it to {8, 0, 5}. The other shapes add
  // their centre unchanged, giving {10, 1, 5}. The capsule's length of 4 doubles to 8 and the turn
  // lays it along x. Without a size the bounds shrink to a point at the entity.
  const struct {
    core::Entity stored;
    Fixed3 center, size;
  } cases[] = {
      // Only the box's centre rotates with the entity.
      {StoredEntity("box", BoxOf({0, 1, 0}, {1, 1, 1})), {8, 0, 5}, {2, 2, 2}},
      {StoredEntity("capsule", CapsuleOf({0, 1, 0}, half, 3)), {10, 1, 5}, {8, 2, 2}},
      {StoredEntity("sphere", SphereOf({0, 1, 0}, half)), {10, 1, 5}, {2, 2, 2}},
      {StoredEntity("box without size", core::BoxColliderComponent()), {10, 0, 5}, {0, 0, 0}},
      {StoredEntity("capsule without size", core::CapsuleColliderComponent()), {10, 0, 5}, {0, 0, 0}},
  };
  for (const auto& [stored, center, size] : cases) {
    Entity entity(stored);
    SetTransform(&entity, {10, 0, 5}, {0, 0, Fixed::PiOver2}, {2, 2, 2});
    const AABox bounds = ColliderOn(entity)->GetBoundingBox();
    EXPECT_LT((bounds.Center - center).Magnitude(), NEAR * 2) << stored.uid() << bounds.Center.ToString();
    EXPECT_LT((bounds.Size() - size).Magnitude(), NEAR * 8) << stored.uid() << bounds.Size().ToString();
  }
}

// A sphere has one radius for three axes, so the largest scale applies to it: 0.5 * 2 = 1.
TEST(Colliders, GrowWithTheLargestScale) {
  Entity entity(StoredEntity("", SphereOf({0, 1, 0}, Fixed::Half)));
  SetTransform(&entity, {10, 0, 5}, Fixed3::Zero, {2, 1, 1});
  const Sphere& sphere = entity.TryGetComponent<SphereColliderComponent>()->GetSphere();
  EXPECT_EQ(sphere.Center(), Fixed3(10, 1, 5));
  EXPECT_EQ(sphere.Radius(), Fixed::One);
}

TEST(Colliders, FollowChangesThatAreTold) {
  Entity entity(StoredEntity("", BoxOf({0, 0, 0}, {2, 2, 2})));
  auto* box = entity.TryGetComponent<BoxColliderComponent>();
  EXPECT_TRUE(box->Contains(Fixed3::Zero));  // in world space while the entity has no transform

  // The box now spans 8 to 10 on x and leaves the origin. Had the shape from the query above been
  // kept, this would still contain it.
  SetPosition(&entity, {9, 0, 0});
  EXPECT_FALSE(box->Contains(Fixed3::Zero));
  SetPosition(&entity, {5, 0, 0});
  EXPECT_TRUE(box->Contains({5, 0, 0}));

  box->SetCenter({0, 5, 0});
  EXPECT_TRUE(box->Contains({5, 5, 0}));
  // The x edge now runs from 1 to 9 around the entity at 5, so 8 is inside. With the old edge of 2
  // it ended at 6.
  box->SetSize({8, 2, 2});
  EXPECT_TRUE(box->Contains({8, 5, 0}));
  // A quarter turn about y swings the long edge from x to z, where it reaches 4 to each side and
  // so covers z = 3.
  box->SetRotation({0, Fixed::PiOver2, 0});
  EXPECT_TRUE(box->Contains({5, 5, 3}));

  *box->MutableStored()->mutable_scenter() = ToStored(Fixed3::Zero);
  // Writing to the stored data directly does not refresh the shape. A rebuilt box would be centred
  // at y = 0 and miss this point, so changes have to go through the setters.
  EXPECT_TRUE(box->Contains({5, 5, 3}));

  // Disposing twice is allowed. Afterwards the collider no longer follows its entity and keeps its
  // last shape, as the move to the origin shows.
  box->Dispose();
  box->Dispose();
  SetPosition(&entity, Fixed3::Zero);
  EXPECT_TRUE(box->Contains({5, 5, 3}));
}

TEST(Colliders, KnowBoundsThatHoldThemWhileTheirEntityMoves) {
  const core::Entity cases[] = {StoredEntity("box", BoxOf({3, 0, 0}, {1, 1, 6})),
                                StoredEntity("capsule", CapsuleOf({0, 1, 0}, Fixed::Half, 4)),
                                StoredEntity("sphere", SphereOf({0, 1, 0}, 1))};
  for (const core::Entity& stored : cases) {
    Entity entity(stored);
    ICollider3D* collider = ColliderOn(entity);
    // Gives the entity its transform before the loop, so that each step below is a change to an
    // existing one.
    SetPosition(&entity, Fixed3::Zero);
    for (int32_t i = 0; i < 20; ++i) {
      // Called for its effect: it brings the bounds up to date, so the move that follows starts
      // from a known state.
      collider->GetBoundingBox();
      SetTransform(&entity, {i, 0, -i}, {Fixed(i) / 3, i, Fixed(i) / 7});
      // Copied before the exact bounds are requested, since that request may update what the
      // pointer refers to. After a move or turn the known bounds may be too large, but they must
      // hold the exact ones.
      const AABox known = *collider->KnownBounds();
      EXPECT_TRUE(known.Contains(collider->GetBoundingBox())) << stored.uid() << i;
    }
    // After a change of scale there are no known bounds until the shape is asked for again, so
    // callers have to handle null.
    SetScale(&entity, {2, 2, 2});
    EXPECT_EQ(collider->KnownBounds(), nullptr) << stored.uid();
  }
}

TEST(Colliders, AnswerForTheirShapeAndNotItsBounds) {
  // The corner lies inside a cube of edge 2 but about 1.56 from the centre, so outside a sphere of
  // radius 1 that has the same bounds.
  const Fixed3 corner = {Fixed(0.9), Fixed(0.9), Fixed(0.9)};
  const AABox atCorner(corner, Fixed3::One * Fixed(0.01));
  // Passes the y axis at a distance of about 1.27, which is inside the cube but beyond a radius of
  // 1.
  const Ray3D past({Fixed(0.9), 5, Fixed(0.9)}, Fixed3::Down);
  // The capsule of height 0 has the shape of a sphere, yet it reports an overlap at the corner
  // that it does not contain. Its overlap test with a box is thus coarser than its other queries.
  const struct {
    core::Entity stored;
    bool isCornerSolid, isCornerOverlapped;
  } cases[] = {
      {StoredEntity("box", BoxOf(Fixed3::Zero, {2, 2, 2})), true, true},
      {StoredEntity("capsule", CapsuleOf(Fixed3::Zero, 1, 0)), false, true},
      {StoredEntity("sphere", SphereOf(Fixed3::Zero, 1)), false, false},
  };
  for (const auto& [stored, isCornerSolid, isCornerOverlapped] : cases) {
    Entity entity(stored);
    ICollider3D* collider = ColliderOn(entity);
    EXPECT_EQ(collider->Contains(corner), isCornerSolid) << stored.uid();
    EXPECT_EQ(collider->Raycast(past).isHit, isCornerSolid) << stored.uid();
    EXPECT_EQ(collider->IsOverlapping(atCorner), isCornerOverlapped) << stored.uid();
    EXPECT_FALSE(collider->IsOverlapping(AABox({3, 0, 0}, Fixed3::One))) << stored.uid();
    // All three shapes have their top at y = 1, so a ray from y = 5 hits after 4.
    EXPECT_EQ(collider->Raycast(Ray3D({0, 5, 0}, Fixed3::Down)).time, Fixed(4)) << stored.uid();
    EXPECT_LT((collider->FindClosestPoint({0, 5, 0}) - Fixed3::Up).Magnitude(), NEAR) << stored.uid();
  }
}

// Several threads query the same blueprints at once, so the first query of a collider has to work
// under concurrent use.
TEST(CollidersThreads, OfBlueprintsAnswerTogether) {
  core::TransformComponent small;
  *small.mutable_sscale() = ToStored(Fixed3::One * Fixed::Half);
  core::EntityLibrary stored;
  *stored.add_sentities() = StoredEntity("flat", core::BoxColliderComponent(), small);
  *stored.add_sentities() = StoredEntity("house", InstanceOf("flat"), BoxOf({3, 0, 0}, {2, 2, 2}));
  *stored.add_sentities() = StoredEntity("wall", BoxOf({3, 0, 0}, {2, 2, 2}), small);
  *stored.add_sentities() = StoredEntity("nowhere", SphereOf({3, 0, 0}, 1));
  const EntityLibrary library(stored);

  std::vector<std::thread> threads;
  for (int thread = 0; thread < 4; ++thread) {
    threads.emplace_back([&] {
      // The scale of a half applies to centre and size: 3 becomes 1.5 and the half edge 0.5, so
      // the box ends at x = 2.
      EXPECT_EQ(GetBounds(library.Get("wall")).Max(), Fixed3(2, Fixed::Half, Fixed::Half));
      EXPECT_EQ(GetBounds(library.Get("nowhere")).Max(), Fixed3(4, 1, 1));
      // A base blueprint may have a box too small for a valid shape. Loading succeeds, but every query throws.
      EXPECT_THROW(GetBounds(library.Get("flat")), std::runtime_error);
      // Asked again on purpose: a failed first query must not leave behind a shape that later
      // queries would accept.
      EXPECT_THROW(GetBounds(library.Get("flat")), std::runtime_error);
    });
  }
  // The threads use the library by reference, so they must end before it goes out of scope.
  // Destroying a thread that is still joinable would also terminate the program.
  for (std::thread& thread : threads) thread.join();
}

// With the entity at z = 1 the sphere spans 4 to 6 on x and 0 to 2 on z, and the box spans -3 to
// -1 on z. Their union gives both corners below. Without colliders the bounds are the position
// with no size.
TEST(EntityBounds, HoldThePositionAndAllColliders) {
  Entity entity(StoredEntity("", SphereOf({5, 0, 0}, 1), BoxOf({0, 0, -3}, {2, 2, 2})));
  SetPosition(&entity, {0, 0, 1});
  const AABox bounds = GetBounds(&entity);
  EXPECT_EQ(bounds.Min(), Fixed3(-1, -1, -3));
  EXPECT_EQ(bounds.Max(), Fixed3(6, 1, 2));

  Entity empty("");
  SetPosition(&empty, {0, 0, 1});
  EXPECT_EQ(GetBounds(&empty), AABox({0, 0, 1}, Fixed3::Zero));
}

TEST(EntityBounds, HaveTheFirstOfTheClosestPoints) {
  // The last two colliders are both 3 away from the origin, at x = 3 and x = -3, and the earlier
  // one wins the tie. The first is 8 away, so order alone does not decide.
  Entity entity(StoredEntity("", SphereOf({0, 0, 9}, 1), SphereOf({4, 0, 0}, 1), BoxOf({-4, 0, 0}, {2, 2, 2})));
  EXPECT_THAT(ClosestPointOnColliders(&entity, Fixed3::Zero), Optional(Eq(Fixed3(3, 0, 0))));
  EXPECT_EQ(ClosestPointOnColliders(std::make_unique<Entity>("").get(), Fixed3::Zero), std::nullopt);
}

}  // namespace
}  // namespace game
