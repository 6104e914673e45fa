#include "client/menus/tutorial/tutorial_hooks.h"

#include "client/player/data/player_data_service.h"
#include "engine/widgets/button.h"

namespace game {

void TutorialHookButtonClick::Describe(Fields& fields) {
  TutorialHookBase::Describe(fields);
  fields.Add("target", target_);
}

bool TutorialHookButtonClick::AttachHook() {
  button_ = target_.FindComponent<Button>();
  if (!button_ && target_.Target()) button_ = target_.Target()->GetComponentInParents<Button>();
  if (button_) button_->Clicked.Subscribe(this, [this] { FireHook(); });
  return static_cast<bool>(button_);
}

void TutorialHookButtonClick::DetachHook() {
  if (button_) button_->Clicked.UnsubscribeAll(this);
  button_ = nullptr;
  target_.ClearTarget();
}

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
