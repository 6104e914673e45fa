#include "client/battle/effects/entity_effects.h"

#include <utility>

#include "client/battle/view/game_view_item.h"
#include "engine/assets/codecs.h"
#include "engine/scene/transform.h"
#include "simulation/combat/area_targetter_component.h"
#include "simulation/combat/damage_component.h"

namespace game {

void AreaScale::Describe(Fields& fields) { fields.Add("radius", radius_); }

void AreaScale::SetViewItem(const Ref<GameViewItem>& viewItem) {
  IViewItemInteractor::SetViewItem(viewItem);
  if (!viewItem || radius_ <= 0) return;
  const auto* area = viewItem->GetComponent<AreaTargetterComponent>();
  const auto* explosion = viewItem->GetComponent<DamageComponent>();
  if (!area && !explosion) return;
  GetTransform().SetLocalScale(
      Vector3(static_cast<float>(area ? area->CachedRadius() : explosion->Radius()) / radius_));
}

void AreaScale::OnStart() { GetTransform().SetRotation(NO_ROTATION); }

void HealVisualizer::Describe(Fields& fields) {
  fields.Add("minShare", minShare_);
  fields.Add("onHealed", onHealed_);
}

void HealVisualizer::SetHealth(Fixed health, bool) {
  const float before = std::exchange(health_, static_cast<float>(health));
  if (health_ - before >= minShare_) onHealed_.Raise();
}

}  // namespace game
