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

/// An attack that lasts as long as one of the unit's animation clips.
struct AnimatedAttack {
  Entity* Target = nullptr;
  const std::string* Animation = nullptr;  // null if there is no attack
  Fixed Duration;
  Fixed VerticalBlend;  // how steeply it aims upwards, from 0 to 1
  bool IsCritical = false;
};

/// The base for units whose attacks play a clip and land at the clip's "hit" trigger.
class AnimatedAttacker : public IAttackComponent, public IRandomizer, public IRecordable {
 public:
  static constexpr const char* DAMAGE_TRIGGER = "hit";

  /// The clip keeps playing.
  void Interrupt() final { currentAttack_ = {}; }
  void Update() override {}

 protected:
  using AnimationNames = google::protobuf::RepeatedPtrField<std::string>;

  const AnimatedAttack& CurrentAttack() const { return currentAttack_; }
  void SetCurrentAttack(const AnimatedAttack& attack) { currentAttack_ = attack; }

  /// Picks a clip, consuming one random number. The first call subscribes to the unit's animation triggers.
  AnimatedAttack ChooseAttack(const Entity* unit, Entity* target, const AnimationNames& animations);
  /// Consumes two random numbers: the second decides whether the next attack is critical. The chance is per second of
  /// attack duration.
  AnimatedAttack ChooseAttack(const Entity* unit, Entity* target, const AnimationNames& regular,
                              const AnimationNames& critical, Fixed criticalHitChance);

  Attack Prepare(const AnimatedAttack& attack) {
    return {attack.Duration, [this, attack] { PerformAttack(attack); }};
  }
  virtual void PerformAttack(const AnimatedAttack& attack);
  /// Called at every "hit" trigger of the current attack's clip.
  virtual void OnHit() = 0;

  // Validates that at least one regular animation is listed, and that the unit has every listed clip.
  static void CheckAnimations(DataCheck* check, const AnimationNames& animations);
  static void CheckAnimations(DataCheck* check, const AnimationNames& regular, const AnimationNames& critical);

  AnimationComponent* Animations() const { return animations_; }
  void StopAttacking();

  /// The blend for aiming upwards: 0 at or below the horizon, rising to 1 at 30 degrees above it.
  static Fixed GetVerticalBlend(const Fixed3& direction);

 private:
  void OnTriggerFired(AnimationComponent*, const core::AnimationData* clip, const core::AnimationTrigger* trigger);

  AnimationComponent* animations_ = nullptr;
  AnimatedAttack currentAttack_;
  bool isNextCritical_ = false;
};

}  // namespace game
