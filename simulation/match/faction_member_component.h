#pragma once

#include "schemas/factions.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/departure_observer.h"

namespace game {

/// Makes its entity a member of a faction, and passes that faction to the entity's IFactionObserver components.
class FactionMemberComponent final : public ComponentOf<FactionMemberComponent, core::FactionMemberComponent>,
                                     public DepartureObserver<FactionMemberComponent>,
                                     public IObservable,
                                     public IViewComponent {
 public:
  static constexpr int32_t NEUTRAL_FACTION_ID = -1;
  static constexpr int32_t UNKNOWN_FACTION_ID = -999;

  Event<game::Faction*> FactionChanged;

  /// Stored entities name their faction by id, and join it when the match begins.
  int32_t FactionID() const { return factionId_; }
  void SetFactionID(int32_t id) { factionId_ = id; }

  /// Null until the entity joins a faction. After the entity has left the match, this still returns its last faction.
  game::Faction* Faction() const { return faction_; }
  void SetFaction(game::Faction* faction);

  void SetOwner(Entity* owner) override;
  void Dispose() override { SetSceneEntities(nullptr); }

 private:
  void OnOwnerChanged(Entity* owner, EntityChange change, Component* component);
  void OnDeparture() override;

  void Load() override;
  void Save(core::FactionMemberComponent* stored) const override;
  void CopyRuntime(const FactionMemberComponent& from) override { factionId_ = from.factionId_; }

  int32_t factionId_ = NEUTRAL_FACTION_ID;
  game::Faction* faction_ = nullptr;
};

}  // namespace game
