// How a siege map changes the matches that are played on it. Numbers that are missing in the map's data are
// SmallNumber.
#pragma once

#include "schemas/sieges.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/capabilities.h"
#include "simulation/math/stored_fixed.h"

namespace game {

class IZozizBehaviour {};

/// Sends waves of reinforcements out of all quantum gates.
class RandomGateSpawnBehaviour final : public ComponentOf<RandomGateSpawnBehaviour, core::RandomGateSpawnBehaviour>,
                                       public IZozizBehaviour {
 public:
  using SpawnWave = core::RandomGateSpawnBehaviour::SpawnWave;

  const google::protobuf::RepeatedPtrField<SpawnWave>& Waves() const { return Stored().waves(); }
  static Fixed Time(const SpawnWave& wave) { return wave.has_stime() ? ToFixed(wave.stime()) : Fixed::SmallNumber; }
};

/// From some time on shortens the deploy cooldowns of all players.
class QuantumRushBehaviour final : public ComponentOf<QuantumRushBehaviour, core::QuantumRushBehaviour>,
                                   public ICooldownModifier,
                                   public IViewComponent,
                                   public IZozizBehaviour {
 public:
  Fixed StartTime() const { return Stored().has_sstarttime() ? ToFixed(Stored().sstarttime()) : Fixed::SmallNumber; }
  /// The part of a cooldown that falls away.
  Fixed CooldownMultiplier() const {
    return Stored().has_sdeploymentmultiplier() ? ToFixed(Stored().sdeploymentmultiplier()) : Fixed::SmallNumber;
  }

  Fixed AddModifier(Fixed cooldown) const override { return cooldown * (Fixed::One - CooldownMultiplier()); }
  Fixed RemoveModifier(Fixed cooldown) const override { return cooldown / (Fixed::One - CooldownMultiplier()); }
};

/// Replaces the factor of critical hits.
class OverrideCritMultiplierBehaviour final
    : public ComponentOf<OverrideCritMultiplierBehaviour, core::OverrideCritMultiplierBehaviour>,
      public IZozizBehaviour {
 public:
  Fixed CritMultiplier() const {
    return Stored().has_scritmultiplier() ? ToFixed(Stored().scritmultiplier()) : Fixed::SmallNumber;
  }
};

}  // namespace game
