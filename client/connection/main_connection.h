#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "client/connection/network_connection.h"
#include "client/connection/routing_file.h"
#include "protocol/client_settings.h"

namespace game {

/// The connection to the game server, which it finds through the routing document.
///
/// Requests go out one at a time, each after the server has acknowledged the one before. One that a break left without
/// acknowledgement is sent again after the next login. The server carries it out only once, but repeats its answers, so
/// **an answer can arrive twice**.
class MainConnection final : public NetworkConnection {
 public:
  MainConnection(std::string connectionName, bool queueMessages, ClientSettings settings,
                 std::shared_ptr<ILinkOpener> links);

  /// Fetches the routing document, and connects to the server that it names. If the document turns this client away,
  /// the connection stays closed until the next call.
  void Connect();
  void Disconnect(std::string_view disconnectReason, bool reconnect) override;

  /// The requests that the server may not have carried out yet, oldest first. Valid until the next one is sent.
  std::vector<const NetworkMessage*> UnacknowledgedRequests() const;
  /// The id of the request that the server is answering. After a break there is none until it is sent again, so what a
  /// login pushes answers no request.
  std::optional<int32_t> RequestUnderWay() const;
  /// Goes with the login.
  const std::string& TesterKey() const { return settings_.TesterKey; }
  /// The server has carried out that request, and all its answers have arrived.
  Signal<int32_t /*id*/> RequestAcknowledged;

  // ---- For the developer tools

  /// The ids and hosts of the last routing document's rules.
  const std::vector<std::pair<std::string, std::string>>& Environments() const { return environments_; }
  static bool BypassMaintenance();
  static void ClearServerOverride();

  /// Milliseconds by which each round of receiving and sending is delayed.
  float DebugArtificialLatency = 0;
  /// The chance that the acknowledgement of a request is ignored.
  int DebugMessageDropPercent = 0;

 private:
  Routine FindServer();
  RoutingFile::ServerInfo ChooseServer(const std::string& routingJson);
  void OnRoutingFailed();
  void ConnectAgain() override { Connect(); }
  void Connected() override;
  void ConnectionFailed(NetworkError error) override;

  Routine NetworkUpdate() override;
  bool IsPlayerWaiting() const;
  void SendMessage(OutgoingNetworkMessage message) override;
  void SendBufferedMessage();
  void ResendUnacknowledged();
  void ReceivedMessage(NetworkMessage message) override;
  void OnAck(int32_t id);

  ClientSettings settings_;
  std::vector<std::pair<std::string, std::string>> environments_;
  std::deque<OutgoingNetworkMessage> outgoingMsgQueue_;
  std::optional<OutgoingNetworkMessage> authMessageWaitingForAck_;
  std::optional<OutgoingNetworkMessage> msgWaitingForAck_;
  bool resendMessagesWaitingForAck_ = false;
};

}  // namespace game
