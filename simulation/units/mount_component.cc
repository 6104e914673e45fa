/*
 * Gives a mount its rider. The first Update records a spawn for the current match time, the
 * spawner passes the new entity to SetUpRider, and a DeadComponent added to the mount later takes
 * the rider down as well.
 */
#include "simulation/units/mount_component.h"

#include "simulation/combat/health_component.h"
#include "simulation/entities/data_check.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"

namespace game {

void MountComponent::Check(DataCheck* check) const { check->RequireBlueprint("sEntityToMount", EntityToMount()); }

void MountComponent::Update() {
  // Later updates must do nothing, or the mount would get a second listener and a second rider.
  if (isRecorded_) return;
  isRecorded_ = true;
  Owner()->Changed.Add<&MountComponent::OnOwnerChanged>(this);
  Recorder()->Record(Recorder()->CurrentTime(), [this] { Spawn(); });
}

void MountComponent::Spawn() {
  if (EntityToMount().empty()) {
    throw std::runtime_error("[MountComponent] No entity to spawn specified for MountComponent on (" + Owner()->UID() +
                             ")");
  }
  Spawner()->Spawn(EntityToMount(), [this](Entity* rider) { SetUpRider(rider); });
}

void MountComponent::SetUpRider(Entity* rider) {
  mountedEntity_ = rider;
  SetTransform(rider, TransformPoint(Owner(), Offset()), GetRotation(Owner()));
  rider->AddComponent<MountedComponent>()->Mount = this;
  InheritFaction(rider, Owner());
  // A mount without a LevelComponent reports level 0, which SetLevel raises to 1 for the rider.
  SetRuntimeLevel(rider, MountedEntityLevel() > 0 ? MountedEntityLevel() : GetRuntimeLevel(Owner()));
}

void MountComponent::OnOwnerChanged(Entity*, EntityChange change, Component* component) {
  // The listener is added before the rider exists, so the pointer can still be null here.
  if (change != EntityChange::ComponentAdded || !mountedEntity_) return;
  if (!component->Type().Is(component_type<DeadComponent>)) return;
  if (auto* health = mountedEntity_->TryGetComponent<HealthComponent>()) {
    health->Kill();
  } else {
    mountedEntity_->Dispose();
  }
}

}  // namespace game
