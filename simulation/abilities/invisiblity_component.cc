#include "simulation/abilities/invisiblity_component.h"

#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"
#include "simulation/navigation/target_components.h"

namespace game {

void InvisiblityComponent::SetOwner(Entity* owner) {
  ComponentOf::SetOwner(owner);
  if (owner) unit_ = owner;
}

void InvisiblityComponent::Update() {
  BaseStatusEffect::Update();
  if (FollowHits(Owner())) Owner()->AddComponent<NonTargetableComponent>();

  elapsedTime_ += Recorder()->FrameDuration() * GetTimeScale(Owner());
  const bool isInvisible = elapsedTime_ > TIME_TO_BECOME_INVISIBLE;
  if (isInvisible == isInvisible_) return;
  isInvisible_ = isInvisible;
  Changed.Raise(this);
  auto* marker = Owner()->TryGetComponent<NonTargetableComponent>();
  if (isInvisible && !marker) Owner()->AddComponent<NonTargetableComponent>();
  if (!isInvisible && marker) Owner()->DestroyComponent(marker);
}

void InvisiblityComponent::Dispose() {
  StopFollowingHits();
  if (!unit_) return;
  // This may remove a marker that the unit had before it became invisible. Recorded matches depend on that.
  if (auto* marker = unit_->TryGetComponent<NonTargetableComponent>()) unit_->DestroyComponent(marker);
  unit_ = nullptr;
}

}  // namespace game
