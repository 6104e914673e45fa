#include "client/menus/tutorial/tutorial_hook_base.h"

#include <utility>

#include "engine/assets/codecs.h"

namespace game {

void TutorialHookBase::Describe(Fields& fields) { fields.Add("isHookEnabled", isHookEnabled_); }

void TutorialHookBase::Activate(TutorialStep& step) {
  if (!isHookEnabled_ || isAttached_) return;
  step_ = &step;
  isAttached_ = AttachHook();
}

void TutorialHookBase::Deactivate() {
  if (std::exchange(isAttached_, false)) DetachHook();
  step_ = nullptr;
}

void TutorialHookBase::FireHook() {
  if (isAttached_ && step_) step_->Complete();
}

}  // namespace game
