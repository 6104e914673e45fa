#include "simulation/combat/melee_unit_component.h"

#include "simulation/combat/damage_component.h"
#include "simulation/entities/data_check.h"
#include "simulation/entities/description_writer.h"
#include "simulation/entities/entity_set.h"
#include "simulation/physics/transform_component.h"

namespace game {

Attack MeleeUnitComponent::CreateAttack(Entity* target) {
  return Prepare(ChooseAttack(Owner(), target, Stored().regularattackanimations(), Stored().criticalattackanimations(),
                              CriticalHitChance()));
}

void MeleeUnitComponent::PerformAttack(const AnimatedAttack& attack) {
  AnimatedAttacker::PerformAttack(attack);
  // A mine may have gone off earlier in this frame, and then it has no place any more.
  const Entity* target = attack.Target;
  if (target && target->HasComponent<TransformComponent>()) LookAt(Owner(), GetPosition(target).X0Z());
}

void MeleeUnitComponent::OnHit() {
  const Entity* target = CurrentAttack().Target;
  if (!target || !SceneEntities()->Contains(target)) return;
  Spawner()->Spawn(Stored().sexplosion(), [&](Entity* explosion) {
    InheritFaction(explosion, Owner());
    const Fixed3 position = GetAimTarget(target);
    const Fixed3 direction = position - GetPosition(Owner());
    SetPosition(explosion, position);
    if (direction != Fixed3::Zero) SetForward(explosion, direction.Normalized());

    DamageComponent* damage = SetUpExplosion(explosion, Stored().sattack(), Owner());
    damage->Power = CurrentAttack().Duration * DamagePerSecond();
    damage->ArmorPiercing = ArmorPiercing();
    damage->CriticalHit = CurrentAttack().IsCritical;
    damage->Impact.Add<&MeleeUnitComponent::ReportImpact<IDamageDealer>>(this);
  });
}

void MeleeUnitComponent::Check(DataCheck* check) const {
  CheckAnimations(check, Stored().regularattackanimations(), Stored().criticalattackanimations());
  if (!Stored().sexplosion().empty()) check->RequireKnownBlueprint("sExplosion", Stored().sexplosion());
}

void MeleeUnitComponent::Describe(DescriptionWriter* writer) const {
  writer->AddNumber(ComponentStats::Dps, "unitinspector_stat_dps", Stored().sdamagepersecond(), "0.#");
  writer->AddNumber(ComponentStats::Piercing, "unitinspector_stat_piercing", Stored().sarmorpiercing(), "0.#%");
  writer->AddText(ComponentStats::AttackType, "unitinspector_stat_attacktype", "unitinspector_stat_attacktype_melee");
}

}  // namespace game
