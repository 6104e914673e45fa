// The player's account with the platform's game services, by which a game can be found again on another device.
#pragma once

#include <memory>
#include <string>

#include "engine/core/relay.h"
#include "engine/device/platform_accounts.h"
#include "protocol/network_message.h"

namespace game {

/// A proof of the platform account for the server: a `GoogleAccount` or a `GameCenterAccount`. It is a secret.
using NativeAccountProof = std::shared_ptr<const google::protobuf::Message>;

class NativeAccountService : public Object {
 public:
  /// Answers with `LoggedIn`.
  void LogInAsync();
  /// Empty until a sign-in has succeeded.
  const std::string& NativePlayerId() const { return nativePlayerId_; }

  /// Answers with `ValidateMessageCreated`.
  virtual void CreateValidateMessageAsync() = 0;
  /// These two throw for the proof of another platform.
  virtual NetworkMessage CreateConnectAccountNetworkMessage(const NativeAccountProof& proof) const = 0;
  virtual NetworkMessage CreateLinkAccountNetworkMessage(const NativeAccountProof& proof, bool force) const = 0;
  /// Whether each request needs a fresh proof.
  virtual bool IsAuthTokenSingleUse() const { return false; }

  Signal<bool /*success*/> LoggedIn;
  /// Null if the platform gave none.
  Signal<const NativeAccountProof&> ValidateMessageCreated;

 protected:
  explicit NativeAccountService(IGameServices& platform);

  IGameServices& platform_;

 private:
  void OnConnectionFinished(const GameServicesError& error);

  Relay<const GameServicesError&> connectionFinished_;
  std::string nativePlayerId_;
};

class GoogleNativeAccountService final : public NativeAccountService {
 public:
  /// `serverClientId` names our game server to the platform. The stand-in needs none.
  explicit GoogleNativeAccountService(IGameServices& platform, std::string serverClientId = {});

  void CreateValidateMessageAsync() override;
  NetworkMessage CreateConnectAccountNetworkMessage(const NativeAccountProof& proof) const override;
  NetworkMessage CreateLinkAccountNetworkMessage(const NativeAccountProof& proof, bool force) const override;
  bool IsAuthTokenSingleUse() const override { return true; }

 private:
  void OnAuthCode(const GameServicesError& error, const std::string& code);

  std::string serverClientId_;
  Relay<const GameServicesError&, const std::string&> authCodeReceived_;
};

class GameCenterNativeAccountService final : public NativeAccountService {
 public:
  explicit GameCenterNativeAccountService(IGameServices& platform);

  void CreateValidateMessageAsync() override { platform_.RequestSignature(); }
  NetworkMessage CreateConnectAccountNetworkMessage(const NativeAccountProof& proof) const override;
  NetworkMessage CreateLinkAccountNetworkMessage(const NativeAccountProof& proof, bool force) const override;

 private:
  void OnSignature(const GameServicesError& error, const IdentitySignature& signature);

  Relay<const GameServicesError&, const IdentitySignature&> signatureReceived_;
};

}  // namespace game
