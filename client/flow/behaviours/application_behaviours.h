// What connects the flow, and single screens, with the state of the application and the device.
#pragma once

#include <cstdint>

#include "client/flow/flow_behaviour.h"
#include "engine/assets/wired_event.h"
#include "engine/scene/scene_component.h"
#include "schemas/client/flow/basic_behaviours.pb.h"

namespace game {

/// Sends an event when the back key goes down, unless another layer lies above.
///
///     - backKey: Close
class HardwareBackButtonFlowBehaviour final : public FlowBehaviourOf<::HardwareBackButtonFlowBehaviour> {
 public:
  void Update(bool active) override;
  void Initialize() override;

 private:
  int64_t handledFrame_ = 0;
};

/// Keeps the screen from sleeping while its node is active.
class KeepScreenAwakeFlowBehaviour final : public FlowBehaviourOf<::KeepScreenAwakeFlowBehaviour> {
 public:
  void Initialize() override;
  void Deactivate() override { Release(); }
  void Dispose() override { Release(); }

 private:
  void Release();

  bool isHolding_ = false;
};

/// Hears the back key, whatever the flow's state is.
///
///     HardwareBackButtonListener: {backEvent: [Panel.Close]}
class HardwareBackButtonListener final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnFrame() override;

  WiredEvent<> backEvent_;
};

/// Keeps the screen from sleeping while it is enabled.
///
///     KeepScreenAwake: {}
class KeepScreenAwake final : public SceneComponent {
 private:
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace game
