#include "client/toolkit/buttons/button_validator.h"

#include <memory>

#include "client/toolkit/buttons/animated_button.h"
#include "client/toolkit/popups/popup.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"

namespace game {

void Refusal::SendTo(EventChannel& channel) const {
  const auto texts = std::make_shared<DataChannel>();
  if (!Title.empty()) texts->Set(Popup::TITLE_DATA_KEY, std::string(Title));
  if (!Message.empty()) texts->Set(Popup::MESSAGE_DATA_KEY, std::string(Message));
  if (!Button.empty()) texts->Set(Popup::BUTTON_DATA_KEY, std::string(Button));
  channel.SendEvent(Output.empty() ? ButtonValidator::NOTIFICATION_OUTPUT : std::string(Output), texts);
}

void ButtonValidator::Describe(Fields& fields) {
  fields.Add("eventName", eventName_);
  fields.Add("reason", reason_);
}

void ButtonValidator::OnEnabled() {
  GetComponent<Button>()->Clicked.Subscribe<&ButtonValidator::OnButtonClick>(this);
  Show(GetValidationError());
}

void ButtonValidator::OnDisabled() {
  if (const Ref<Button> button = GetComponent<Button>()) {
    button->Clicked.Unsubscribe<&ButtonValidator::OnButtonClick>(this);
  }
}

void ButtonValidator::OnFrame() {
  if (const std::optional<Refusal> refusal = GetValidationError(); refusal != shown_) Show(refusal);
}

void ButtonValidator::Show(const std::optional<Refusal>& refusal) {
  shown_ = refusal;
  if (refusal && reason_) reason_->SetTerm(std::string(refusal->Title));
  if (const Ref<Animator> animator = GetComponentInChildren<Animator>()) {
    animator->SetBool(LockableButton::ANIM_LOCKED_KEY, refusal.has_value());
    animator->SetBool(AnimatedButton::ANIM_READY_KEY, true);
  }
}

void ButtonValidator::OnButtonClick() {
  const std::optional<Refusal> refusal = GetValidationError();
  if (!eventChannel_) return;
  refusal ? refusal->SendTo(*eventChannel_) : SendEvent(DefaultOutput());
}

}  // namespace game
