// The objectives with which matches are played.
#pragma once

#include <vector>

#include "schemas/sieges.pb.h"
#include "simulation/match/capabilities.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/sieges/objective.h"

namespace game {

/// Completed when the opponents' quantum gates are destroyed. The list of gates is fixed in the first frame in which
/// any exist.
class ObjectiveDestroyGates final : public ObjectiveOf<ObjectiveDestroyGates, core::ObjectiveDestroyGates>,
                                    public IObservable,
                                    public ISceneObserver {
 public:
  /// Not a fraction: the total remaining health of the gates.
  Fixed PercentageCompleted() const override { return ToFixed(Stored().gatehealth()); }

  void Update() override;

 private:
  void FindEnemyGates();
  /// Also updates each gate's destroyed flag.
  Fixed GetTotalHealth();

  std::vector<Entity*> quantumGates_;
  Fixed previousHealth_;
};

/// Completed when the match reaches the target time.
class ObjectiveTime final : public ObjectiveOf<ObjectiveTime, core::ObjectiveTime>, public IObservable {
 public:
  Fixed Time() const { return ToFixed(Stored().stime()); }
  void SetTime(Fixed time);  // clamped to the target time
  Fixed TargetTime() const { return ToFixed(Stored().stargettime()); }
  /// Stays 0 if there is no target time.
  Fixed PercentageCompleted() const override { return TargetTime() > 0 ? Time() / TargetTime() : 0; }

  void Check(DataCheck* check) const override;
  void Update() override;
};

/// Completed when the player has no units on the battlefield and no units left to deploy.
class ObjectiveOutOfUnits final : public ObjectiveOf<ObjectiveOutOfUnits, core::ObjectiveOutOfUnits> {
 public:
  Fixed PercentageCompleted() const override { return IsCompleted() ? 1 : 0; }

  void Update() override;
};

/// Completed when the player has had no units on the battlefield, and has deployed nothing, for the threshold time.
class ObjectiveInactivity final : public ObjectiveOf<ObjectiveInactivity, core::ObjectiveInactivity>,
                                  public IFactionObserver,
                                  public IObservable {
 public:
  Fixed InactivityTime() const { return ToFixed(Stored().sinactivitytime()); }
  void SetInactivityTime(Fixed time);
  Fixed ThresholdTime() const { return ToFixed(Stored().sthresholdtime()); }
  /// Always 1 if the threshold is zero.
  Fixed PercentageCompleted() const override { return ThresholdTime() == 0 ? 1 : InactivityTime() / ThresholdTime(); }

  void Check(DataCheck* check) const override;
  void Update() override;
  void SetFaction(game::Faction* faction) override;
  void Dispose() override { SetFaction(nullptr); }

 private:
  void OnEntityDeployed(const std::string&, const Fixed3&) { SetInactivityTime(0); }

  PlayerFaction* player_ = nullptr;
};

}  // namespace game
