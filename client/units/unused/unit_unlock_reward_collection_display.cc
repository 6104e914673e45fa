#include "client/units/unused/unit_unlock_reward_collection_display.h"

#include "client/toolkit/effects/animated_visibility.h"
#include "client/units/unit_portrait.h"

namespace game {
namespace {

constexpr float UNITUNLOCK_INTERVAL_DURATION = 0.333f;
constexpr float APPEARANCE = 0.5f;

}  // namespace

void UnitUnlockRewardCollectionDisplay::OnRebuilt() {
  for (float delay = 0; const Ref<CompoundEntityDisplay>& unit : displays_) {
    if (const Ref<UnitPortrait> portrait = unit->GetComponentInChildren<UnitPortrait>()) {
      portrait->SetVisibleElements({UnitPortrait::ElementType::Image, UnitPortrait::ElementType::UnitType});
    }
    if (const Ref<AnimatedVisibility> visibility = unit->GetComponent<AnimatedVisibility>()) {
      visibility->Show(true, APPEARANCE, delay);
    }
    delay += UNITUNLOCK_INTERVAL_DURATION;
  }
}

}  // namespace game
