#pragma once

#include <string>

#include "client/flow/screen_parts.h"
#include "engine/localization/term.h"
#include "engine/scene/scene_component.h"
#include "schemas/protocol/account.pb.h"

namespace game {

class Button;
class DynamicLocalize;
class NameInputField;

/// Lets the player choose another name. It sends "Close" when that is done, and "ErrorPopup" with the texts of a
/// refusal. menus/settings/rename_popup.yaml shows its fields.
class ChangeNamePopup final : public SceneComponent, public IEventSender {
 public:
  static constexpr char CLOSE_EVENT[] = "Close";
  static constexpr char ERROR_POPUP_EVENT[] = "ErrorPopup";

  void Describe(Fields& fields) override;

  /// Checks the name as the server will, and then asks it.
  void Confirm();
  void Close() { SendEvent(CLOSE_EVENT); }
  bool IsInputActive() const;

 private:
  using Reason = dtos::account::ChangeNameFailed::Reason;

  void OnStart() override;
  void WatchInput();
  Routine AwaitAnswer();
  void SetLoading(bool isLoading);
  void ShowError(Reason reason);
  std::string GetErrorTerm(Reason reason) const;

  bool isInitialNameChange_ = false;
  Ref<SceneObject> mainPanel_;
  Ref<NameInputField> playerNameInput_;
  Ref<SceneObject> loadingIndicator_;
  Ref<Button> confirmButton_;
  Ref<DynamicLocalize> warningContainer_;
  float moveUpPercentage_ = 0.3f;
  Term errorTitle_;
  Term errorProfanity_;
  Term errorLength_;
  Term errorUnknown_;
  Term errorNoMoreNameChanges_;
  Term warningOnlyOneChange_;
  Term warningChangesRemaining_;
};

/// Shows the player's name on the label below it, and disables the button beside it when no change is left.
///
///     ChangeNameButton: {}
class ChangeNameButton final : public SceneComponent {
 private:
  void OnStart() override;
  void Update();
};

}  // namespace game
