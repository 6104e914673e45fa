#include "client/toolkit/buttons/button_validator.h"

#include <memory>

#include "client/toolkit/popups/popup.h"
#include "engine/widgets/button.h"

namespace game {

void ButtonValidator::OnEnabled() { GetComponent<Button>()->Clicked.Subscribe<&ButtonValidator::OnButtonClick>(this); }

void ButtonValidator::OnDisabled() {
  if (const Ref<Button> button = GetComponent<Button>()) {
    button->Clicked.Unsubscribe<&ButtonValidator::OnButtonClick>(this);
  }
}

void ButtonValidator::OnButtonClick() {
  const std::optional<Error> error = GetValidationError();
  if (!eventChannel_) return;
  if (!error) return SendEvent(DefaultOutput());

  const auto texts = std::make_shared<DataChannel>();
  if (!error->Title.empty()) texts->Set(Popup::TITLE_DATA_KEY, error->Title);
  if (!error->Message.empty()) texts->Set(Popup::MESSAGE_DATA_KEY, error->Message);
  if (!error->Button.empty()) texts->Set(Popup::BUTTON_DATA_KEY, error->Button);
  SendEvent(NOTIFICATION_OUTPUT, texts);
}

}  // namespace game
