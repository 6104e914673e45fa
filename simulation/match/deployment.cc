#include "simulation/match/deployment.h"

#include "simulation/entities/entity_extensions.h"

namespace game {

void SpawnGroup(SpawnMethod* spawner, const Entity* blueprint, const Fixed2& point,
                const SpawnInitializer& initialize) {
  const Fixed angle = point == Fixed2::Zero ? 0 : Fixed2::SignedAngle(Fixed2::Down, point);
  const FixedMatrix4x3 rotation = FixedMatrix4x3::CreateYRotation(angle);
  for (const Fixed3& offset : GetDeploymentOffsets(blueprint)) {
    spawner->Spawn(blueprint->UID(), [&](Entity* entity) {
      SetTransform(entity, point.X0Y() + rotation * offset, {0, angle, 0});
      initialize(entity);
    });
  }
}

}  // namespace game
