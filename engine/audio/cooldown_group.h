//     CooldownGroup:
//       Duration: 0.5       # in seconds
//       TriggerCount: 1     # how many triggers pass before the cooldown starts
//       UseRealTime: true   # false for game time
#pragma once

#include "engine/assets/asset.h"

namespace game {

/// Limits how often something happens for all who share it, such as a sound that many units start at once.
class CooldownGroup final : public Asset {
 public:
  void Describe(Fields& fields) override;

  /// Whether the action may run now. If so, that counts as a trigger.
  bool Test();
  /// Counts a trigger.
  void Increment();
  /// Starts the cooldown now.
  void ActivateCooldown();
  /// Ends the cooldown now.
  void Reset();

  float Duration = 0.5f;
  bool UseRealTime = true;
  int TriggerCount = 1;
  int CurrentTriggers = 0;  // since the last cooldown

 private:
  double Now() const;

  double nextAvailableTime_ = 0;
};

}  // namespace game
