// Special rules that a siege map adds to its matches. Each one acts, or schedules its actions, in the first frame.
// Numbers missing from the map's data default to SmallNumber.
#pragma once

#include "schemas/sieges.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/capabilities.h"
#include "simulation/match/recordable.h"
#include "simulation/math/stored_fixed.h"

namespace game {

class IZozizBehaviour {};

/// Spawns waves of reinforcements from all quantum gates.
class RandomGateSpawnBehaviour final : public ComponentOf<RandomGateSpawnBehaviour, core::RandomGateSpawnBehaviour>,
                                       public IRandomizer,
                                       public IRecordable,
                                       public ISceneObserver,
                                       public IZozizBehaviour {
 public:
  using SpawnWave = core::RandomGateSpawnBehaviour::SpawnWave;

  const google::protobuf::RepeatedPtrField<SpawnWave>& Waves() const { return Stored().waves(); }
  static Fixed Time(const SpawnWave& wave) { return wave.has_stime() ? ToFixed(wave.stime()) : Fixed::SmallNumber; }

  void Check(DataCheck* check) const override;
  void Update() override;

 private:
  void Spawn(Fixed time, const core::RandomGateSpawnBehaviour::Spawn& spawn) const;

  bool isRecorded_ = false;
};

/// Shortens all players' unit cooldowns from StartTime on.
class QuantumRushBehaviour final : public ComponentOf<QuantumRushBehaviour, core::QuantumRushBehaviour>,
                                   public ICooldownModifier,
                                   public IFactionManagerInteractor,
                                   public IRecordable,
                                   public IViewComponent,
                                   public IZozizBehaviour {
 public:
  Fixed StartTime() const { return Stored().has_sstarttime() ? ToFixed(Stored().sstarttime()) : Fixed::SmallNumber; }
  /// The fraction of a cooldown that is removed.
  Fixed CooldownMultiplier() const {
    return Stored().has_sdeploymentmultiplier() ? ToFixed(Stored().sdeploymentmultiplier()) : Fixed::SmallNumber;
  }

  Fixed AddModifier(Fixed cooldown) const override { return cooldown * (Fixed::One - CooldownMultiplier()); }
  Fixed RemoveModifier(Fixed cooldown) const override { return cooldown / (Fixed::One - CooldownMultiplier()); }

  void Check(DataCheck* check) const override;
  void Update() override;

 private:
  void StartRush();

  bool isRecorded_ = false;
};

/// Overrides the match's critical hit multiplier.
class OverrideCritMultiplierBehaviour final
    : public ComponentOf<OverrideCritMultiplierBehaviour, core::OverrideCritMultiplierBehaviour>,
      public IConfigObserver,
      public IRecordable,
      public IZozizBehaviour {
 public:
  Fixed CritMultiplier() const {
    return Stored().has_scritmultiplier() ? ToFixed(Stored().scritmultiplier()) : Fixed::SmallNumber;
  }

  void Update() override;

 private:
  bool isRecorded_ = false;
};

}  // namespace game
