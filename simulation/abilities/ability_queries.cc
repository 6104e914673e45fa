/*
 * Helpers that attach spawners and invisibility to an entity, restart its dynamos, and read back
 * which units it will spawn. The settings go into each component's stored data inside the callback
 * given to AddComponent, with fixed-point values converted by ToStored.
 */
#include "simulation/abilities/dynamos.h"
#include "simulation/abilities/entity_spawner_component.h"
#include "simulation/abilities/invisiblity_component.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/math/stored_fixed.h"

namespace game {

void ResetDynamo(Entity* entity) {
  // Only the entity's own dynamos: a blueprint's never run, and other matches read them.
  for (BaseDynamoComponent* dynamo : entity->GetOwnComponents<BaseDynamoComponent>()) dynamo->Reset();
}

// Describes a single wave, in which all units share the time, id and level.
void AddSpawn(Entity* entity, const Fixed3& spawnOffset, Fixed time, const std::string& unitId, int32_t unitAmount,
              int32_t level) {
  entity->AddComponent<EntitySpawnerComponent>([&](EntitySpawnerComponent* spawner) {
    core::EntitySpawnerComponent* stored = spawner->MutableStored();
    *stored->mutable_sspawnoffset() = ToStored(spawnOffset);
    EntitySpawnerComponent::SpawnWave* wave = stored->add_waves();
    *wave->mutable_stime() = ToStored(time);
    // A wave has no amount, so 3 units become 3 equal entries. An amount of 0 leaves the wave
    // empty.
    for (int32_t i = 0; i < unitAmount; ++i) {
      auto* unit = wave->add_unitspawns();
      unit->set_sunitid(unitId);
      unit->set_level(level);
    }
  });
}

void AddSpawn(Entity* entity, Fixed time, const std::string& unitId, int32_t unitAmount, int32_t level) {
  AddSpawn(entity, Fixed3(0, 0, 2), time, unitId, unitAmount, level);
}

std::vector<std::string> GetSpawnedUnitIds(const Entity* entity, Fixed beforeSpawnTime) {
  std::vector<std::string> ids;
  const auto* spawner = entity->TryGetComponent<EntitySpawnerComponent>();
  if (!spawner) return ids;
  for (const auto& wave : spawner->Stored().waves()) {
    // A wave at exactly the given time is included: for a time of 5, waves at 3 and 5 count and
    // one at 6 doesn't.
    if (EntitySpawnerComponent::Time(wave) > beforeSpawnTime) continue;
    // Ids repeat once for each unit, so the result also tells how many there are.
    for (const auto& unit : wave.unitspawns()) ids.push_back(unit.sunitid());
  }
  return ids;
}

void GiveInvisiblity(Entity* entity, Fixed duration) {
  entity->AddComponent<InvisiblityComponent>([duration](InvisiblityComponent* invisibility) {
    *invisibility->MutableStored()->add_sduration() = ToStored(duration);
  });
}

}  // namespace game
