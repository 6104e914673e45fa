#include "client/menus/settings/account_popups.h"

#include <utility>

#include "base/log.h"
#include "client/connection/network_manager_service.h"
#include "client/menus/boot/scenes.h"
#include "client/menus/widgets/keyboard_room.h"
#include "client/platform/current_device.h"
#include "client/platform/platform_names.h"
#include "client/player/account/main_connection_flow_behavior.h"
#include "client/player/account/native_account_service.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"
#include "engine/text/label.h"
#include "engine/widgets/input_field.h"
#include "protocol/player_names.h"
#include "protocol/utf16.h"
#include "schemas/protocol/account.pb.h"

namespace game {

void AccountsPopup::Describe(Fields& fields) {
  fields.Add("infoLocalize", infoLocalize_);
  fields.Add("platformNames", platformNames_);
  fields.Add("googlePlayContainer", googlePlayContainer_);
  fields.Add("googleLogInOrOutText", googleLogInOrOutText_);
  fields.Add("logInTerm", logInTerm_);
  fields.Add("logOutTerm", logOutTerm_);
  fields.Add("LinkDevice", &AccountsPopup::LinkDevice);
  fields.Add("GooglePlayLogInOrOut", &AccountsPopup::GooglePlayLogInOrOut);
}

void AccountsPopup::OnStart() {
  infoLocalize_->SetVariable("TYPE", platformNames_->GetNativeAccountTerm());
  connectionFinished_.emplace(CurrentDevice().GameServices().ConnectionFinished);
  connectionFinished_->Subscribe<&AccountsPopup::OnConnectionFinished>(this);
  googlePlayContainer_->SetActive(CurrentDevice().Facts().Platform == Platform::Android);
  ShowSignedIn(IsSignedIn());
}

bool AccountsPopup::IsSignedIn() const {
  return CurrentDevice().GameServices().IsConnected() &&
         !Services::Get<PlayerDataService>().Data().NativeAccountForcedDisconnected();
}

void AccountsPopup::ShowSignedIn(bool isSignedIn) {
  googleLogInOrOutText_->SetTerm((isSignedIn ? logOutTerm_ : logInTerm_).Key);
}

void AccountsPopup::GooglePlayLogInOrOut() {
  IGameServices& platform = CurrentDevice().GameServices();
  PlayerDataService& player = Services::Get<PlayerDataService>();
  const bool signsOut = IsSignedIn();
  if (platform.IsConnected()) platform.Disconnect();

  // An account that is stored as the linked one isn't looked up at the next start.
  const std::string accountId = signsOut ? Services::Get<NativeAccountService>().NativePlayerId() : "";
  if (signsOut && accountId.empty())
    Log::Error("[AccountsPopup] The platform reported a connection without a player id.");
  player.Data().SetNativeAccountForcedDisconnected(signsOut);
  player.Data().SetNativeAccountID(accountId);
  player.SaveLocalPlayerData();
  signsOut ? ShowSignedIn(false) : platform.Connect();
}

void AccountsPopup::OnConnectionFinished(const GameServicesError& error) {
  Log::Info("[AccountsPopup] GooglePlayConnected results: {}, code: {}", error ? "False" : "True", error.Code);
  ShowSignedIn(!error);
  PlayerDataService& player = Services::Get<PlayerDataService>();
  player.Data().SetNativeAccountForcedDisconnected(static_cast<bool>(error));
  player.SaveLocalPlayerData();
}

void LinkDevicePopup::Describe(Fields& fields) {
  fields.Add("platformNames", platformNames_);
  fields.Add("linkSameFamilyInstructionsDynamicLocalize", linkSameFamilyInstructionsDynamicLocalize_);
  fields.Add("readonlyOutputCode", readonlyOutputCode_);
  fields.Add("inputLinkCode", inputLinkCode_);
  fields.Add("linkErrorTextLocalize", linkErrorTextLocalize_);
  fields.Add("enterCodeErrorContainer", enterCodeErrorContainer_);
  fields.Add("linkDeviceButton", linkDeviceButton_);
  fields.Add("linkDeviceLoadingIndicator", linkDeviceLoadingIndicator_);
  fields.Add("loadingTerm", loadingTerm_);
  fields.Add("codeWrongLengthErrorTerm", codeWrongLengthErrorTerm_);
  fields.Add("codeNotValidErrorTerm", codeNotValidErrorTerm_);
  fields.Add("stateSceneObjects", stateSceneObjects_);
  fields.Add("LoadLinkCode", &LinkDevicePopup::LoadLinkCode);
  fields.Add("SubmitLink", &LinkDevicePopup::SubmitLink);
  fields.Add("SetState", &LinkDevicePopup::SetState);
}

void LinkDevicePopup::OnStart() {
  Start(MakeRoomForKeyboard(&Owner(), inputLinkCode_, 0.2f));
  linkSameFamilyInstructionsDynamicLocalize_->SetVariable("OSTYPE", platformNames_->GetDeviceFamilyTerm());
  linkSameFamilyInstructionsDynamicLocalize_->SetVariable("ACCOUNTTYPE", platformNames_->GetNativeAccountTerm());
}

void LinkDevicePopup::SetState(Ref<SceneObject> panel) {
  for (const Ref<SceneObject>& each : stateSceneObjects_) each->SetActive(each == panel);
}

void LinkDevicePopup::LoadLinkCode() {
  readonlyOutputCode_->SetText(ToString(LocalizedString{loadingTerm_.Key, {}}));
  if (code_.IsUnanswered()) return;
  Log::Info("Sending start device link message");
  code_.Ask(msgtypes::StartDeviceLink, dtos::account::StartDeviceLink(), {msgtypes::DeviceLinkingStarted});
  Start(AwaitCode());
}

Routine LinkDevicePopup::AwaitCode() {
  while (code_.IsUnanswered()) co_await NextFrame();
  if (const auto* code = code_.Answer<dtos::account::DeviceLinkToken>()) {
    Log::Info("Link device code received");
    readonlyOutputCode_->SetText(code->token());
  }
}

void LinkDevicePopup::SubmitLink() {
  if (link_.IsUnanswered()) return;
  dtos::account::ConnectToExistingGame request;
  request.set_devicelinktoken(TrimText(inputLinkCode_->Text(), true, true, false));
  if (ToUtf16(request.devicelinktoken()).size() != CODE_LENGTH) return ShowError(codeWrongLengthErrorTerm_);
  enterCodeErrorContainer_->SetActive(false);
  link_.Ask(msgtypes::ConnectToExistingGame, request, {msgtypes::ConnectToExistingGameResult});
  Start(AwaitLink());
}

Routine LinkDevicePopup::AwaitLink() {
  while (link_.IsUnanswered()) {
    ShowWaiting(link_.IsWaiting());
    co_await NextFrame();
  }
  const auto* result = link_.Answer<dtos::account::ConnectToExistingGameResult>();
  if (result && result->result() == result->OK) co_return SendEvent(CLOSE_EVENT);
  ShowWaiting(false);
  ShowError(codeNotValidErrorTerm_);
}

void LinkDevicePopup::ShowWaiting(bool isWaiting) {
  linkDeviceButton_->SetActive(!isWaiting);
  linkDeviceLoadingIndicator_->SetActive(isWaiting);
}

void LinkDevicePopup::ShowError(const Term& error) {
  linkErrorTextLocalize_->SetLocalizedString({error.Key, {{"NUM", CODE_LENGTH}}});
  enterCodeErrorContainer_->SetActive(true);
}

EventData SavedGameTrigger::GetEventData() {
  const std::string& token = Services::Get<NetworkManagerService>().Auth().LoadGameAuthTokenAvailable;
  return std::make_shared<DataChannel>(DataChannel{{TOKEN_PARAMETER, token}});
}

bool SavedGameTrigger::IsValid() const {
  if (!PopupTrigger::IsValid()) return false;
  const std::string& token = Services::Get<NetworkManagerService>().Auth().LoadGameAuthTokenAvailable;
  return !token.empty() && token != Services::Get<PlayerDataService>().Data().AuthToken();
}

void LoadSavePopup::Describe(Fields& fields) {
  fields.Add("contentText", contentText_);
  fields.Add("platformNames", platformNames_);
  fields.Add("accountTypeLinkCodeTerm", accountTypeLinkCodeTerm_);
  fields.Add("LoadSave", &LoadSavePopup::LoadSave);
  fields.Add("Cancel", &LoadSavePopup::Cancel);
}

void LoadSavePopup::ReceiveInput(const std::string&, const EventData& eventData) {
  loadGameAuthToken_ = eventData->Get(TOKEN_PARAMETER);
}

void LoadSavePopup::OnStart() {
  isByCode_ = Services::Get<NetworkManagerService>().Auth().IsLoadGameFoundByCode;
  contentText_->SetVariable("TYPE", isByCode_ ? accountTypeLinkCodeTerm_ : platformNames_->GetNativeAccountTerm());
}

void LoadSavePopup::LoadSave() {
  // Each reconnect finds the platform account's game again, under a new token, and the server forgets the oldest ones.
  const Authenticator& auth = Services::Get<NetworkManagerService>().Auth();
  if (!isByCode_ && !auth.IsLoadGameFoundByCode) loadGameAuthToken_ = auth.LoadGameAuthTokenAvailable;
  Services::Get<PlayerDataService>().ResetPlayerTo(loadGameAuthToken_);
  LoadBootScene();
}

void LoadSavePopup::Cancel() {
  Authenticator& auth = Services::Get<NetworkManagerService>().Auth();
  auth.LoadGameAuthTokenAvailable.clear();
  if (!auth.IsLoadGameFoundByCode) DeclinePlatformAccount();
  SendEvent(CLOSE_EVENT);
}

void LoadSavePopup::DeclinePlatformAccount() {
  PlayerDataService& player = Services::Get<PlayerDataService>();
  player.Data().SetNativeAccountForcedDisconnected(true);
  const std::string& accountId = Services::Get<NativeAccountService>().NativePlayerId();
  if (!accountId.empty()) player.Data().SetNativeAccountID(accountId);
  player.SaveLocalPlayerData();
}

}  // namespace game
