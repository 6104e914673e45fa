#pragma once

#include <string>

#include "client/player/account/native_account_service.h"

namespace dtos::account {
class ConnectToExistingGameResult;
}

namespace game {

class NetworkConnection;

/// For handlers of `ConnectToExistingGameResult`: whether it answers a device-link code, rather than the look-up of the
/// platform account. The message itself doesn't say.
bool IsServerAnsweringLinkCode();

/// The part of the login that concerns the platform account. Once the player is logged in to both the server and the
/// platform, it asks whether a game is linked to that account, and links the current game if none is.
class AccountLinker final : public Object {
 public:
  /// Starts the platform's sign-in.
  AccountLinker(NetworkConnection& connection, NativeAccountService& nativeAccountService);

  void OnPlayerLoggedIn();

  /// For a game that was found by the platform account or by a device-link code.
  Signal<const std::string& /*authToken*/> GameFound;

 private:
  /// What it waits for. The connection repeats a request after a break, so a new login doesn't start over.
  enum class Awaited { Nothing, ProofForLookUp, LookUp, ProofForLink, Link };

  void OnNativeLoggedIn(bool loggedIn);
  void CheckNativeAccount();
  void OnProof(const NativeAccountProof& proof);
  void OnLookUpResult(const dtos::account::ConnectToExistingGameResult& result);
  void StartLinking();
  void SendLink();
  void OnLinkResult(const NetworkMessage& message);

  Ref<NetworkConnection> connection_;
  Ref<NativeAccountService> nativeAccountService_;
  bool nativeAccountLoginComplete_ = false;
  bool isPlayerLoggedIn_ = false;
  Awaited awaited_ = Awaited::Nothing;
  NativeAccountProof validateMessage_;
};

}  // namespace game
