// Entities that leave another one in their place.
#pragma once

#include "schemas/abilities.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/departure_observer.h"
#include "simulation/match/recordable.h"
#include "simulation/math/stored_fixed.h"

namespace game {

/// Spawns something when its entity leaves the match, however that comes.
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

/// Ends its entity after a time and spawns another one for it, with some components more and some less.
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

  /// That of the resurrected, if it is there in the same moment.
  const ResurrectingComponent* GetNextAtOnce(const IReadOnlyEntitySet& library) const;

  void Resurrect();
  void ChangeComponents(Entity* resurrected) const;

  Fixed startTime_;
  bool isRecorded_ = false;
};

class ResurrectedComponent final : public ComponentOf<ResurrectedComponent, core::ResurrectedComponent>,
                                   public IViewComponent {};

}  // namespace game
