/*
 * Drives a deployment in two steps. Update compares the match time with the spawn delay and
 * records an action for the preview, then in a later update one for the unit. The actions run
 * after the frame's update loop. previewEntity_ links the steps: SpawnPreview sets it and
 * SpawnUnit disposes it, so the preview must come first.
 */
#include "simulation/match/player_unit_spawner_component.h"

#include "simulation/configuration/game_config.h"
#include "simulation/entities/data_check.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_set.h"
#include "simulation/match/deployment.h"
#include "simulation/match/preview_components.h"
#include "simulation/match/recorder.h"

namespace game {

Fixed PlayerUnitSpawnerComponent::SpawnDelay() const {
  return Stored().has_sspawndelay() ? ToFixed(Stored().sspawndelay()) : Fixed::SmallNumber;
}

int32_t PlayerUnitSpawnerComponent::Level() const {
  return Stored().level() >= 1 ? Stored().level() : GetRuntimeLevel(Owner());
}

void PlayerUnitSpawnerComponent::Check(DataCheck* check) const {
  const Entity* blueprint = check->RequireBlueprint("sUnitId", UnitId());
  // The null test comes first because GetPreviewGraphic dereferences its argument.
  check->Require(blueprint && GetPreviewGraphic(blueprint), "sUnitId", "names nothing that has a preview");
}

void PlayerUnitSpawnerComponent::Update() {
  const Fixed now = Recorder()->CurrentTime();
  if (!isPreviewRecorded_) {
    if (now <= SpawnDelay()) return;
    isPreviewRecorded_ = true;
    Recorder()->Record(now, [this] { SpawnPreview(); });
    // The unit waits for a later update even if the input delay is zero, so previewEntity_ is set
    // when SpawnUnit runs.
    return;
  }
  // The input delay counts from SpawnDelay, not from when the preview appeared. With a spawn delay
  // of 2 and 5 input frames of 0.1, the unit is due at the first update past 2.5.
  const Fixed inputDelay = Config()->Stored().inputframedelay() * Config()->FrameDuration();
  if (now > SpawnDelay() + inputDelay) Recorder()->Record(now, [this] { SpawnUnit(); });
}

const Entity* PlayerUnitSpawnerComponent::RequireBlueprint() const {
  const Entity* blueprint = EntityLibrary()->Get(UnitId());
  if (!blueprint) {
    throw std::runtime_error("[PlayerUnitSpawnerComponent] No library-entity found with id: " + UnitId());
  }
  return blueprint;
}

void PlayerUnitSpawnerComponent::SpawnPreview() {
  const Entity* blueprint = RequireBlueprint();
  const std::optional<std::string> graphic = GetPreviewGraphic(blueprint);
  if (!graphic) {
    throw std::runtime_error("[PlayerUnitSpawnerComponent] No 'PreviewGraphicComponent' on entity: " +
                             GetDebugName(blueprint));
  }
  // The scene runs this initializer before it registers the entity, so subscribers see a finished
  // preview.
  previewEntity_ = Spawner()->SpawnEmpty([&](Entity* entity) {
    SetTransform(entity, GetPosition(Owner()), GetRotation(Owner()), GetScale(Owner()));
    SetGraphic(entity, *graphic);
    auto* info = entity->AddComponent<PreviewInfoComponent>();
    info->SetIsPreviewFor(UnitId());
    info->SetLevel(Level());
    info->SetFactionID(GetFactionIdentifier(Owner()));
  });
}

void PlayerUnitSpawnerComponent::SpawnUnit() {
  const Entity* blueprint = RequireBlueprint();
  previewEntity_->Dispose();
  SpawnGroup(Spawner(), blueprint, GetPosition(Owner()).XZ(), [this](Entity* entity) {
    InheritFaction(entity, Owner());
    SetRuntimeLevel(entity, Level());
  });
  // Last, because position, faction and level are read from the owner.
  Owner()->Dispose();
}

}  // namespace game
