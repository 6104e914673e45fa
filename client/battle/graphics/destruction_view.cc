#include "client/battle/graphics/destruction_view.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "base/log.h"
#include "engine/animation/animation_clip.h"
#include "engine/animation/clip_player.h"
#include "engine/assets/codecs.h"
#include "engine/core/chance.h"
#include "engine/scene/instantiate.h"
#include "engine/scene/transform.h"

namespace game {

void DestructionObjectState::Describe(Fields& fields) {
  fields.Add("healthPercent", healthPercent_);
  fields.Add("effectSpawnpoints", effectSpawnpoints_);
  fields.Add("destructionEffect", destructionEffect_);
  fields.Add("destructionEffectLifetime", destructionEffectLifetime_);
  fields.Add("animClip", animClip_);
}

void DestructionObjectState::SetActive(bool isActive) {
  for (SceneObject* child : std::vector(Owner().Children())) child->SetActive(isActive);
  if (!animClip_ || animComponent_) return;

  animComponent_ = Owner().AddComponent<ClipPlayer>();
  animComponent_->AddClip(*animClip_);
  destructionEffectLifetime_ = animClip_->Length();
}

void DestructionObjectState::PlayDestroyEffect() {
  if (std::exchange(isDestroyed_, true)) return;
  if (animComponent_) {
    if (TryStartEffect()) Start(SpawnEffectsOneByOne());
    return animComponent_->Play(animClip_->ShortName());
  }

  if (TryStartEffect()) {
    for (const Ref<Transform>& point : effectSpawnpoints_) SpawnEffect(point);
    if (!destructionEffect_) {
      Log::Warning("[DestructionObjectState] 'DestructionEffect' is missing on sceneobject: {}", Owner().Name());
    }
  }
  SetActive(false);
}

void DestructionObjectState::PlayHealthEffect() {
  if (!std::exchange(isDestroyed_, false)) return;
  SetActive(true);
  if (!animComponent_) return;
  // Or it would come back in the pose in which it fell.
  animComponent_->Stop();
  animComponent_->SampleClip(*animClip_, 0);
}

bool DestructionObjectState::TryStartEffect() {
  if (effectTimer_ && !effectTimer_->Expired()) return false;
  effectTimer_.emplace(EFFECT_COOLDOWN, true);
  return true;
}

void DestructionObjectState::SpawnEffect(const Ref<Transform>& point) {
  if (!destructionEffect_ || !point) return;
  const Ref<SceneObject> copy =
      Instantiate(*destructionEffect_, point->Position(), point->Rotation(), Owner().Parent());
  if (copy) copy->Destroy(destructionEffectLifetime_);
}

Routine DestructionObjectState::SpawnEffectsOneByOne() {
  for (const Ref<Transform>& point : effectSpawnpoints_) {
    SpawnEffect(point);
    const float pause = Random().Between(0.02f, 0.5f);
    co_await Seconds(pause);
  }
}

void DestructionView::Describe(Fields& fields) {
  fields.Add("destructionViewStates", destructionViewStates_);
  fields.Add("debris", debris_);
}

void DestructionView::OnCreated() {
  std::erase_if(destructionViewStates_, [](const auto& stage) { return !stage; });
  std::ranges::stable_sort(destructionViewStates_, std::greater(),
                           [](const auto& stage) { return stage->HealthPercent(); });
  for (const auto& stage : destructionViewStates_) stage->SetActive(stage == destructionViewStates_.front());
  if (debris_) debris_->SetActive(false);
}

DestructionObjectState* DestructionView::CurrentState() const {
  if (destructionViewStates_.empty()) return nullptr;
  return destructionViewStates_[std::min(currentIndex_, destructionViewStates_.size() - 1)].Get();
}

void DestructionView::SetHealth(Fixed health, bool) {
  if (!CurrentState()) return;
  const auto share = static_cast<float>(health);
  while (currentIndex_ > 0 && destructionViewStates_[currentIndex_ - 1]->ShouldBeHealed(share)) Heal();
  while (!CurrentState()->IsDestroyed() && CurrentState()->ShouldBeDestroyed(share)) Break();
}

void DestructionView::Heal() {
  CurrentState()->SetActive(false);
  --currentIndex_;
  CurrentState()->PlayHealthEffect();
}

void DestructionView::Break() {
  CurrentState()->PlayDestroyEffect();
  if (++currentIndex_ < destructionViewStates_.size()) return CurrentState()->SetActive(true);
  if (debris_) debris_->SetActive(true);
}

}  // namespace game
