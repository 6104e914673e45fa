/*
 * Implements a unit that charges up and spawns an entity, and an attack that heals its target
 * while giving it components. For the spawning unit, CreateAttack prepares the attack,
 * PerformAttack starts the animation, and OnHit records the spawn, which advances the count that
 * limits further attacks.
 */
#include "simulation/abilities/ability_units.h"

#include "simulation/combat/animation_component.h"
#include "simulation/entities/description_writer.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

void SpawnTriggerUnitComponent::Check(DataCheck* check) const {
  CheckAnimations(check, Stored().attackanimations());
  // A unit that is set to make no attacks never gets to Spawn, so it may go without a blueprint.
  if (Stored().numberofattacks() > 0) check->RequireBlueprint("sSpawnEntity", Stored().sspawnentity());
}

Attack SpawnTriggerUnitComponent::CreateAttack(Entity* target) {
  AnimatedAttack attack = ChooseAttack(Owner(), target, Stored().attackanimations());
  // Replaces the duration that came with the chosen animation, so the charge-up time decides how
  // long the attack takes.
  attack.Duration = ChargeUpTime();
  return Prepare(attack);
}

void SpawnTriggerUnitComponent::PerformAttack(const AnimatedAttack& attack) {
  // The count goes up when an entity has been spawned, not when an attack starts.
  if (attackCount_ >= Stored().numberofattacks()) return;
  SetCurrentAttack(attack);
  Animations()->PlayAnimationIn(attack.Duration - Recorder()->FrameDuration(), *attack.Animation, 0);
}

void SpawnTriggerUnitComponent::OnHit() {
  Recorder()->Record(Recorder()->CurrentTime(), [this] {
    Spawn();
    ++attackCount_;
    // With 2 attacks, the second spawn brings the count to 2 and disposes of the unit if its data
    // says so. This has to follow Spawn, which reads the owner's position, faction and level.
    if (attackCount_ >= Stored().numberofattacks() && Stored().destroyafterdone()) Owner()->Dispose();
  });
}

void SpawnTriggerUnitComponent::Spawn() {
  if (Stored().sspawnentity().empty()) {
    throw std::runtime_error("[SpawnTriggerUnitComponent] No spawn entity specified for spawn trigger unit (" +
                             Owner()->UID() + ")");
  }
  Spawner()->Spawn(Stored().sspawnentity(), [this](Entity* entity) {
    SetPosition(entity, GetPosition(Owner()) + ProjectileSpawnOffset());
    SetForward(entity, GetForward(Owner()));
    InheritFaction(entity, Owner());
    SetRuntimeLevel(entity, GetRuntimeLevel(Owner()));
  });
}

void SpawnTriggerUnitComponent::Update() {
  if (isSnapped_) return;
  // Set before the action is recorded, so later updates don't record it again and the unit is free
  // to leave the ground.
  isSnapped_ = true;
  // Keeps x and z and sets the height to 0.
  Recorder()->Record(Recorder()->FrameEndTime(), [this] { SetPosition(Owner(), GetPosition(Owner()).X0Z()); });
}

void SpawnTriggerUnitComponent::Describe(DescriptionWriter* writer) const {
  writer->AddEntity(ComponentStats::ComponentValue, Stored().sspawnentity());
}

// Scaled by the level of the unit that heals, not by the target's.
Fixed SupportUnitAttackComponent::HealAmount() const { return GetValueForLevel(Owner(), Stored().shealamount()); }

void SupportUnitAttackComponent::Give(Entity* target) {
  ComponentGiverOf::Give(target);
  // The target can be null here, in which case only the base class's part runs.
  if (target) Heal(target, HealAmount());
}

void SupportUnitAttackComponent::Describe(DescriptionWriter* writer) const {
  writer->AddNumber(ComponentStats::Hps, "unitinspector_stat_hps", Stored().shealamount(), "0.#");
  writer->AddEntity(ComponentStats::ComponentValue, Stored().scomponentsource());
}

}  // namespace game
