#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "schemas/navigation.pb.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"
#include "simulation/match/capabilities.h"
#include "simulation/match/departure_observer.h"
#include "simulation/math/fixed_vectors.h"
#include "simulation/navigation/target.h"

namespace game {

class FactionMemberComponent;
class IAttackComponent;
class NavigationAgentComponent;
class RangedUnitComponent;
class TurretComponent;
struct TargetCandidate;

/// Chooses the target of a unit or turret.
class BaseTargetFinder : public Component,
                         public DepartureObserver<BaseTargetFinder>,
                         public IComponentDescription,
                         public IFactionObserver,
                         public IObservable,
                         public IViewComponent,
                         public IZozizSettingsObserver {
 public:
  static constexpr int32_t TAUNT_PRIORITY = 1000;

  struct ComponentStats {
    enum : int32_t { AttackTarget = 1 };
  };

  using TargetList = google::protobuf::RepeatedPtrField<core::Target>;
  virtual const TargetList& Targets() const = 0;
  /// The number of updates between searches; at least one.
  virtual int32_t TargetUpdateInterval() const = 0;
  virtual core::TargetFinderType FactionType() const = 0;

  /// Between searches the target is only cleared: when it leaves the scene, when it or this unit changes faction, or
  /// when this unit's frenzy starts or ends.
  Entity* CurrentTarget() const { return currentTarget_; }
  /// Empty if there is no target. Clones keep the id, but not the pointer.
  const std::string& CurrentTargetID() const { return currentTargetId_; }

  /// Called by the unit's brain before it reads the target. May change the target.
  void Update();

  void SetFaction(game::Faction* faction) override;
  void Dispose() override;

  void Describe(DescriptionWriter* writer) const override;
  void Check(DataCheck* check) const override;

 protected:
  using Component::Component;
  void CopyBase(const BaseTargetFinder& from) { currentTargetId_ = from.currentTargetId_; }

  struct Candidate {
    Entity* Unit;
    Fixed3 Offset;      // from the searching unit
    Fixed SqrDistance;  // horizontal
    bool IsTaunt;
  };

  /// The best candidate, or null.
  virtual Entity* FindTarget();
  /// The candidate's final priority, from that of the rule that it meets; negative if it can't be a target. A result
  /// below `atLeast` is never chosen, so overrides can skip expensive tests for it. 64 bits wide, because a bonus may
  /// be added to a stored 32-bit priority.
  virtual int64_t RateTarget(const Candidate& candidate, int64_t priority, int64_t atLeast) = 0;
  /// The most that RateTarget adds to the priority of a rule.
  virtual int32_t HighestBonus() const { return 0; }

 private:
  /// The priority of the first rule that the candidate meets; negative if it meets none with at least that priority.
  int64_t GetRulePriority(const Candidate& candidate, int64_t atLeast) const;
  /// All candidates. They may be in the buffer.
  const std::vector<TargetCandidate>& GetCandidates(std::vector<TargetCandidate>* buffer) const;
  void Begin();
  void SetCurrentTarget(Entity* target);
  /// Subscribes to what makes the target invalid, and unsubscribes from the previous target.
  void Follow(Entity* target);
  void OnTargetDeparted(IReadOnlyEntitySet* set, Entity*) {
    if (set == SceneEntities()) SetCurrentTarget(nullptr);
  }
  void OnTargetFactionChanged(game::Faction*) { SetCurrentTarget(nullptr); }
  void OnDeparture() override { Follow(nullptr); }

  Entity* currentTarget_ = nullptr;
  std::string currentTargetId_;
  Entity* followed_ = nullptr;                        // the current target, until this unit leaves the scene
  FactionMemberComponent* followedMember_ = nullptr;  // its faction membership
  std::vector<Target> targets_;                       // highest priority first; filled by the first update
  int32_t frame_ = -1;                                // counts updates; negative before the first one
  bool isFrenzied_ = false;
};

/// Reports a data error if the unit has no target finder.
void RequireTargetFinder(DataCheck* check);

/// The base of the finders, whose messages all have the same fields.
template <class Class, class Message, class Base = BaseTargetFinder>
class TargetFinderOf : public ComponentOf<Class, Message, Base> {
 public:
  const BaseTargetFinder::TargetList& Targets() const override { return this->Stored().stargets(); }
  int32_t TargetUpdateInterval() const override { return std::max(1, this->Stored().updateinterval()); }
  core::TargetFinderType FactionType() const override { return this->Stored().factiontype(); }
};

/// Chooses among the targets that the unit can walk to.
class MeleeTargetFinder : public BaseTargetFinder {
 public:
  void Check(DataCheck* check) const override;

 protected:
  using BaseTargetFinder::BaseTargetFinder;

  NavigationAgentComponent* Agent();
  int64_t RateTarget(const Candidate& candidate, int64_t priority, int64_t atLeast) override;

 private:
  NavigationAgentComponent* agent_ = nullptr;
};

class MeleeUnitTargetFinderComponent final
    : public TargetFinderOf<MeleeUnitTargetFinderComponent, core::MeleeUnitTargetFinderComponent, MeleeTargetFinder> {};

/// Targets a destructible wall first if one blocks the path to the chosen target.
class WallDestroyMeleeUnitTargetFinderComponent final
    : public TargetFinderOf<WallDestroyMeleeUnitTargetFinderComponent, core::WallDestroyMeleeUnitTargetFinderComponent,
                            MeleeTargetFinder> {
 private:
  Entity* FindTarget() override;
};

/// Prefers targets that the unit can hit from where it stands to those that it has to walk to.
class RangedUnitTargetFinderComponent final
    : public TargetFinderOf<RangedUnitTargetFinderComponent, core::RangedUnitTargetFinderComponent>,
      public IPhysicsInteractor {
 public:
  void Check(DataCheck* check) const override;

 private:
  static constexpr int32_t PRIORITY_BUMP_FOR_TARGETS_INRANGE = 1;

  int64_t RateTarget(const Candidate& candidate, int64_t priority, int64_t atLeast) override;
  int32_t HighestBonus() const override { return PRIORITY_BUMP_FOR_TARGETS_INRANGE; }
  bool CanHit(const Candidate& candidate) const;

  NavigationAgentComponent* agent_ = nullptr;
  RangedUnitComponent* ranged_ = nullptr;
};

/// Chooses among the targets that the turret can hit.
class TurretTargetFinderComponent final
    : public TargetFinderOf<TurretTargetFinderComponent, core::TurretTargetFinderComponent>,
      public IPhysicsInteractor {
 public:
  void Check(DataCheck* check) const override;

 private:
  int64_t RateTarget(const Candidate& candidate, int64_t priority, int64_t atLeast) override;
  bool IsInRange(const Candidate& candidate) const;

  TurretComponent* turret_ = nullptr;
};

/// Chooses among the targets within the unit's attack range.
class ProximityTargetFinderComponent final
    : public TargetFinderOf<ProximityTargetFinderComponent, core::ProximityTargetFinderComponent> {
 public:
  void Check(DataCheck* check) const override;

 private:
  int64_t RateTarget(const Candidate& candidate, int64_t priority, int64_t atLeast) override;

  IAttackComponent* attackComponent_ = nullptr;
};

}  // namespace game
