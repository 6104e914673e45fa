#include "client/flow/behaviours/application_behaviours.h"

#include <utility>

#include "engine/app/app.h"
#include "engine/app/screen_timeout_manager.h"
#include "engine/assets/codecs.h"
#include "engine/input/input.h"

namespace game {

void HardwareBackButtonFlowBehaviour::Initialize() { handledFrame_ = Time().FrameCount(); }

void HardwareBackButtonFlowBehaviour::Update(bool active) {
  // When nodes come and go, one can be updated in the frame in which it began, or twice. One press must not count
  // twice.
  if (!active || !Input::Current().WasBackPressed() || handledFrame_ == Time().FrameCount()) return;
  handledFrame_ = Time().FrameCount();
  SendEvent(settings_.output());
}

void KeepScreenAwakeFlowBehaviour::Initialize() {
  ScreenTimeoutManager::RegisterKeepAwake();
  isHolding_ = true;
}

void KeepScreenAwakeFlowBehaviour::Release() {
  if (std::exchange(isHolding_, false)) ScreenTimeoutManager::UnregisterKeepAwake();
}

void HardwareBackButtonListener::Describe(Fields& fields) { fields.Add("backEvent", backEvent_); }

void HardwareBackButtonListener::OnFrame() {
  if (Input::Current().WasBackPressed()) backEvent_.Raise();
}

void KeepScreenAwake::OnEnabled() { ScreenTimeoutManager::RegisterKeepAwake(); }

void KeepScreenAwake::OnDisabled() { ScreenTimeoutManager::UnregisterKeepAwake(); }

}  // namespace game
