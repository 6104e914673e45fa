#include "simulation/combat/health_component.h"

#include "simulation/configuration/game_config.h"
#include "simulation/entities/data_check.h"
#include "simulation/entities/description_writer.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recordable.h"
#include "simulation/math/stored_fixed.h"

namespace game {

void DeadComponent::Check(DataCheck* check) const {
  // The entity would leave the scene before its recordable components had received their services.
  check->Require(!check->Unit().HasComponent<IRecordable>(), "", "is on something that acts");
}

Fixed HealthComponent::HealthPercentage() const { return maxHealth_ <= 0 ? 0 : Fixed::Clamp01(health_ / maxHealth_); }

Fixed HealthComponent::HealthBarOffset() const { return ToFixed(Stored().shealthbaroffset()); }

bool HealthComponent::IsDead() const { return game::IsDead(Owner()); }

void HealthComponent::Initialize() {
  armor_ = GetValueForLevel(Owner(), Stored().sarmor());
  maxHealth_ = health_ = GetValueForLevel(Owner(), Stored().smaxhealth());
}

Fixed HealthComponent::CalculateDamage(const DamageData& info) const {
  const Fixed power = info.Power * (info.IsCritical ? Config()->CriticalHitMultiplier() : Fixed::One);
  const Fixed armor = GetModifiedArmor(Owner(), info.Instigator, armor_);
  const Fixed effectiveArmor = Fixed::Max(0, armor - info.ArmorPiercing);
  const Fixed damage = power * Fixed::Clamp01(1 - effectiveArmor);
  return Fixed::Max(0, GetModifiedTakenDamage(Owner(), info.Instigator, damage));
}

void HealthComponent::TakeDamage(DamageData info) {
  if (IsUnlucky(Owner())) info.IsCritical = true;
  lastReceivedDamageCritical_ = info.IsCritical;
  lastReceivedDamageHide_ = info.Hide;
  SetHealth(health_ - CalculateDamage(info));
}

void HealthComponent::Heal(Fixed amount, bool ignoreMaxHealth) {
  const Fixed healed = health_ + Fixed::Max(0, amount);
  lastReceivedDamageCritical_ = lastReceivedDamageHide_ = false;
  SetHealth(ignoreMaxHealth ? healed : Fixed::Min(healed, maxHealth_));
}

void HealthComponent::Kill() {
  lastReceivedDamageCritical_ = lastReceivedDamageHide_ = false;
  SetHealth(0);
}

void HealthComponent::SetHealth(Fixed value) {
  if (IsDead() || value == health_) return;
  const Fixed before = health_;
  health_ = Fixed::Max(0, value);
  HealthChanged.Raise(this, before, value);
  Changed.Raise(this);

  Entity* owner = Owner();
  if (value < before) {
    // Adding DeadComponent removes the entity from the scene, and runs all handlers for that, before it returns.
    if (value <= 0) owner->AddComponent<DeadComponent>();
    RequireComponent<DamagedComponent>(owner);
    return;
  }
  if (value >= maxHealth_) {
    if (auto* damaged = owner->TryGetComponent<DamagedComponent>()) owner->DestroyComponent(damaged);
  }
  WasHealed.Raise(this, before, value);
}

void HealthComponent::Describe(DescriptionWriter* writer) const {
  writer->AddNumber(ComponentStats::Health, "unitinspector_stat_health", Stored().smaxhealth(), "0.#");
  writer->AddNumber(ComponentStats::Armor, "unitinspector_stat_armor", Stored().sarmor(), "0.#%");
}

void HealthComponent::CopyRuntime(const HealthComponent& from) {
  health_ = from.health_;
  maxHealth_ = from.maxHealth_;
  armor_ = from.armor_;
  lastReceivedDamageCritical_ = from.lastReceivedDamageCritical_;
  lastReceivedDamageHide_ = from.lastReceivedDamageHide_;
}

}  // namespace game
