#include "simulation/combat/animated_attack.h"

#include <algorithm>
#include <stdexcept>

#include "simulation/combat/animation_component.h"
#include "simulation/entities/data_check.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/math/rng.h"

namespace game {

AnimatedAttack AnimatedAttacker::ChooseAttack(const Entity* unit, Entity* target, const AnimationNames& animations) {
  if (!animations_) {
    animations_ = unit->TryGetComponent<AnimationComponent>();
    if (animations_) animations_->TriggerFired.Add<&AnimatedAttacker::OnTriggerFired>(this);
  }
  const Fixed choice = Random()->Value();
  if (!animations_ || animations.empty()) {
    throw std::runtime_error("[AnimatedAttacker] Unit (" + unit->UID() + ") has no animation to attack with");
  }
  const std::string& animation = animations[Fixed::FloorToInt(choice * animations.size())];

  AnimatedAttack attack;
  attack.Target = target;
  attack.Animation = &animation;
  attack.Duration = GetDuration(*animations_->GetAnimation(animation));
  return attack;
}

AnimatedAttack AnimatedAttacker::ChooseAttack(const Entity* unit, Entity* target, const AnimationNames& regular,
                                              const AnimationNames& critical, Fixed criticalHitChance) {
  const bool isCritical = isNextCritical_;
  AnimatedAttack attack = ChooseAttack(unit, target, isCritical && !critical.empty() ? critical : regular);
  attack.IsCritical = isCritical;

  const Fixed luck = Random()->Value();
  isNextCritical_ = luck <= GetModifiedCritChance(unit, target, criticalHitChance) * attack.Duration;
  return attack;
}

void AnimatedAttacker::PerformAttack(const AnimatedAttack& attack) {
  currentAttack_ = attack;
  animations_->PlayAnimation(*attack.Animation, attack.VerticalBlend);
}

void AnimatedAttacker::OnTriggerFired(AnimationComponent*, const core::AnimationData* clip,
                                      const core::AnimationTrigger* trigger) {
  const std::string* animation = currentAttack_.Animation;
  if (!animation || animation->empty() || clip->identifier() != *animation) return;
  if (trigger->identifier() == DAMAGE_TRIGGER) OnHit();
}

void AnimatedAttacker::StopAttacking() {
  if (animations_) animations_->TriggerFired.Remove<&AnimatedAttacker::OnTriggerFired>(this);
  Interrupt();
}

void AnimatedAttacker::CheckAnimations(DataCheck* check, const AnimationNames& animations) {
  check->Require(!animations.empty(), "attackAnimations", "is empty");
  for (const std::string& animation : animations) RequireAnimation(check, "attackAnimations", animation);
}

void AnimatedAttacker::CheckAnimations(DataCheck* check, const AnimationNames& regular,
                                       const AnimationNames& critical) {
  check->Require(!regular.empty(), "regularAttackAnimations", "is empty");
  for (const std::string& animation : regular) RequireAnimation(check, "regularAttackAnimations", animation);
  for (const std::string& animation : critical) RequireAnimation(check, "criticalAttackAnimations", animation);
}

Fixed AnimatedAttacker::GetVerticalBlend(const Fixed3& direction) {
  const Fixed elevation = Fixed::Asin(Fixed3::Dot(Fixed3::Up, direction.Normalized()));
  return Fixed::Clamp01(elevation / (30 * Fixed::Deg2Rad));
}

}  // namespace game
