#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "schemas/navigation.pb.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"
#include "simulation/match/capabilities.h"
#include "simulation/math/fixed_vectors.h"
#include "simulation/navigation/target.h"

namespace game {

class FactionMemberComponent;
class IAttackComponent;
class NavigationAgentComponent;
class RangedUnitComponent;
class TurretComponent;

/// Decides whom a unit or turret attacks.
class BaseTargetFinder : public Component,
                         public IComponentDescription,
                         public IFactionObserver,
                         public IObservable,
                         public ISceneObserver,
                         public IViewComponent,
                         public IZozizSettingsObserver {
 public:
  static constexpr int32_t TAUNT_PRIORITY = 1000;

  struct ComponentStats {
    enum : int32_t { AttackTarget = 1 };
  };

  using TargetList = google::protobuf::RepeatedPtrField<core::Target>;
  virtual const TargetList& Targets() const = 0;
  /// How many updates pass from one search to the next; at least one.
  virtual int32_t TargetUpdateInterval() const = 0;
  virtual core::TargetFinderType FactionType() const = 0;

  /// Between two searches, only a change of sides or the target's end takes it away.
  Entity* CurrentTarget() const { return currentTarget_; }
  /// Empty without a target. A clone knows the id, but not the target itself.
  const std::string& CurrentTargetID() const { return currentTargetId_; }

  /// Called by the unit's brain when it wants to know its target, which may then change.
  void Update();

  void SetSceneEntities(IReadOnlyEntitySet* scene) override;
  void SetFaction(game::Faction* faction) override;
  void Dispose() override;

  void Describe(DescriptionWriter* writer) const override;
  void Check(DataCheck* check) const override;

 protected:
  using Component::Component;
  void CopyBase(const BaseTargetFinder& from) { currentTargetId_ = from.currentTargetId_; }

  struct Candidate {
    Entity* Unit;
    Fixed3 Offset;      // from the unit that searches
    Fixed SqrDistance;  // on the ground
  };

  /// The best candidate, or none.
  virtual Entity* FindTarget();
  /// How much the unit wants the candidate; negative if not at all. What is rated below `atLeast` isn't chosen anyway,
  /// so the costly questions about it can be left out. Wider than stored priorities, because some count one more.
  virtual int64_t RateTargetPriority(const Candidate& candidate, int64_t atLeast);

 private:
  IReadOnlyEntitySet* Candidates() const;
  void Begin();
  void SetCurrentTarget(Entity* target);
  void FollowFaction(Entity* target);
  void OnTargetFactionChanged(game::Faction*) { SetCurrentTarget(nullptr); }
  void OnEntityRemoved(IReadOnlyEntitySet*, Entity* entity);

  Entity* currentTarget_ = nullptr;
  std::string currentTargetId_;
  FactionMemberComponent* followedMember_ = nullptr;  // the target's
  std::vector<Target> targets_;                       // the most important first; filled by the first update
  int32_t frame_ = -1;                                // counts updates; negative before the first one
  bool isFrenzied_ = false;
};

/// An error in game data unless the unit can find targets.
void RequireTargetFinder(DataCheck* check);

/// The finders store the same, each in a message of its own.
template <class Class, class Message, class Base = BaseTargetFinder>
class TargetFinderOf : public ComponentOf<Class, Message, Base> {
 public:
  const BaseTargetFinder::TargetList& Targets() const override { return this->Stored().stargets(); }
  int32_t TargetUpdateInterval() const override { return std::max(1, this->Stored().updateinterval()); }
  core::TargetFinderType FactionType() const override { return this->Stored().factiontype(); }
};

/// Chooses whom the unit can walk up to.
class MeleeTargetFinder : public BaseTargetFinder {
 public:
  void Check(DataCheck* check) const override;

 protected:
  using BaseTargetFinder::BaseTargetFinder;

  NavigationAgentComponent* Agent();
  int64_t RateTargetPriority(const Candidate& candidate, int64_t atLeast) override;

 private:
  NavigationAgentComponent* agent_ = nullptr;
};

class MeleeUnitTargetFinderComponent final
    : public TargetFinderOf<MeleeUnitTargetFinderComponent, core::MeleeUnitTargetFinderComponent, MeleeTargetFinder> {};

/// Attacks the walls on its way.
class WallDestroyMeleeUnitTargetFinderComponent final
    : public TargetFinderOf<WallDestroyMeleeUnitTargetFinderComponent, core::WallDestroyMeleeUnitTargetFinderComponent,
                            MeleeTargetFinder> {
 private:
  Entity* FindTarget() override;
};

/// Prefers whom the unit can hit from where it is to whom it would have to walk.
class RangedUnitTargetFinderComponent final
    : public TargetFinderOf<RangedUnitTargetFinderComponent, core::RangedUnitTargetFinderComponent>,
      public IPhysicsInteractor {
 public:
  void Check(DataCheck* check) const override;

 private:
  static constexpr int32_t PRIORITY_BUMP_FOR_TARGETS_INRANGE = 1;

  int64_t RateTargetPriority(const Candidate& candidate, int64_t atLeast) override;
  bool CanHit(const Candidate& candidate) const;

  NavigationAgentComponent* agent_ = nullptr;
  RangedUnitComponent* ranged_ = nullptr;
};

/// Chooses whom the turret can hit from where it is.
class TurretTargetFinderComponent final
    : public TargetFinderOf<TurretTargetFinderComponent, core::TurretTargetFinderComponent>,
      public IPhysicsInteractor {
 public:
  void Check(DataCheck* check) const override;

 private:
  int64_t RateTargetPriority(const Candidate& candidate, int64_t atLeast) override;
  bool IsInRange(const Candidate& candidate) const;

  TurretComponent* turret_ = nullptr;
};

/// Chooses whom the unit's attack reaches from where it is.
class ProximityTargetFinderComponent final
    : public TargetFinderOf<ProximityTargetFinderComponent, core::ProximityTargetFinderComponent> {
 public:
  void Check(DataCheck* check) const override;

 private:
  int64_t RateTargetPriority(const Candidate& candidate, int64_t atLeast) override;

  IAttackComponent* attackComponent_ = nullptr;
};

}  // namespace game
