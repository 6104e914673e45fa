#pragma once

#include "schemas/weapons.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/recordable.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/units/unit_markers.h"

namespace game {

/// Damages its own entity once, after a delay.
class DamageOwnerComponent final : public ComponentOf<DamageOwnerComponent, core::DamageOwnerComponent>,
                                   public IAtomicBehaviour,
                                   public IRecordable {
 public:
  Fixed Delay() const { return ToFixed(Stored().sdelay()); }
  Fixed Power() const;
  Fixed ArmorPiercing() const;

  void Update() override;

 private:
  void Hit();

  bool isRecorded_ = false;
};

}  // namespace game
