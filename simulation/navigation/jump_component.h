#pragma once

#include "schemas/navigation.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/recordable.h"
#include "simulation/math/stored_fixed.h"

namespace game {

/// Lets a unit leap over low walls: it crouches, flies in an arc, and rests for a moment where it lands.
class JumpComponent final : public ComponentOf<JumpComponent, core::JumpComponent>, public IRecordable {
 public:
  Fixed ChargeTime() const { return ToFixed(Stored().schargetime()); }
  Fixed LandTime() const { return ToFixed(Stored().slandtime()); }
  Fixed Speed() const { return ToFixed(Stored().sspeed()); }
  Fixed Height() const { return ToFixed(Stored().sheight()); }

  bool IsJumping() const { return isJumping_; }
  /// Starts from where the unit stands. An error if it is jumping already.
  void Jump(const Fixed2& target);

  void Check(DataCheck* check) const override;
  void Update() override;

  /// At the progress of the flight from 0 to 1.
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
