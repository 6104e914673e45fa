#pragma once

#include <concepts>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <variant>

#include "base/log.h"
#include "client/connection/message_signals.h"
#include "client/connection/network_error.h"
#include "client/connection/pinger.h"
#include "engine/core/routine_scheduler.h"
#include "engine/core/signal.h"

namespace game {

class ILinkOpener;
class TLSConnection;

enum class ConnectionState { eDisconnected, eConnecting, eConnected };

/// What the player is shown. A connection that is down counts as connected as long as the player waits for nothing.
enum class ConnectionStatus { eInitializing, eDisconnected, eConnected };

/// What the connections to the game server and to the match relay share: messages in both directions, and a new attempt
/// after every break. Exceptions from handlers are logged and go no further.
///
///     connection.Subscribe<&Forge::OnForges>(msgtypes::Forges, this);   // void OnForges(const Forges& forges)
///     connection.SendMsg(msgtypes::ForgeStart, start);
class NetworkConnection : public Object {
 public:
  /// In real seconds.
  static constexpr double RECONNECT_WAIT_TIME = 3;
  static constexpr uint16_t BACKUP_PORT = 443;

  ~NetworkConnection() override;

  // ---- Messages

  /// The message waits until the connection is open and the login has been accepted. Returns its id.
  template <std::derived_from<google::protobuf::Message> Body>
  int32_t SendMsg(msgtypes::MsgType kind, Body body) {
    return SendMsg(NetworkMessage(kind, std::move(body)));
  }
  int32_t SendMsg(NetworkMessage message);

  /// The handler takes `const Body&`, `const Received<Body>&` or `const NetworkMessage&`. Messages that arrived while
  /// the kind had no subscriber are **delivered inside this call**, unless `ignoreQueue` drops them. The subscription
  /// ends with its owner.
  template <auto Method, class Owner>
  void Subscribe(msgtypes::MsgType kind, Owner* owner, bool ignoreQueue = false) {
    incomingMessages_.Of(kind).Subscribe<Method>(owner);
    incomingMessages_.Listen(kind, ignoreQueue);
  }
  void Subscribe(msgtypes::MsgType kind, Object* owner, std::function<void(IncomingMessage)> handler,
                 bool ignoreQueue = false);
  template <auto Method>
  void Unsubscribe(msgtypes::MsgType kind, const Object* owner) {
    incomingMessages_.Of(kind).Unsubscribe<Method>(owner);
  }
  /// Ends the owner's subscriptions to messages and to this connection's signals.
  void UnsubscribeAll(const Object* owner);

  /// Treats a message as if it had just arrived.
  template <std::derived_from<google::protobuf::Message> Body>
  void Publish(msgtypes::MsgType kind, Body body) {
    ReceivedMessage({kind, std::make_unique<const Body>(std::move(body)), Time().UtcNow()});
  }

  // ---- State

  /// Without `reconnect`, it stays closed until it is told to connect.
  virtual void Disconnect(std::string_view disconnectReason, bool reconnect);
  /// Closes it for good.
  void Dispose();

  ConnectionState State() const { return connectionState_; }
  ConnectionStatus Status() const { return status_; }
  /// The error of the last failed opening.
  const std::optional<NetworkError>& LastConnectionError() const { return connectionError_; }
  /// The host of the last attempt, or an empty text before the first.
  const std::string& Server() const { return serverUrl_; }
  Pinger& ConnectionPinger() { return pinger_; }

  bool ShowNetworkLogs() const { return showNetworkLogs_; }
  void SetShowNetworkLogs(bool show);

  /// Whoever logs in sets this when the server has accepted it. Until then only login messages are sent.
  bool AuthDone = false;

  Signal<> ConnectionOpened;
  Signal<NetworkError> ConnectionOpenFailed;
  Signal<> ConnectionDisconnected;
  /// A message of an unknown kind has arrived.
  Signal<> ReadFailed;

 protected:
  NetworkConnection(std::string connectionName, bool queueMessages, std::shared_ptr<ILinkOpener> links);

  /// The last step of the derived constructor.
  void StartUpdating();
  /// Replaces the stream with a new one.
  void Open(std::string server, uint16_t port);
  /// Calls `ConnectAgain` after a while.
  void Reconnect();
  /// Runs a routine that leads to `Open`, in place of the one that is under way.
  void RunConnectRoutine(Routine routine);
  /// Forgets the messages that wait to be sent or for a subscriber.
  void DropMessages();

  /// Returns whether it disconnected.
  bool DisconnectIfUnreachable();
  void DispatchReceivedEvents();
  bool CanWrite() const;
  void DoSend(const OutgoingNetworkMessage& message);
  /// Sends from `messageQueue_` for as long as the stream takes more.
  void FlushMessageQueue();

  /// Logs with this connection's prefix, if the log is switched on.
  void Trace(LogType type, std::string_view text, std::string_view step = "") const;
  const std::string& Name() const { return name_; }

  /// Dispatches and sends once in each frame, without end.
  virtual Routine NetworkUpdate() = 0;
  /// Puts the message into its queue.
  virtual void SendMessage(OutgoingNetworkMessage message) = 0;
  virtual void ConnectAgain() { Open(serverUrl_, serverPort_); }
  virtual void Connected();
  virtual void ConnectionFailed(NetworkError error);
  virtual void ReceivedMessage(NetworkMessage message);

  ConnectionStatus status_ = ConnectionStatus::eInitializing;
  std::deque<OutgoingNetworkMessage> authMsgQueue_;  // emptied by every disconnection
  std::deque<OutgoingNetworkMessage> messageQueue_;  // not acknowledged; kept across disconnections

 private:
  struct Opened {};
  struct Broken {
    std::string Reason;
  };
  struct Unreadable {};
  using NetworkEvent = std::variant<NetworkMessage, Broken, Opened, NetworkError, Unreadable>;

  Routine ServerReconnect();
  void OnReceive(std::string_view payload, UtcTime received);
  void Handle(NetworkEvent event);
  std::string LogPrefix(std::string_view step = "") const;

  std::string name_;
  std::shared_ptr<ILinkOpener> links_;
  std::unique_ptr<TLSConnection> connection_;
  std::deque<NetworkEvent> incomingEventQueue_;  // of the current stream
  MessageSignals incomingMessages_;
  ConnectionState connectionState_ = ConnectionState::eDisconnected;
  std::optional<NetworkError> connectionError_;
  std::string serverUrl_;
  uint16_t serverPort_ = 0;
  int32_t msgId_ = 0;
  bool showNetworkLogs_ = false;
  bool isDisposed_ = false;
  RoutineHandle updateRoutine_;
  RoutineHandle connectRoutine_;
  Pinger pinger_;  // last, because it subscribes to the others
};

}  // namespace game
