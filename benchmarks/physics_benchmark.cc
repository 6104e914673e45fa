// Collider queries in a large battle. Every projectile makes them in every frame, and every shooter makes many.
#include <benchmark/benchmark.h>

#include <memory>
#include <vector>

#include "simulation/entities/entity_set.h"
#include "simulation/math/rng.h"
#include "simulation/physics/collider_components.h"
#include "simulation/physics/physics_system.h"

namespace game {
namespace {

/// 500 units and walls, spread over an 80 by 80 battlefield.
struct ColliderField {
  ColliderField() {
    // The fixed seed makes the same battlefield each time. The order of the draws below matters
    // too: swapping two of them would move the entities and make older results useless for
    // comparison.
    RNG random(7);
    for (int i = 0; i < 500; ++i) {
      // The vector owns the entity through a pointer, so the raw pointer stays valid when the
      // vector grows.
      Entity* entity = entities.emplace_back(std::make_unique<Entity>(std::to_string(i))).get();
      const Fixed x = RNGUtils::RandomBetween(random, Fixed(-40), Fixed(40));
      const Fixed z = RNGUtils::RandomBetween(random, Fixed(-40), Fixed(40));
      const Fixed angle = RNGUtils::RandomBetween(random, Fixed::Zero, Fixed::PiTimes2);
      entity->AddComponent<TransformComponent>()->Set({x, 0, z}, {0, angle, 0});
      // Decides the shape: 0 is a box, 1 a capsule and anything else a sphere. All of them are
      // centred 1 above the ground.
      const int kind = RNGUtils::RandomBetween(random, 0, 3);
      if (kind == 0) {
        auto* box = entity->AddComponent<BoxColliderComponent>();
        box->SetCenter({0, 1, 0});
        box->SetSize({3, 2, 1});
      } else if (kind == 1) {
        auto* capsule = entity->AddComponent<CapsuleColliderComponent>();
        capsule->SetCenter({0, 1, 0});
        capsule->SetRadius(Fixed::Half);
        capsule->SetHeight(1);
      } else {
        auto* sphere = entity->AddComponent<SphereColliderComponent>();
        sphere->SetCenter({0, 1, 0});
        sphere->SetRadius(1);
      }
      // Comes last, when the entity already has its transform and its collider.
      scene.Register(entity);
    }
  }

  // The order matters: the physics system takes the address of the scene, and the entities, being
  // declared first, are destroyed after both.
  std::vector<std::unique_ptr<Entity>> entities;
  EntitySet scene{false};
  PhysicsSystem physics{&scene};
};

void RayThroughBattle(benchmark::State& state) {
  ColliderField battlefield;
  // Runs at the height of the colliders' centres and passes over the middle of the field after
  // about 36 of its 40 units.
  const Ray3D ray({-30, 1, -20}, Fixed3(3, 0, 2).Normalized());
  for (auto _ : state) {
    benchmark::DoNotOptimize(battlefield.physics.Raycast(ColliderGroups::ID::All, ray, 40));
  }
}
BENCHMARK(RayThroughBattle);

void SphereInBattle(benchmark::State& state) {
  ColliderField battlefield;
  // One vector serves all queries, so its memory can be reused.
  std::vector<ICollider3D*> found;
  for (auto _ : state) {
    battlefield.physics.OverlapSphere(ColliderGroups::ID::All, {5, 0, 5}, 8, true, &found);
    benchmark::DoNotOptimize(found.data());
  }
}
BENCHMARK(SphereInBattle);

/// The cost of rebuilding all colliders after their entities have moved.
void BoundsAfterMoves(benchmark::State& state) {
  ColliderField battlefield;
  for (auto _ : state) {
    for (const auto& entity : battlefield.entities) {
      auto* transform = entity->TryGetComponent<TransformComponent>();
      // Writes back the position that the entity already has, so the battlefield is the same in
      // each iteration.
      transform->SetPosition(transform->Position());
      // Asking for the interface finds the collider whatever its shape. The two look-ups per
      // entity are part of the measured time.
      benchmark::DoNotOptimize(entity->TryGetComponent<ICollider3D>()->GetBoundingBox());
    }
  }
}
BENCHMARK(BoundsAfterMoves);

}  // namespace
}  // namespace game
