#pragma once

#include <string>
#include <utility>

#include "client/menus/tutorial/tutorial_step.h"
#include "client/toolkit/popups/popup_trigger.h"

namespace game {

/// Explains something in a popup, which opens as soon as no other popup covers the screen. The event carries the tip's
/// texts and pictures, for the layer "battle_tip".
///
///     TutorialBehaviourPopup: {eventName: Explain, tipId: store, completeType: OnClose}
class TutorialBehaviourPopup : public PopupTrigger, public ITutorialStepActivity {
 public:
  /// When the step is done. A client that dies while the popup is open has shown it with `OnOpen`, and hasn't with
  /// `OnClose`.
  enum class TutorialPopupCompleteType { OnOpen, OnClose };
  friend constexpr const char* EnumNames(TutorialPopupCompleteType) { return "OnOpen OnClose"; }

  explicit TutorialBehaviourPopup(std::string eventName = "") : eventName_(std::move(eventName)) {}

  void Describe(Fields& fields) override;
  void Activate(TutorialStep& step) override;
  void Deactivate() override { SetEnabled(false); }

 private:
  void OnCreated() override { SetEnabled(false); }
  std::string EventName() const override { return eventName_; }
  EventData GetEventData() override;
  void OnBecameActive() override { CompleteAt(TutorialPopupCompleteType::OnOpen); }
  void OnBecameInactive() override { CompleteAt(TutorialPopupCompleteType::OnClose); }
  void CompleteAt(TutorialPopupCompleteType moment);

  std::string eventName_;
  TutorialPopupCompleteType completeType_ = TutorialPopupCompleteType::OnOpen;
  std::string tipId_;
  Ref<TutorialStep> step_;  // stays after the step has left the screen, for the popup that is still open
};

}  // namespace game
