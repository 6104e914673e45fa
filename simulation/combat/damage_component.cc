#include "simulation/combat/damage_component.h"

#include <algorithm>

#include "simulation/entities/description_writer.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/faction.h"
#include "simulation/match/recorder.h"

namespace game {

void DamageComponent::Update() {
  if (!isRecorded_) {
    isRecorded_ = true;
    if (!Instigator) Instigator = Owner();
    Recorder()->Record(Recorder()->CurrentTime() + Delay(), [this] { Explode(); });
  }
  if (isDamageDealt_ && !HasAtomicBehaviour(Owner())) {
    Recorder()->Record(Recorder()->CurrentTime(), [entity = Owner()] { entity->Dispose(); });
  }
}

void DamageComponent::Explode() {
  const Fixed3 center = GetPosition(Owner());
  std::vector<ICollider3D*> colliders;
  PhysicsSystem()->OverlapSphere(GetPotentialTargets(), center, Radius(), Stored().ignorey(), &colliders,
                                 [&](const ICollider3D* collider) { return collider->Owner() != Instigator; });

  // Damage has side effects, so collect all targets before dealing any. Each entity is hit once, through its first
  // collider.
  ImpactData impact{Recorder()->CurrentTime(), center, {}};
  for (ICollider3D* collider : colliders) {
    Entity* target = collider->Owner();
    if (std::ranges::find(impact.Targets, target, &EntityImpactData::Target) != impact.Targets.end()) continue;
    const Fixed power = Power * (1 - GetFalloff(center, collider));
    impact.Targets.push_back({target, {Instigator, power, ArmorPiercing, CriticalHit}});
  }
  for (auto& [target, damage] : impact.Targets) {
    damage.Power = GetModifiedDamage(Instigator, target, damage.Power);
    damage.ArmorPiercing = GetModifiedArmorPiercing(Instigator, target, damage.ArmorPiercing);
    TakeDamage(target, damage);
  }
  Impact.Raise(this, impact);
  isDamageDealt_ = true;
}

PhysicsSystem::Colliders DamageComponent::GetPotentialTargets() const {
  if (const Faction* faction = GetFaction(Instigator)) {
    if (Stored().faction() == core::Friendly) return faction->Colliders();
    if (Stored().faction() == core::Opponent && !IsFrenzied(Instigator)) return faction->OpposingColliders();
  }
  return PhysicsSystem()->GetColliders(ColliderGroups::ID::All);
}

Fixed DamageComponent::GetFalloff(const Fixed3& position, ICollider3D* collider) const {
  // With a radius of zero the power is zero, but entities that contain the centre are still reported as hit.
  if (Radius() <= 0) return 1;
  if (Stored().falloff() != core::Linear) return 0;
  return (position - collider->FindClosestPoint(position)).Magnitude() / Radius();
}

void DamageComponent::Describe(DescriptionWriter* writer) const {
  writer->AddNumber(ComponentStats::DamageRadius, "Components/stat_damageradius", Radius(), Radius(), "0.#");
}

void DamageComponent::CopyRuntime(const DamageComponent& from) {
  Power = from.Power;
  ArmorPiercing = from.ArmorPiercing;
  CriticalHit = from.CriticalHit;
}

DamageComponent* SetUpExplosion(Entity* explosion, const core::DamageComponent& settings, Entity* instigator) {
  auto* damage = RequireComponent<DamageComponent>(explosion);
  damage->MergeFrom(settings);
  damage->Instigator = instigator;
  return damage;
}

}  // namespace game
