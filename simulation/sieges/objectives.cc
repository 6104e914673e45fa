/*
 * Measures progress towards each objective in Update and calls Complete when the goal is met. The
 * gate, time and inactivity objectives write their progress to the stored message and raise
 * Changed before they test for completion. The out-of-units objective only asks its owner's
 * faction.
 */
#include "simulation/sieges/objectives.h"

#include "simulation/combat/health_component.h"
#include "simulation/entities/data_check.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/player_faction.h"
#include "simulation/match/recorder.h"

namespace game {

void ObjectiveDestroyGates::Update() {
  // The search is repeated every frame until it finds a gate, so a map whose gates appear late
  // still works. Until then the objective can't complete.
  if (quantumGates_.empty()) FindEnemyGates();
  if (quantumGates_.empty()) return;
  const Fixed health = Fixed::Max(0, GetTotalHealth());
  *MutableStored()->mutable_gatehealth() = ToStored(health);
  if (health == previousHealth_) return;
  Changed.Raise(this);
  if (health <= 0) Complete();
  previousHealth_ = health;
}

void ObjectiveDestroyGates::FindEnemyGates() {
  for (Entity* entity : *SceneEntities()) {
    if (!IsQuantumGate(entity) || !IsOpponent(Owner(), entity) || !entity->HasComponent<HealthComponent>()) continue;
    // Statuses are added in step with quantumGates_, because GetTotalHealth uses one index for
    // both lists.
    MutableStored()->add_gatestatus();
    quantumGates_.push_back(entity);
  }
}

Fixed ObjectiveDestroyGates::GetTotalHealth() {
  Fixed total;
  for (size_t i = 0; i < quantumGates_.size(); ++i) {
    const auto* health = quantumGates_[i]->TryGetComponent<HealthComponent>();
    // A gate that has lost its health component adds nothing to the total and keeps its last
    // destroyed flag.
    if (!health) continue;
    total += health->Health();
    MutableStored()->mutable_gatestatus(static_cast<int>(i))->set_destroyed(health->IsDead());
  }
  return total;
}

void ObjectiveTime::SetTime(Fixed time) {
  *MutableStored()->mutable_stime() = ToStored(Fixed::Min(TargetTime(), time));
  Changed.Raise(this);
}

void ObjectiveTime::Check(DataCheck* check) const {
  check->Advise(TargetTime() > 0, "STargetTime", "is missing, so nobody ever reaches it");
}

void ObjectiveTime::Update() {
  SetTime(Recorder()->CurrentTime());
  if (PercentageCompleted() >= 1) Complete();
}

void ObjectiveOutOfUnits::Update() {
  if (IsCompleted()) return;
  // If the owner's faction is not a PlayerFaction, the cast gives null and the objective stays
  // open.
  const auto* player = dynamic_cast<PlayerFaction*>(GetFaction(Owner()));
  if (player && player->OutOfUnits()) Complete();
}

void ObjectiveInactivity::SetInactivityTime(Fixed time) {
  *MutableStored()->mutable_sinactivitytime() = ToStored(time);
  Changed.Raise(this);
}

void ObjectiveInactivity::Check(DataCheck* check) const {
  check->Advise(ThresholdTime() > 0, "SThresholdTime", "is missing, so it is reached at once");
}

void ObjectiveInactivity::SetFaction(game::Faction* faction) {
  // Unsubscribing from the old player first keeps a single subscription. Dispose passes null,
  // which leaves this object with none.
  if (player_) player_->EntityDeployed.Remove<&ObjectiveInactivity::OnEntityDeployed>(this);
  IFactionObserver::SetFaction(faction);
  player_ = dynamic_cast<PlayerFaction*>(faction);
  if (player_) player_->EntityDeployed.Add<&ObjectiveInactivity::OnEntityDeployed>(this);
}

void ObjectiveInactivity::Update() {
  if (!player_) return;
  // Any unit in the scene restarts the count, so only an unbroken absence adds up to the
  // threshold.
  SetInactivityTime(player_->HasUnitsInScene() ? 0 : InactivityTime() + Recorder()->FrameDuration());
  if (InactivityTime() >= ThresholdTime()) Complete();
}

}  // namespace game
