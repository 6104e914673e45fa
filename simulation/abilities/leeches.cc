#include "simulation/abilities/leeches.h"

#include "simulation/abilities/component_filter.h"
#include "simulation/entities/data_check.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

void BaseLeechComponent::OnImpact(IDamageDealer*, const ImpactData& data) {
  Fixed amount;
  for (const EntityImpactData& hit : data.Targets) {
    if (Filter(hit.Target)) amount += CalculateDamage(hit.Target, hit.Damage);
  }
  if (amount <= 0) return;
  leechedAmount_ += amount;
  OnLeeched(amount);
  Changed.Raise(this);
}

void BaseLeechComponent::CopyBase(const BaseLeechComponent& from) {
  SetLevel(from.Level());
  leechedAmount_ = from.leechedAmount_;
}

void HealthLeechComponent::Check(DataCheck* check) const {
  check->AdviseTypeName("sComponentFilter", Stored().scomponentfilter());
}

bool HealthLeechComponent::Filter(const Entity* target) const {
  return PassesComponentFilter(target, Stored().scomponentfilter());
}

void HealthLeechComponent::OnLeeched(Fixed amount) { Heal(Owner(), amount * HealPercentage()); }

}  // namespace game
