#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "client/connection/server_request.h"
#include "client/player/data/local_player_data.h"

namespace dtos::account {
class NameChanged;
}

namespace game {

/// The account that is played on this device: its state, where that is stored, and the way to its server. The player's
/// other topics build on it.
class PlayerAccount : public Object {
 public:
  explicit PlayerAccount(MainConnection& connection);

  LocalPlayerData& Data() { return data_; }
  const LocalPlayerData& Data() const { return data_; }
  MainConnection& Connection() const { return *networkConnection_; }
  /// The game server that `Data` belongs to, and under whose name it is saved.
  const std::string& PlayerServer() const { return playerServer_; }

  Signal<const Shared<dtos::inventory::WalletBalance>&> WalletBalanceChanged;
  Signal<const Shared<dtos::account::ClientData>&> ClientDataChanged;
  Signal<const std::string&> UserNameChanged;

  const std::string& PlayerID() const { return data_.PlayerID(); }
  bool IsDefaultPlayer() const;
  bool IsDebugUser() const { return data_.IsDebugUser(); }
  /// Ignores case.
  bool HasTag(std::string_view tag) const;

  /// Writes the stored half and the token to the disk, if they have changed.
  void SaveLocalPlayerData();
  /// Replaces `Data` with the stored state of the current server, and waits for the server's pushes again.
  void Invalidate();
  /// Forgets the account, and starts over with the default state.
  void ResetPlayerData();
  /// Replaces the account with another one. The caller then restarts the client.
  void ResetPlayerTo(std::string accountToken);

  /// The player's wish for another name. It outlives the popup, because asking twice would use up two changes.
  ServerRequest Rename;

  /// Changes an entry of the client data on the server. No value deletes it.
  void SetClientData(const std::string& key, std::string value);
  void SetClientData(const std::string& key, const google::protobuf::Message& value);
  template <class Message>
  void SetClientData(const std::string& key, const std::optional<Message>& value) {
    value ? SetClientData(key, *value) : DeleteClientData(key);
  }

 protected:
  void OnWallet(const dtos::inventory::WalletBalance& wallet);
  void OnClientData(const dtos::account::ClientData& clientData);

 private:
  void OnNameChanged(const dtos::account::NameChanged& changed);
  void ReplaceData(client::LocalPlayerData stored);
  void DeleteClientData(const std::string& key);

  Ref<MainConnection> networkConnection_;
  LocalPlayerData data_;
  std::string playerServer_;
};

}  // namespace game
