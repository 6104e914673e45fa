#pragma once

#include "engine/widgets/button.h"

namespace game {

/// A button that announces whether it can be used, each time that is set.
///
///     EventButton:
///       interactableOnEvent: [{Lock.SetActive: false}]
///       interactableOffEvent: [{Lock.SetActive: true}]
///       sendInitialState: false       # by default it also does so when it starts
class EventButton final : public Button {
 public:
  void Describe(Fields& fields) override;

  void SetInteractable(bool isInteractable) override;
  void SendEvent() { (IsInteractableSelf() ? InteractableOnEvent : InteractableOffEvent).Raise(); }

  WiredEvent<> InteractableOnEvent;
  WiredEvent<> InteractableOffEvent;

 private:
  void OnStart() override;

  bool sendInitialState_ = true;
};

}  // namespace game
