/*
 * Loads, saves and replaces the state of the account, and applies the server's messages about
 * name, wallet and client data to it, raising a signal after each. Invalidate notes the server
 * whose state it loads, and saving and deleting use that name until the next Invalidate. Changes
 * to the client data are only sent: they reach the held state with a later push, on which the
 * requests still waiting are applied again.
 */
#include "client/player/data/player_account.h"

#include <strings.h>

#include <algorithm>
#include <utility>

#include "base/log.h"
#include "client/player/data/player_data_store.h"
#include "engine/app/app.h"
#include "schemas/protocol/account.pb.h"
#include "simulation/entities/any_utils.h"

namespace game {
namespace {

/// After a reconnect, the server pushes the client data before it gets the changes that waited meanwhile, and it
/// answers none of them. Taken as it is, the push would undo them on the device alone.
dtos::account::ClientData ApplyUnacknowledgedChanges(const MainConnection& connection,
                                                     dtos::account::ClientData clientData) {
  // Requests are applied in the order in which the connection lists them, so the last one for a
  // key wins. If the push holds A=1 and a set of A to 2 and then a delete of A are waiting, A ends
  // up absent.
  for (const NetworkMessage* request : connection.UnacknowledgedRequests()) {
    if (request->msgType == msgtypes::ClientDataSet) {
      const auto& entry = request->As<dtos::account::ClientDataSet>();
      (*clientData.mutable_data())[entry.key()] = entry.value();
    } else if (request->msgType == msgtypes::ClientDataDel) {
      clientData.mutable_data()->erase(request->As<dtos::account::ClientDataDel>().key());
    }
  }
  return clientData;
}

}  // namespace

// The state is loaded before the subscription, so a name change finds the account that it belongs
// to.
PlayerAccount::PlayerAccount(MainConnection& connection) : Rename(connection), networkConnection_(&connection) {
  Invalidate();
  connection.Subscribe<&PlayerAccount::OnNameChanged>(msgtypes::NameChanged, this);
}

// ---- Loading and saving

void PlayerAccount::ReplaceData(client::LocalPlayerData stored) {
  // This drops the live half too, including ReceivedKinds, so the pushes after a login count anew.
  data_ = LocalPlayerData(std::move(stored));
  // The new object has no tags, but the global asset preferences still hold those of the former
  // account until this call.
  data_.SetTags({});
}

void PlayerAccount::Invalidate() {
  // Must come before the load, which uses this name. Changes that weren't saved are lost.
  playerServer_ = networkConnection_->Server();
  ReplaceData(LoadPlayerData(playerServer_));
}

// Not under the connection's current server: it may be trying another one, whose account would be overwritten.
void PlayerAccount::SaveLocalPlayerData() {
  // Without a server name there is no key to save under.
  if (!playerServer_.empty()) SavePlayerData(playerServer_, data_.Stored());
}

// The stored state is deleted first, or Invalidate could load it again.
void PlayerAccount::ResetPlayerData() {
  DeletePlayerData(playerServer_);
  Invalidate();
}

// The token is set after the replacement, which would wipe it, and saved at once so that it
// survives the restart.
void PlayerAccount::ResetPlayerTo(std::string accountToken) {
  ReplaceData({});
  data_.SetAuthToken(std::move(accountToken));
  SaveLocalPlayerData();
}

// ---- Who the player is

bool PlayerAccount::IsDefaultPlayer() const { return PlayerID() == DEFAULT_PLAYER_ID; }

// The sizes must match first, because strncasecmp compares only the length of the asked tag:
// "debugger" would otherwise pass for "debug". IsDebugUser, in contrast, is case-sensitive.
bool PlayerAccount::HasTag(std::string_view tag) const {
  return std::ranges::any_of(data_.Tags(), [&](const std::string& held) {
    return held.size() == tag.size() && strncasecmp(held.data(), tag.data(), tag.size()) == 0;
  });
}

void PlayerAccount::OnNameChanged(const dtos::account::NameChanged& changed) {
  data_.UserName = changed.name();
  data_.TimesUserNameChanged = changed.timesnamechanged();
  Log::Info("[PlayerDataService] user name changed to:{}", changed.name());
  UserNameChanged.Raise(changed.name());
}

void PlayerAccount::OnWallet(const dtos::inventory::WalletBalance& wallet) {
  data_.UpdateWallet(wallet);
  WalletBalanceChanged.Raise(data_.Wallet());
}

// ---- The client data

void PlayerAccount::OnClientData(const dtos::account::ClientData& clientData) {
  data_.UpdateClientData(ApplyUnacknowledgedChanges(*networkConnection_, clientData));
  ClientDataChanged.Raise(data_.ClientData());
}

void PlayerAccount::SetClientData(const std::string& key, std::string value) {
  dtos::account::ClientDataSet entry;
  entry.set_key(key);
  entry.set_value(std::move(value));
  networkConnection_->SendMsg(msgtypes::ClientDataSet, std::move(entry));
}

// Writes the JSON that ReadClientData parses when the entry comes back.
void PlayerAccount::SetClientData(const std::string& key, const google::protobuf::Message& value) {
  SetClientData(key, ProtoUtils::ToJson(value));
}

void PlayerAccount::DeleteClientData(const std::string& key) {
  dtos::account::ClientDataDel entry;
  entry.set_key(key);
  networkConnection_->SendMsg(msgtypes::ClientDataDel, std::move(entry));
}

}  // namespace game
