// The objectives with which matches are played.
#pragma once

#include <vector>

#include "schemas/sieges.pb.h"
#include "simulation/match/capabilities.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/sieges/objective.h"

namespace game {

/// To destroy the quantum gates of the opponents: all that are there when it first finds any.
class ObjectiveDestroyGates final : public ObjectiveOf<ObjectiveDestroyGates, core::ObjectiveDestroyGates>,
                                    public IObservable,
                                    public ISceneObserver {
 public:
  /// The health that the gates have left together.
  Fixed PercentageCompleted() const override { return ToFixed(Stored().gatehealth()); }

  void Update() override;

 private:
  void FindEnemyGates();
  /// Also notes which gates are destroyed.
  Fixed GetTotalHealth();

  std::vector<Entity*> quantumGates_;
  Fixed previousHealth_;
};

/// To reach a time of the match.
class ObjectiveTime final : public ObjectiveOf<ObjectiveTime, core::ObjectiveTime>, public IObservable {
 public:
  Fixed Time() const { return ToFixed(Stored().stime()); }
  void SetTime(Fixed time);  // up to the one to reach
  Fixed TargetTime() const { return ToFixed(Stored().stargettime()); }
  /// Without a time to reach it stays 0.
  Fixed PercentageCompleted() const override { return TargetTime() > 0 ? Time() / TargetTime() : 0; }

  void Check(DataCheck* check) const override;
  void Update() override;
};

/// To have no unit on the battlefield and none left to deploy.
class ObjectiveOutOfUnits final : public ObjectiveOf<ObjectiveOutOfUnits, core::ObjectiveOutOfUnits> {
 public:
  Fixed PercentageCompleted() const override { return IsCompleted() ? 1 : 0; }

  void Update() override;
};

/// To go for so long without a unit on the battlefield and without deploying.
class ObjectiveInactivity final : public ObjectiveOf<ObjectiveInactivity, core::ObjectiveInactivity>,
                                  public IFactionObserver,
                                  public IObservable {
 public:
  Fixed InactivityTime() const { return ToFixed(Stored().sinactivitytime()); }
  void SetInactivityTime(Fixed time);
  Fixed ThresholdTime() const { return ToFixed(Stored().sthresholdtime()); }
  /// Without a threshold any time is enough.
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
