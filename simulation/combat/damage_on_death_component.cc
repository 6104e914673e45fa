#include "simulation/combat/damage_on_death_component.h"

#include "simulation/entities/data_check.h"
#include "simulation/entities/description_writer.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/math/rng.h"

namespace game {

Fixed DamageOnDeathComponent::PowerPercentage() const {
  return LevelComponent::GetValueForLevel(Stored().spowerpercentage(), Level());
}

Fixed DamageOnDeathComponent::ArmorPiercing() const {
  return LevelComponent::GetValueForLevel(Stored().sarmorpiercing(), Level());
}

Fixed DamageOnDeathComponent::CriticalHitChance() const {
  return LevelComponent::GetValueForLevel(Stored().scriticalhitchance(), Level());
}

void DamageOnDeathComponent::Check(DataCheck* check) const {
  check->RequireKnownBlueprint("sExplosion", Stored().sexplosion());
}

void DamageOnDeathComponent::Update() {
  if (hasReplacedOlder_) return;
  hasReplacedOlder_ = true;
  std::vector<Component*> others;
  for (DamageOnDeathComponent* other : Owner()->GetOwnComponents<DamageOnDeathComponent>()) {
    if (other != this) others.push_back(other);
  }
  for (Component* other : others) Owner()->DestroyComponent(other);
}

void DamageOnDeathComponent::OnDeparture() {
  if (Stored().sexplosion().empty()) {
    throw std::runtime_error("[DamageOnDeathComponent] No explosion specified for (" + Owner()->UID() + ")");
  }
  Spawner()->Spawn(Stored().sexplosion(), [this](Entity* explosion) {
    SetPosition(explosion, GetPosition(Owner()));
    InheritFaction(explosion, Owner());
    DamageComponent* damage = SetUpExplosion(explosion, Stored().sdamagedata(), Owner());
    damage->Power = GetMaxHealth(Owner()) * PowerPercentage();
    damage->ArmorPiercing = ArmorPiercing();
    damage->CriticalHit = Random()->Value() <= CriticalHitChance();
  });
}

void DamageOnDeathComponent::Describe(DescriptionWriter* writer) const {
  writer->AddNumber(ComponentStats::PowerPercentage, "Components/stat_powerpercentage", Stored().spowerpercentage(),
                    "0.#%");
  writer->AddNumber(ComponentStats::Piercing, "unitinspector_stat_piercing", Stored().sarmorpiercing(), "0.#%");
  writer->AddNumber(ComponentStats::CriticalHitChance, "Components/stat_criticalhitchance",
                    Stored().scriticalhitchance(), "0.#%");
  writer->AddComponent(ComponentStats::DamageData, damageData_.Clone());
}

}  // namespace game
