#include "simulation/abilities/replacing_components.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "simulation/abilities/door_component.h"
#include "simulation/abilities/given_component.h"
#include "simulation/entities/data_check.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/type_cache.h"
#include "simulation/match/recorder.h"
#include "simulation/units/cleanup_component.h"

namespace game {
namespace {

void TakePlaceOf(Entity* entity, const Entity* former) {
  SetTransform(entity, GetPosition(former), GetRotation(former), GetScale(former));
  InheritFaction(entity, former);
  SetRuntimeLevel(entity, GetRuntimeLevel(former));
}

/// Whether the entity leaves the match in the moment in which it is spawned.
bool LeavesAtOnce(const Entity* entity) {
  if (entity->HasComponent<CleanupComponent>() && !HasAtomicBehaviour(entity)) return true;
  const auto* door = entity->TryGetComponent<DoorComponent>();
  return door && door->OpenTime() <= 0;
}

}  // namespace

void SpawnOnDeathComponent::Check(DataCheck* check) const {
  const Entity* next = check->RequireBlueprint("sEntity", Stored().sentity());
  std::set<const Entity*> earlier;
  while (next && LeavesAtOnce(next) && earlier.insert(next).second) {
    const auto* successor = next->TryGetComponent<SpawnOnDeathComponent>();
    next = successor ? check->Entities().Get(successor->Stored().sentity()) : nullptr;
  }
  check->Require(!earlier.contains(next), "sEntity", "lets it return without end in one moment");
}

void SpawnOnDeathComponent::OnDeparture() {
  if (Stored().sentity().empty()) {
    throw std::runtime_error("[SpawnOnDeathComponent] No Entity specified for (" + Owner()->UID() + ")");
  }
  Spawner()->Spawn(Stored().sentity(), [this](Entity* spawned) { TakePlaceOf(spawned, Owner()); });
}

void ResurrectingComponent::Check(DataCheck* check) const {
  const Entity* resurrected = check->RequireBlueprint("sEntity", Stored().sentity());
  for (int i = 0; i < Stored().scomponentstoremove_size(); ++i) {
    check->AdviseTypeName(fmt::format("sComponentsToRemove[{}]", i), Stored().scomponentstoremove(i));
  }
  for (int i = 0; i < Stored().scomponentstoadd_size(); ++i) {
    RequireGivenComponent(check, fmt::format("sComponentsToAdd[{}]", i), Stored().scomponentstoadd(i), resurrected);
  }

  std::set<const ResurrectingComponent*> earlier;
  const ResurrectingComponent* next = this;
  while (next && earlier.insert(next).second) next = next->GetNextAtOnce(check->Entities());
  check->Require(!next, "sTime", "lets it return without end in one moment");
}

const ResurrectingComponent* ResurrectingComponent::GetNextAtOnce(const IReadOnlyEntitySet& library) const {
  const bool isRemoved = std::ranges::any_of(Stored().scomponentstoremove(), [this](const std::string& name) {
    const ComponentType* removed = TypeCache::Get(name);
    return removed && Type().Is(*removed);
  });
  const Entity* resurrected = library.Get(Stored().sentity());
  if (Time() > 0 || isRemoved || !resurrected) return nullptr;
  return resurrected->TryGetComponent<ResurrectingComponent>();
}

void ResurrectingComponent::Update() {
  if (isRecorded_) return;
  isRecorded_ = true;
  startTime_ = Recorder()->CurrentTime();
  Recorder()->Record(startTime_ + Time(), [this] { Resurrect(); });
  Changed.Raise(this);
}

void ResurrectingComponent::Resurrect() {
  if (Stored().sentity().empty()) {
    throw std::runtime_error("[ResurrectingComponent] No Entity specified for (" + Owner()->UID() + ")");
  }
  Spawner()->Spawn(Stored().sentity(), [this](Entity* resurrected) {
    ChangeComponents(resurrected);
    TakePlaceOf(resurrected, Owner());
  });
  Owner()->Dispose();
}

void ResurrectingComponent::ChangeComponents(Entity* resurrected) const {
  for (const std::string& name : Stored().scomponentstoremove()) {
    resurrected->DestroyComponent(resurrected->TryGetComponent(TypeCache::Get(name)));
  }
  for (const google::protobuf::Any& packed : Stored().scomponentstoadd()) {
    const auto component = UnpackGivenComponent(packed, "ResurrectingComponent");
    resurrected->AddComponentClone(*component, [this](Component* given) { SetSourceOfGiven(given, Owner()); });
  }
}

}  // namespace game
