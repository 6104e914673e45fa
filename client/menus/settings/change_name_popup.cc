/*
 * Takes a new player name from the input field, checks it on the client and then asks the server
 * through the `Rename` request of the player data service. That request and the `RenameWish` flag
 * both outlive the popup, so a popup opened later can pick up an answer that an earlier one
 * missed. `AwaitAnswer` runs at the start and again after a request is sent, and ends with an
 * error, by closing, or with the controls ready for use. The button class at the end draws on the
 * same player data for its label and its state.
 */
#include "client/menus/settings/change_name_popup.h"

#include <utility>

#include "base/log.h"
#include "client/connection/network_manager_service.h"
#include "client/content/documents.h"
#include "client/menus/widgets/keyboard_room.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/buttons/limited_input_fields.h"
#include "client/toolkit/popups/popup.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/player_name_display.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/text/unicode.h"
#include "engine/widgets/button.h"
#include "protocol/player_names.h"
#include "schemas/configuration.pb.h"

namespace game {

using dtos::account::ChangeNameFailed;

namespace {

/// Outlives the popup, like the request.
struct RenameWish {
  bool IsOpen = false;  // no popup has shown yet how it ended
};

}  // namespace

// The strings are the keys by which a layout sets the fields, so a key changed here must change in
// the layouts too.
void ChangeNamePopup::Describe(Fields& fields) {
  fields.Add("isInitialNameChange", isInitialNameChange_);
  fields.Add("mainPanel", mainPanel_);
  fields.Add("playerNameInput", playerNameInput_);
  fields.Add("loadingIndicator", loadingIndicator_);
  fields.Add("confirmButton", confirmButton_);
  fields.Add("warningContainer", warningContainer_);
  fields.Add("moveUpPercentage", moveUpPercentage_);
  fields.Add("errorTitle", errorTitle_);
  fields.Add("errorProfanity", errorProfanity_);
  fields.Add("errorLength", errorLength_);
  fields.Add("errorUnknown", errorUnknown_);
  fields.Add("errorNoMoreNameChanges", errorNoMoreNameChanges_);
  fields.Add("warningOnlyOneChange", warningOnlyOneChange_);
  fields.Add("warningChangesRemaining", warningChangesRemaining_);
  fields.Add("Confirm", &ChangeNamePopup::Confirm);
}

// While a request is waiting this is false even for a focused field, because `SetLoading` turns
// its interaction off.
bool ChangeNamePopup::IsInputActive() const {
  return playerNameInput_->IsInteractable() && playerNameInput_->IsFocused();
}

void ChangeNamePopup::OnStart() {
  const LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
  // Once a change has been counted the initial naming is over, so the popup closes before it
  // subscribes or starts anything.
  if (isInitialNameChange_ && player.TimesUserNameChanged > 0) return Close();
  const auto config = GetDocument<core::GameConfig>();
  playerNameInput_->InitNameInput(config->namelengthmin(), config->namelengthmax(), player.UserName);
  if (warningContainer_ && !isInitialNameChange_) {
    // With a maximum of 3 and 2 changes made, 1 is left and the text for one change is used. With
    // 0 left, the text with the number is used, as for 2 or more.
    const int remaining = config->namechangesmax() - player.TimesUserNameChanged;
    const Term& warning = remaining == 1 ? warningOnlyOneChange_ : warningChangesRemaining_;
    warningContainer_->SetLocalizedString({warning.Key, {{"ARG0", remaining}}});
    warningContainer_->Owner().SetActive(true);
  }
  WatchInput();
  Start(AwaitAnswer());  // an earlier popup may have asked, and closed before the answer
}

void ChangeNamePopup::WatchInput() {
  // Typing applies just the first trim flag and the end of editing just the second. `Confirm`
  // therefore passes both again instead of relying on these handlers.
  playerNameInput_->ValueChanged.Subscribe(
      this, [this](const std::string& text) { playerNameInput_->SetText(TrimText(text, true, false, false)); });
  playerNameInput_->EditEnded.Subscribe(
      this, [this](const std::string& text) { playerNameInput_->SetText(TrimText(text, false, true, false)); });
  // A larger `moveUpPercentage_` gives a smaller argument: the default of 0.3 passes 0.2.
  Start(MakeRoomForKeyboard(mainPanel_, playerNameInput_, 0.5f - moveUpPercentage_));
}

void ChangeNamePopup::Confirm() {
  PlayerDataService& service = Services::Get<PlayerDataService>();
  // One request at a time: a press is ignored until the last one is answered, whichever popup sent
  // it.
  if (service.Rename.IsUnanswered()) return;
  const LocalPlayerData& player = service.Data();
  dtos::account::Name wish;
  wish.set_name(TrimText(playerNameInput_->Text(), true, true, false));
  // An empty result means that the name may be sent. A refusal found here is shown without asking
  // the server, and the popup stays open for another try.
  if (const std::optional<Reason> reason =
          CheckNameChange(wish.name(), player.TimesUserNameChanged, *GetDocument<core::GameConfig>())) {
    if (reason == ChangeNameFailed::PROFANITY) Log::Info("[ChangeNamePopup] Client side profanity detected");
    return ShowError(*reason);
  }
  // Case is ignored, so "anna" for "Anna" counts as no change and closes without a request. As
  // this follows the check, a refused name shows its error even when it equals the current one.
  if (ToUpperCase(wish.name()) == ToUpperCase(player.UserName)) return Close();
  service.Rename.Ask(msgtypes::ChangeName, wish, {msgtypes::ChangeNameFailed});
  // This must be set before `AwaitAnswer` takes it, or a refusal would count as already shown.
  App::Current().Global<RenameWish>().IsOpen = true;
  Start(AwaitAnswer());
}

Routine ChangeNamePopup::AwaitAnswer() {
  const ServerRequest& rename = Services::Get<PlayerDataService>().Rename;
  // Kept from before the loop, which runs until the request is answered. It tells a popup that saw
  // the request pending from one that found nothing under way.
  const bool wasUnanswered = rename.IsUnanswered();
  while (rename.IsUnanswered()) {
    // The loading state follows `IsWaiting`, but the loop follows `IsUnanswered`. If the two
    // differ, the button is visible and `Confirm` discards the press.
    SetLoading(rename.IsWaiting());
    co_await NextFrame();
  }
  // Taking the flag clears it, so one popup reports the answer and later ones don't repeat an old
  // failure that the request still holds.
  const bool isToldAlready = !std::exchange(App::Current().Global<RenameWish>().IsOpen, false);
  const auto* failure = rename.Answer<ChangeNameFailed>();
  if (failure && !isToldAlready) co_return ShowError(failure->reason());
  // A popup that waited closes. One that opened with nothing pending stays, with its controls
  // enabled.
  wasUnanswered ? Close() : SetLoading(false);
}

void ChangeNamePopup::SetLoading(bool isLoading) {
  confirmButton_->Owner().SetActive(!isLoading);
  playerNameInput_->SetInteractable(!isLoading);
  loadingIndicator_->SetActive(isLoading);
}

// The controls come back first, so the player can correct the name after the error.
void ChangeNamePopup::ShowError(Reason reason) {
  SetLoading(false);
  std::vector<LocalizedString::Variable> variables;
  // The length text is the one that gets variables: limits of 3 and 12 would fill ARG0 with 3 and
  // ARG1 with 12.
  if (reason == ChangeNameFailed::WRONGLENGHT) {
    const auto config = GetDocument<core::GameConfig>();
    variables = {{"ARG0", config->namelengthmin()}, {"ARG1", config->namelengthmax()}};
  }
  SendEvent(ERROR_POPUP_EVENT, {{Popup::TITLE_DATA_KEY, errorTitle_.Key},
                                {Popup::MESSAGE_DATA_KEY, GetErrorTerm(reason)},
                                {Popup::MESSAGE_VARIABLES_DATA_KEY, variables}});
}

std::string ChangeNamePopup::GetErrorTerm(Reason reason) const {
  switch (reason) {
    case ChangeNameFailed::ENOUGHTIMES:
      return errorNoMoreNameChanges_.Key;
    case ChangeNameFailed::WRONGLENGHT:
      return errorLength_.Key;
    case ChangeNameFailed::PROFANITY:
      return errorProfanity_.Key;
    // Also catches reasons that have no text of their own here.
    default:
      return errorUnknown_.Key;
  }
}

void ChangeNameButton::OnStart() {
  Follow<&ChangeNameButton::Update>(Services::Get<PlayerDataService>().UserNameChanged);
}

void ChangeNameButton::Update() {
  const LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
  // The search includes inactive objects, so the label gets the name even while it is hidden.
  GetComponentInChildren<PlayerNameDisplay>(Inactive::Include)->SetPlayerName(player.UserName);
  const int32_t maximum = GetDocument<core::GameConfig>()->namechangesmax();
  // With a maximum of 3, the button works after 2 changes and is disabled after 3.
  GetComponent<Button>()->SetInteractable(player.TimesUserNameChanged < maximum);
}

}  // namespace game
