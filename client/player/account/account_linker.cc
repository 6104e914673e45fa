#include "client/player/account/account_linker.h"

#include <algorithm>

#include "base/log.h"
#include "client/player/data/player_data_service.h"
#include "engine/app/routine_runner.h"
#include "protocol/account_links.h"
#include "protocol/message_kinds.h"
#include "schemas/protocol/account.pb.h"

namespace game {

using dtos::account::ConnectToExistingGameResult;

namespace {

bool IsHandled(const ConnectToExistingGameResult& result) {
  return result.result() == result.OK || result.result() == result.GAME_NOT_FOUND;
}

/// Each platform's answer has a class of its own, so that tells the kind.
std::string GetKindName(const google::protobuf::Message& answer) {
  const auto kind = std::ranges::find(GetMessageKinds(), answer.GetDescriptor(),
                                      [](const MessageKind& other) { return other.Prototype->GetDescriptor(); });
  return kind == GetMessageKinds().end() ? answer.GetTypeName() : ToText(kind->Type);
}

}  // namespace

AccountLinker::AccountLinker(MainConnection& connection, NativeAccountService& nativeAccountService)
    : nativeAccountService_(&nativeAccountService), lookUp_(connection), link_(connection) {
  connection.Subscribe<&AccountLinker::OnLookUpResult>(msgtypes::ConnectToExistingGameResult, this);
  nativeAccountService.LoggedIn.Subscribe<&AccountLinker::OnNativeLoggedIn>(this);
  nativeAccountService.ValidateMessageCreated.Subscribe(this, [this](const auto& proof) { proof_ = proof; });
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
  if (!isPlayerLoggedIn_ || !nativeAccountLoginComplete_ || work_.IsRunning()) return;
  Log::Info("[AuthenticationService] Server and native account inited.");
  const std::string& nativeId = nativeAccountService_->NativePlayerId();
  if (nativeId.empty() || nativeId == Services::Get<PlayerDataService>().Data().NativeAccountID()) return;
  Log::Info("[AuthenticationService] Different native account, validate and check for old game account.");
  work_ = RoutineRunner::Run(FindOrLinkGame());
}

Routine AccountLinker::FindOrLinkGame() {
  Routine proof = FetchProof();
  co_await proof;
  if (!*proof_) co_return;
  Log::Info("[AuthenticationService] Validate message received, sending to server.");
  lookUp_.Ask(nativeAccountService_->CreateConnectAccountNetworkMessage(*proof_),
              {msgtypes::ConnectToExistingGameResult});
  while (lookUp_.IsUnanswered()) co_await NextFrame();
  const auto* found = lookUp_.Answer<ConnectToExistingGameResult>();
  if (!found || !IsHandled(*found)) co_return;
  if (found->authtoken() == Services::Get<PlayerDataService>().Data().AuthToken()) co_return RememberLink();
  if (!found->authtoken().empty()) co_return;

  Log::Info("[AuthenticationService] No game account found linked to native account");
  Log::Info("[AuthenticationService] Linking logged in player with native account.");
  if (nativeAccountService_->IsAuthTokenSingleUse()) {
    Log::Info("[AuthenticationService] Getting a fresh auth token.");
    Routine freshProof = FetchProof();
    co_await freshProof;
    if (!*proof_) co_return;
  }
  link_.Ask(nativeAccountService_->CreateLinkAccountNetworkMessage(*proof_, false),
            {msgtypes::LinkGoogleResult, msgtypes::LinkGameCenterResult});
  while (link_.IsUnanswered()) co_await NextFrame();
  if (const auto* answer = link_.Answer<google::protobuf::Message>()) OnLinkResult(*answer);
}

Routine AccountLinker::FetchProof() {
  proof_.reset();
  nativeAccountService_->CreateValidateMessageAsync();
  while (!proof_) co_await NextFrame();
  if (!*proof_) Log::Error("[AuthenticationService] Error getting a validate message.");
}

// The same kind of message answers a device-link code.
void AccountLinker::OnLookUpResult(const ConnectToExistingGameResult& result) {
  if (!IsHandled(result) || result.authtoken().empty()) return;
  Log::Info("[AuthenticationService] Game account found linked to native account.");
  GameFound.Raise(result.authtoken(), !lookUp_.IsBeingAnswered());
}

void AccountLinker::OnLinkResult(const google::protobuf::Message& answer) {
  const std::optional<LinkNativeAccountResult> result = LinkNativeAccountResult::Read(answer);
  if (!result) {
    Log::Error("[AuthenticationService] Unknown native account link result type: {}", GetKindName(answer));
  } else if (!result->IsSuccessful()) {
    Log::Error("[AuthenticationService] Account linking failed with error {}: {} - {}", result->GetReturnCode(),
               result->GetReturnString(), GetKindName(answer));
  } else {
    Log::Info("[AuthenticationService] Account linking succeeded!");
    RememberLink();
  }
}

void AccountLinker::RememberLink() {
  PlayerDataService& player = Services::Get<PlayerDataService>();
  player.Data().SetNativeAccountID(nativeAccountService_->NativePlayerId());
  player.SaveLocalPlayerData();
}

}  // namespace game
