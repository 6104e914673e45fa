#pragma once

#include <memory>
#include <string>

#include "client/flow/screen_parts.h"
#include "engine/scene/scene_component.h"

namespace game {

/// The base of what opens a popup by itself. It sends its event once while its screen is interactive and its condition
/// holds, and is armed again when the screen comes back from under the popup. Several on one screen take turns.
class PopupTrigger : public SceneComponent, public IEventSender, public IInteractivityObserver {
 public:
  /// Fires if it is valid, and returns whether it did. It runs in every frame.
  bool Evaluate();

  void BecameInteractive() override;

 protected:
  virtual std::string EventName() const = 0;
  virtual EventData GetEventData() { return std::make_shared<DataChannel>(); }
  /// A class adds its condition: `return PopupTrigger::IsValid() && HasRewards();`
  virtual bool IsValid() const { return IsInteractive && !popupIsActive_; }
  /// Just before the event is sent.
  virtual void OnBecameActive() {}
  /// When the popup has closed.
  virtual void OnBecameInactive() {}

  bool PopupIsActive() const { return popupIsActive_; }
  void OnFrame() override { Evaluate(); }

 private:
  void CoverScreen() const;

  bool popupIsActive_ = false;
};

}  // namespace game
