#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "client/connection/network_connection.h"

namespace game {

/// The connection to the match relay. Nothing is acknowledged or sent twice. Its user sends `MultiplayerLogin` at every
/// `ConnectionOpened`, and sets `AuthDone` when that is accepted.
class PvpConnection final : public NetworkConnection {
 public:
  PvpConnection(std::string connectionName, bool queueMessages, std::shared_ptr<ILinkOpener> links);

  /// For a new match: drops the last one's messages in both directions. A reconnect after a break keeps them.
  void Connect(std::string server, uint16_t port);

 private:
  Routine NetworkUpdate() override;
  void SendMessage(OutgoingNetworkMessage message) override;
  void SendBufferedMessage();
};

}  // namespace game
