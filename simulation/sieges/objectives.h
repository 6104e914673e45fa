// The objectives with which matches are played.
#pragma once

#include "schemas/sieges.pb.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/sieges/objective.h"

namespace game {

/// To destroy the quantum gates of the opponents.
class ObjectiveDestroyGates final : public ObjectiveOf<ObjectiveDestroyGates, core::ObjectiveDestroyGates>,
                                    public IObservable {
 public:
  /// The health that the gates have left together.
  Fixed PercentageCompleted() const override { return ToFixed(Stored().gatehealth()); }
};

/// To reach a time of the match.
class ObjectiveTime final : public ObjectiveOf<ObjectiveTime, core::ObjectiveTime>, public IObservable {
 public:
  Fixed Time() const { return ToFixed(Stored().stime()); }
  Fixed TargetTime() const { return ToFixed(Stored().stargettime()); }
  /// Without a time to reach it stays 0.
  Fixed PercentageCompleted() const override { return TargetTime() > 0 ? Time() / TargetTime() : 0; }
};

/// To have no unit on the battlefield and none left to deploy.
class ObjectiveOutOfUnits final : public ObjectiveOf<ObjectiveOutOfUnits, core::ObjectiveOutOfUnits> {
 public:
  Fixed PercentageCompleted() const override { return IsCompleted() ? 1 : 0; }
};

/// To go for so long without a unit on the battlefield and without deploying.
class ObjectiveInactivity final : public ObjectiveOf<ObjectiveInactivity, core::ObjectiveInactivity>,
                                  public IObservable {
 public:
  Fixed InactivityTime() const { return ToFixed(Stored().sinactivitytime()); }
  Fixed ThresholdTime() const { return ToFixed(Stored().sthresholdtime()); }
  /// Without a threshold any time is enough.
  Fixed PercentageCompleted() const override { return ThresholdTime() == 0 ? 1 : InactivityTime() / ThresholdTime(); }
};

}  // namespace game
