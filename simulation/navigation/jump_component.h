#pragma once

#include "schemas/navigation.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/recordable.h"
#include "simulation/math/stored_fixed.h"

namespace game {

/// Lets a unit jump over low walls: it crouches, flies in an arc, and pauses after landing.
class JumpComponent final : public ComponentOf<JumpComponent, core::JumpComponent>, public IRecordable {
 public:
  Fixed ChargeTime() const { return ToFixed(Stored().schargetime()); }
  Fixed LandTime() const { return ToFixed(Stored().slandtime()); }
  Fixed Speed() const { return ToFixed(Stored().sspeed()); }
  Fixed Height() const { return ToFixed(Stored().sheight()); }

  bool IsJumping() const { return isJumping_; }
  /// Starts a jump from the unit's position. Throws if the unit is already jumping.
  void Jump(const Fixed2& target);

  void Check(DataCheck* check) const override;
  void Update() override;

  /// The height for a flight progress from 0 to 1.
  Fixed GetJumpHeight(Fixed progress) const;

 private:
  void Step();
  const char* AnimationAt(Fixed time, Fixed progress) const;

  bool isJumping_ = false;
  Fixed2 startPoint_, endPoint_;
  Fixed startTime_;
  Fixed duration_;  // of the flight
};

}  // namespace game
