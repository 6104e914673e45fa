#pragma once

#include <optional>
#include <string>

#include "client/connection/server_request.h"
#include "client/player/account/native_account_service.h"

namespace dtos::account {
class ConnectToExistingGameResult;
}

namespace game {

/// The part of the login that concerns the platform account. Once the player is logged in to both the server and the
/// platform, it asks whether a game is linked to that account, and links the current game if none is.
class AccountLinker final : public Object {
 public:
  /// Starts the platform's sign-in.
  AccountLinker(MainConnection& connection, NativeAccountService& nativeAccountService);

  void OnPlayerLoggedIn();

  /// For a game that was found by the platform account or by a device-link code.
  Signal<const std::string& /*authToken*/, bool /*isByCode*/> GameFound;

 private:
  void OnNativeLoggedIn(bool loggedIn);
  void CheckNativeAccount();
  Routine FindOrLinkGame();
  Routine FetchProof();
  void OnLookUpResult(const dtos::account::ConnectToExistingGameResult& result);
  void OnLinkResult(const google::protobuf::Message& answer);
  /// The platform account leads to this game, so it needn't be asked for again.
  void RememberLink();

  Ref<NativeAccountService> nativeAccountService_;
  bool nativeAccountLoginComplete_ = false;
  bool isPlayerLoggedIn_ = false;
  std::optional<NativeAccountProof> proof_;  // none while the platform is asked
  ServerRequest lookUp_;
  ServerRequest link_;
  RoutineHandle work_;
};

}  // namespace game
