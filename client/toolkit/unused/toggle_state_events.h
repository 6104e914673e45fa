#pragma once

#include "engine/assets/wired_event.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Turns the state of the `Toggle` on its object into two events.
///
///     ToggleStateEvents:
///       turnedOn: [Music.Play]
///       turnedOff: [Music.Stop]
///       sendInitialState: true      # also when it is created
///       alwaysInvoke: true          # also when the toggle announces the state that it had
class ToggleStateEvents final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;
  void SetState(bool isOn);

  WiredEvent<> TurnedOn;
  WiredEvent<> TurnedOff;

 private:
  void OnCreated() override;
  void OnValueChanged(bool isOn);

  bool sendInitialState_ = false;
  bool alwaysInvoke_ = false;
  bool wasOn_ = false;
};

}  // namespace game
