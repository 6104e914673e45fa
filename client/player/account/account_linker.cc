#include "client/player/account/account_linker.h"

#include <optional>
#include <vector>

#include "base/log.h"
#include "client/connection/network_manager_service.h"
#include "client/player/data/player_data_service.h"
#include "protocol/account_links.h"
#include "protocol/message_kinds.h"
#include "schemas/protocol/account.pb.h"

namespace game {

// Requests are sent one at a time, and answered before they are acknowledged. So the oldest is the one being answered.
bool IsServerAnsweringLinkCode() {
  const std::vector<const NetworkMessage*> requests = ServerConnection().UnacknowledgedRequests();
  return !requests.empty() && requests.front()->msgType == msgtypes::ConnectToExistingGame &&
         !requests.front()->As<dtos::account::ConnectToExistingGame>().devicelinktoken().empty();
}

AccountLinker::AccountLinker(NetworkConnection& connection, NativeAccountService& nativeAccountService)
    : connection_(&connection), nativeAccountService_(&nativeAccountService) {
  connection.Subscribe<&AccountLinker::OnLookUpResult>(msgtypes::ConnectToExistingGameResult, this);
  connection.Subscribe<&AccountLinker::OnLinkResult>(msgtypes::LinkGoogleResult, this);
  connection.Subscribe<&AccountLinker::OnLinkResult>(msgtypes::LinkGameCenterResult, this);
  nativeAccountService.LoggedIn.Subscribe<&AccountLinker::OnNativeLoggedIn>(this);
  nativeAccountService.ValidateMessageCreated.Subscribe<&AccountLinker::OnProof>(this);
  nativeAccountService.LogInAsync();
}

void AccountLinker::OnPlayerLoggedIn() {
  isPlayerLoggedIn_ = true;
  CheckNativeAccount();
}

void AccountLinker::OnNativeLoggedIn(bool loggedIn) {
  Log::Info("[AuthenticationService] NativeAccount login complete, loggedIn: {}", loggedIn ? "True" : "False");
  nativeAccountLoginComplete_ = true;
  CheckNativeAccount();
}

void AccountLinker::CheckNativeAccount() {
  if (!isPlayerLoggedIn_ || !nativeAccountLoginComplete_ || awaited_ != Awaited::Nothing) return;
  Log::Info("[AuthenticationService] Server and native account inited.");
  const std::string& nativeId = nativeAccountService_->NativePlayerId();
  if (nativeId.empty() || nativeId == Services::Get<PlayerDataService>().Data().NativeAccountID()) return;
  Log::Info("[AuthenticationService] Different native account, validate and check for old game account.");
  awaited_ = Awaited::ProofForLookUp;
  nativeAccountService_->CreateValidateMessageAsync();
}

void AccountLinker::OnProof(const NativeAccountProof& proof) {
  if (awaited_ != Awaited::ProofForLookUp && awaited_ != Awaited::ProofForLink) return;
  if (!proof) {
    awaited_ = Awaited::Nothing;
    return Log::Error("[AuthenticationService] Error getting a validate message.");
  }
  validateMessage_ = proof;
  if (awaited_ == Awaited::ProofForLink) return SendLink();
  Log::Info("[AuthenticationService] Validate message received, sending to server.");
  awaited_ = Awaited::LookUp;
  connection_->SendMsg(nativeAccountService_->CreateConnectAccountNetworkMessage(proof));
}

void AccountLinker::OnLookUpResult(const dtos::account::ConnectToExistingGameResult& result) {
  // The same kind answers a device-link code, and a mistyped code must not link anything.
  const bool answersOwnLookUp = awaited_ == Awaited::LookUp && !IsServerAnsweringLinkCode();
  if (answersOwnLookUp) awaited_ = Awaited::Nothing;
  if (result.result() != result.OK && result.result() != result.GAME_NOT_FOUND) return;
  if (!result.authtoken().empty()) {
    Log::Info("[AuthenticationService] Game account found linked to native account.");
    GameFound.Raise(result.authtoken());
  } else if (answersOwnLookUp) {
    Log::Info("[AuthenticationService] No game account found linked to native account");
    StartLinking();
  }
}

void AccountLinker::StartLinking() {
  Log::Info("[AuthenticationService] Linking logged in player with native account.");
  if (!nativeAccountService_->IsAuthTokenSingleUse()) return SendLink();
  Log::Info("[AuthenticationService] Getting a fresh auth token.");
  awaited_ = Awaited::ProofForLink;
  nativeAccountService_->CreateValidateMessageAsync();
}

void AccountLinker::SendLink() {
  awaited_ = Awaited::Link;
  connection_->SendMsg(nativeAccountService_->CreateLinkAccountNetworkMessage(validateMessage_, false));
}

void AccountLinker::OnLinkResult(const NetworkMessage& message) {
  if (awaited_ != Awaited::Link) return;
  awaited_ = Awaited::Nothing;
  const std::optional<LinkNativeAccountResult> result = LinkNativeAccountResult::Read(*message.data);
  if (!result) {
    Log::Error("[AuthenticationService] Unknown native account link result type: {}", ToText(message.msgType));
  } else if (!result->IsSuccessful()) {
    Log::Error("[AuthenticationService] Account linking failed with error {}: {} - {}", result->GetReturnCode(),
               result->GetReturnString(), ToText(message.msgType));
  } else {
    Log::Info("[AuthenticationService] Account linking succeeded!");
    PlayerDataService& player = Services::Get<PlayerDataService>();
    player.Data().SetNativeAccountID(nativeAccountService_->NativePlayerId());
    player.SaveLocalPlayerData();
  }
}

}  // namespace game
