#include "client/player/account/native_account_service.h"

#include <utility>

#include "base/log.h"
#include "client/platform/current_device.h"
#include "schemas/protocol/account.pb.h"

namespace game {

NativeAccountService::NativeAccountService(IGameServices& platform)
    : platform_(platform), connectionFinished_(platform.ConnectionFinished) {
  connectionFinished_.Subscribe<&NativeAccountService::OnConnectionFinished>(this);
}

void NativeAccountService::LogInAsync() {
  Log::Info("[NativeAccountService] Starting login.");
  platform_.Connect();
}

void NativeAccountService::OnConnectionFinished(const GameServicesError& error) {
  Log::Info("[NativeAccountService] Login finished with success: '{}'", error ? "False" : "True");
  if (error) {
    Log::Info("[NativeAccountService] Error code: '{}' - {}", error.Code, error.Message);
  } else {
    nativePlayerId_ = platform_.PlayerId();
    Log::Info("[NativeAccountService] Player ID: '{}'", nativePlayerId_);
  }
  LoggedIn.Raise(!error);
}

// ---- Google Play Games

GoogleNativeAccountService::GoogleNativeAccountService(IGameServices& platform, std::string serverClientId)
    : NativeAccountService(platform),
      serverClientId_(std::move(serverClientId)),
      authCodeReceived_(platform.AuthCodeReceived) {
  authCodeReceived_.Subscribe<&GoogleNativeAccountService::OnAuthCode>(this);
}

void GoogleNativeAccountService::CreateValidateMessageAsync() {
  Log::Info("[NativeAccountService] Requesting auth token for current account '{}'", platform_.PlayerName());
  platform_.RequestAuthCode(serverClientId_);
}

void GoogleNativeAccountService::OnAuthCode(const GameServicesError& error, const std::string& code) {
  if (code.empty()) {
    Log::Error("[NativeAccountService] Empty authCode, response {}: {}", error.Code, error.Message);
    return ValidateMessageCreated.Raise(nullptr);
  }
  Log::Info("[NativeAccountService] Auth code received.");
  const auto proof = std::make_shared<dtos::account::GoogleAccount>();
  proof->set_authcode(code);
  proof->set_playername(platform_.PlayerName());
  ValidateMessageCreated.Raise(proof);
}

NetworkMessage GoogleNativeAccountService::CreateConnectAccountNetworkMessage(const NativeAccountProof& proof) const {
  dtos::account::ConnectToExistingGame connect;
  *connect.mutable_googleaccount() = dynamic_cast<const dtos::account::GoogleAccount&>(*proof);
  return {msgtypes::ConnectToExistingGame, connect};
}

NetworkMessage GoogleNativeAccountService::CreateLinkAccountNetworkMessage(const NativeAccountProof& proof,
                                                                           bool force) const {
  dtos::account::LinkGoogleAccount link;
  *link.mutable_account() = dynamic_cast<const dtos::account::GoogleAccount&>(*proof);
  link.set_force(force);
  return {msgtypes::LinkGoogle, link};
}

// ---- Game Center

GameCenterNativeAccountService::GameCenterNativeAccountService(IGameServices& platform)
    : NativeAccountService(platform), signatureReceived_(platform.SignatureReceived) {
  signatureReceived_.Subscribe<&GameCenterNativeAccountService::OnSignature>(this);
}

void GameCenterNativeAccountService::OnSignature(const GameServicesError& error, const IdentitySignature& signature) {
  if (error) {
    Log::Error("[NativeAccountService] Error getting validate message. Error {0} {0}: {1}", error.Code, error.Message);
    return ValidateMessageCreated.Raise(nullptr);
  }
  const auto proof = std::make_shared<dtos::account::GameCenterAccount>();
  proof->set_playerid(NativePlayerId());
  proof->set_playername(platform_.PlayerName());
  proof->set_bundleid(CurrentDevice().Application().BundleId);
  proof->set_timestamp(signature.Timestamp);
  proof->set_salt(signature.Salt);
  proof->set_signature(signature.Signature);
  proof->set_certurl(signature.PublicKeyUrl);
  ValidateMessageCreated.Raise(proof);
}

NetworkMessage GameCenterNativeAccountService::CreateConnectAccountNetworkMessage(
    const NativeAccountProof& proof) const {
  dtos::account::ConnectToExistingGame connect;
  *connect.mutable_gamecenteraccount() = dynamic_cast<const dtos::account::GameCenterAccount&>(*proof);
  return {msgtypes::ConnectToExistingGame, connect};
}

NetworkMessage GameCenterNativeAccountService::CreateLinkAccountNetworkMessage(const NativeAccountProof& proof,
                                                                               bool force) const {
  dtos::account::LinkGameCenterAccount link;
  *link.mutable_account() = dynamic_cast<const dtos::account::GameCenterAccount&>(*proof);
  link.set_force(force);
  return {msgtypes::LinkGameCenter, link};
}

}  // namespace game
