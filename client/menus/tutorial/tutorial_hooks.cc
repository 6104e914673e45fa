#include "client/menus/tutorial/tutorial_hooks.h"

#include "client/player/data/player_data_service.h"

namespace game {

void TutorialHookSceneObjectFound::Describe(Fields& fields) {
  TutorialHookBase::Describe(fields);
  fields.Add("target", target_);
  fields.Add("needsToBeFound", needsToBeFound_);
  fields.Add("needsToBeActive", needsToBeActive_);
}

void TutorialHookSceneObjectFound::OnFrame() {
  if (!IsAttached()) return;
  const Ref<SceneObject>& target = target_.Target();
  if (static_cast<bool>(target) != needsToBeFound_) return;
  if (target && needsToBeActive_.IsActive && target->IsActiveSelf() != needsToBeActive_.Value) return;
  FireHook();
}

bool TutorialHookUnitsUpgraded::AttachHook() {
  Services::Get<PlayerDataService>().UnitsUpgraded.Subscribe(this, [this](const auto&) { FireHook(); });
  return true;
}

void TutorialHookUnitsUpgraded::DetachHook() {
  if (const auto player = Services::Find<PlayerDataService>()) player->UnitsUpgraded.UnsubscribeAll(this);
}

}  // namespace game
