#pragma once

#include <google/protobuf/repeated_ptr_field.h>

#include <string>

#include "simulation/combat/capabilities.h"
#include "simulation/match/capabilities.h"

namespace game {

class AnimationComponent;
class DataCheck;

namespace core {
class AnimationData;
class AnimationTrigger;
}  // namespace core

/// An attack that lasts as long as a clip of the unit.
struct AnimatedAttack {
  Entity* Target = nullptr;
  const std::string* Animation = nullptr;  // none when there is no attack
  Fixed Duration;
  Fixed VerticalBlend;  // how steeply it aims upwards, from 0 to 1
  bool IsCritical = false;
};

/// What units have in common whose attacks play a clip, and land when the clip comes to its trigger "hit".
class AnimatedAttacker : public IAttackComponent, public IRandomizer, public IRecordable {
 public:
  static constexpr const char* DAMAGE_TRIGGER = "hit";

  /// The clip plays on.
  void Interrupt() final { currentAttack_ = {}; }
  void Update() override {}

 protected:
  using AnimationNames = google::protobuf::RepeatedPtrField<std::string>;

  const AnimatedAttack& CurrentAttack() const { return currentAttack_; }
  void SetCurrentAttack(const AnimatedAttack& attack) { currentAttack_ = attack; }

  /// Picks one of the clips, which takes one random number. From the first call on, the clips of the unit are followed.
  AnimatedAttack ChooseAttack(const Entity* unit, Entity* target, const AnimationNames& animations);
  /// Takes two random numbers: it also decides whether the next attack is critical. The chance is for each second.
  AnimatedAttack ChooseAttack(const Entity* unit, Entity* target, const AnimationNames& regular,
                              const AnimationNames& critical, Fixed criticalHitChance);

  Attack Prepare(const AnimatedAttack& attack) {
    return {attack.Duration, [this, attack] { PerformAttack(attack); }};
  }
  virtual void PerformAttack(const AnimatedAttack& attack);
  /// Called at every trigger "hit" of the current attack's clip.
  virtual void OnHit() = 0;

  // Game data has to bring at least one animation, and all of them for the unit.
  static void CheckAnimations(DataCheck* check, const AnimationNames& animations);
  static void CheckAnimations(DataCheck* check, const AnimationNames& regular, const AnimationNames& critical);

  AnimationComponent* Animations() const { return animations_; }
  void StopAttacking();

  /// How far the unit leans back to attack in a direction: 0 up to the horizon, 1 from 30 degrees above it.
  static Fixed GetVerticalBlend(const Fixed3& direction);

 private:
  void OnTriggerFired(AnimationComponent*, const core::AnimationData* clip, const core::AnimationTrigger* trigger);

  AnimationComponent* animations_ = nullptr;
  AnimatedAttack currentAttack_;
  bool isNextCritical_ = false;
};

}  // namespace game
