#include "simulation/abilities/effects_over_time.h"

#include "simulation/combat/damage_data.h"
#include "simulation/configuration/game_config.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"

namespace game {

void EffectOverTime::Update() {
  BaseStatusEffect::Update();
  nextTickTime_ = Fixed::Max(nextTickTime_, Recorder()->CurrentTime());
  while (nextTickTime_ <= Recorder()->FrameEndTime()) {
    Recorder()->Record(nextTickTime_ + TickDelay(), [this] { Tick(); });
    nextTickTime_ += Config()->EffectOverTimeInterval();
  }
}

void DamageOverTimeStatusEffect::Tick() {
  DamageData damage;
  damage.Instigator = Owner();
  damage.Power = DamagePerSecond() * Config()->EffectOverTimeInterval();
  damage.ArmorPiercing = ArmorPiercing();
  damage.Hide = true;
  TakeDamage(Owner(), damage);
}

Fixed BurningComponent::ModifyTimeScale(Fixed timeScale) const { return timeScale * Config()->BurningSpeedScale(); }

void BleedingComponent::Describe(DescriptionWriter* writer) const {
  DescribeDuration(writer);
  writer->AddNumber(ComponentStats::DamagePerSecond, "Components/stat_damagepersecond", Stored().sdamagepersecond(),
                    "0.#");
}

void BurningComponent::Describe(DescriptionWriter* writer) const {
  DescribeDuration(writer);
  writer->AddNumber(ComponentStats::DamagePerSecond, "unitinspector_stat_dps", Stored().sdamagepersecond(), "0.#");
}

void DecayComponent::Describe(DescriptionWriter* writer) const {
  DescribeDuration(writer);
  writer->AddNumber(ComponentStats::ArmorModifier, "Components/stat_armormodifier", Stored().sarmormodifier(), "0.#%");
  writer->AddNumber(ComponentStats::DamagePerSecond, "Components/stat_damagepersecond", Stored().sdamagepersecond(),
                    "0.#");
}

void RegenerationComponent::Describe(DescriptionWriter* writer) const {
  DescribeDuration(writer);
  writer->AddNumber(ComponentStats::HealPercentagePerSecond, "Components/stat_healpersecond",
                    Stored().shealpercentagepersecond(), "0.#%");
}

void RegenerationComponent::Tick() {
  Heal(Owner(), GetMaxHealth(Owner()) * HealPercentagePerSecond() * Config()->EffectOverTimeInterval());
}

}  // namespace game
