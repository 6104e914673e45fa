// Components that replace their entity with another one.
#pragma once

#include "schemas/abilities.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/departure_observer.h"
#include "simulation/match/recordable.h"
#include "simulation/math/stored_fixed.h"

namespace game {

/// Spawns an entity when its own entity leaves the match, for any reason.
class SpawnOnDeathComponent final : public ComponentOf<SpawnOnDeathComponent, core::SpawnOnDeathComponent>,
                                    public DepartureObserver<SpawnOnDeathComponent>,
                                    public ISpawner,
                                    public IViewComponent {
 public:
  void Dispose() override { SetSceneEntities(nullptr); }
  void Check(DataCheck* check) const override;

 private:
  void OnDeparture() override;
};

/// After a delay, disposes its entity and spawns a replacement, with some components added and some removed.
class ResurrectingComponent final : public ComponentOf<ResurrectingComponent, core::ResurrectingComponent>,
                                    public IObservable,
                                    public IRecordable,
                                    public ISpawner,
                                    public IViewComponent {
 public:
  Fixed Time() const { return ToFixed(Stored().stime()); }
  /// 0 before the first update.
  Fixed StartTime() const { return startTime_; }

  void Check(DataCheck* check) const override;

  void Update() override;

 private:
  void CopyRuntime(const ResurrectingComponent& from) override { startTime_ = from.startTime_; }

  /// The replacement's own ResurrectingComponent if the replacement spawns without delay, otherwise null. Used to
  /// detect endless loops.
  const ResurrectingComponent* GetNextAtOnce(const IReadOnlyEntitySet& library) const;

  void Resurrect();
  void ChangeComponents(Entity* resurrected) const;

  Fixed startTime_;
  bool isRecorded_ = false;
};

class ResurrectedComponent final : public ComponentOf<ResurrectedComponent, core::ResurrectedComponent>,
                                   public IViewComponent {};

}  // namespace game
