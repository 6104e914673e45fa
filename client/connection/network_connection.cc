#include "client/connection/network_connection.h"

#include <fmt/format.h>

#include "client/connection/log_time.h"
#include "client/connection/tls_connection.h"
#include "client/connection/version.h"
#include "engine/app/app.h"
#include "engine/app/routine_runner.h"
#include "protocol/message_kinds.h"

namespace game {
namespace {

Reachability GetReachability() { return App::Current().GetDevice().System().InternetReachability(); }

std::string_view GetReachabilityName(Reachability reachability) {
  if (reachability == Reachability::NotReachable) return "NotReachable";
  return reachability == Reachability::ViaCarrier ? "ViaCarrier" : "ViaLocalNetwork";
}

/// These would flood the log.
bool IsFrequentKind(msgtypes::MsgType kind) {
  return kind == msgtypes::Ping || kind == msgtypes::Pong || kind == msgtypes::MultiplayerInput ||
         kind == msgtypes::MultiplayerFrame;
}

}  // namespace

NetworkConnection::NetworkConnection(std::string connectionName, bool queueMessages, std::shared_ptr<ILinkOpener> links)
    : name_(std::move(connectionName)),
      links_(std::move(links)),
      incomingMessages_(queueMessages),
      showNetworkLogs_(App::Current().GetDevice().Settings().GetInt("debug_network_logging") > 0),
      pinger_(*this) {}

NetworkConnection::~NetworkConnection() = default;

void NetworkConnection::StartUpdating() { updateRoutine_ = RoutineRunner::Run(NetworkUpdate()); }

void NetworkConnection::Dispose() {
  if (std::exchange(isDisposed_, true)) return;
  pinger_.StopPinging();
  updateRoutine_.Stop();
  incomingEventQueue_.clear();
  Trace(LogType::Log, "NetworkConnection disposing...");
  Disconnect("Disposing connection", false);
  links_->Update();  // starts to send what was written last
}

void NetworkConnection::SetShowNetworkLogs(bool show) {
  showNetworkLogs_ = show;
  if (connection_) connection_->ShowNetworkLog = show;
}

// ---- Opening and closing

void NetworkConnection::Open(std::string server, uint16_t port) {
  if (isDisposed_) return;
  connectRoutine_.Stop();
  serverUrl_ = std::move(server);
  serverPort_ = port;
  connectionState_ = ConnectionState::eConnecting;
  AuthDone = false;
  Log::Info("{}Connecting to server: {} {}", LogPrefix(), serverUrl_, port);
  if (connection_) connection_->Abort();
  incomingEventQueue_.clear();
  Trace(LogType::Log, fmt::format("Reachability: {}", GetReachabilityName(GetReachability())));

  connection_ = std::make_unique<TLSConnection>(*links_, serverUrl_, port, BACKUP_PORT);
  connection_->ShowNetworkLog = showNetworkLogs_;
  connection_->OnConnectionOpened = [this] { incomingEventQueue_.emplace_back(Opened()); };
  connection_->OnConnectionOpenFailed = [this](NetworkError error) { incomingEventQueue_.emplace_back(error); };
  connection_->OnMsgReceived = std::bind_front(&NetworkConnection::OnReceive, this);
  connection_->OnConnectionDisconnected = [this](std::string reason) {
    incomingEventQueue_.emplace_back(Broken{std::move(reason)});
  };
  connection_->Connect();
}

void NetworkConnection::Connected() {
  Trace(LogType::Log, "Connection opened");
  connectionState_ = ConnectionState::eConnected;
  status_ = ConnectionStatus::eConnected;
  ConnectionOpened.RaiseGuarded("ConnectionOpened");
}

void NetworkConnection::ConnectionFailed(NetworkError error) {
  connectionError_ = error;
  Trace(LogType::Warning, "Connection opening failed: ");
  ConnectionOpenFailed.RaiseGuarded("ConnectionOpenFailed", error);
  Disconnect("Failed to create secure connection", true);
}

void NetworkConnection::Disconnect(std::string_view disconnectReason, bool reconnect) {
  AuthDone = false;
  authMsgQueue_.clear();
  if (!reconnect) connectRoutine_.Stop();
  if (connectionState_ == ConnectionState::eDisconnected) {
    return Trace(LogType::Warning, fmt::format("Already disconnected: {}", disconnectReason));
  }
  Trace(LogType::Warning, fmt::format("Server disconnected: {}", disconnectReason));
  connectionState_ = ConnectionState::eDisconnected;
  Trace(LogType::Warning, "Disconnecting TLSConnection...", ":Disconnect");
  if (reconnect) {
    // A login that was still on its way could otherwise overtake the next one, and end that session.
    connection_->Abort();
    Trace(LogType::Warning, "Calling reconnect...", ":Disconnect");
    Reconnect();
  } else {
    connection_->Disconnect();
  }
  Trace(LogType::Warning, "Calling ConnectionDisconnect action...", ":Disconnect");
  ConnectionDisconnected.RaiseGuarded("ConnectionDisconnected");
}

bool NetworkConnection::DisconnectIfUnreachable() {
  if (connectionState_ != ConnectionState::eConnected || GetReachability() != Reachability::NotReachable) return false;
  Disconnect("Device lost internet reachability", true);
  return true;
}

void NetworkConnection::RunConnectRoutine(Routine routine) {
  connectRoutine_.Stop();
  if (!isDisposed_) connectRoutine_ = RoutineRunner::Run(std::move(routine));
}

void NetworkConnection::Reconnect() { RunConnectRoutine(ServerReconnect()); }

Routine NetworkConnection::ServerReconnect() {
  Trace(LogType::Warning, fmt::format("Reconnecting... waiting for {}", RECONNECT_WAIT_TIME));
  co_await RealSeconds(RECONNECT_WAIT_TIME);
  Trace(LogType::Warning, "Reconnecting...");
  ConnectAgain();
}

// ---- Receiving

void NetworkConnection::Subscribe(msgtypes::MsgType kind, Object* owner, std::function<void(IncomingMessage)> handler,
                                  bool ignoreQueue) {
  incomingMessages_.Of(kind).Subscribe(owner, std::move(handler));
  incomingMessages_.Listen(kind, ignoreQueue);
}

void NetworkConnection::UnsubscribeAll(const Object* owner) {
  incomingMessages_.UnsubscribeAll(owner);
  ConnectionOpened.UnsubscribeAll(owner);
  ConnectionOpenFailed.UnsubscribeAll(owner);
  ConnectionDisconnected.UnsubscribeAll(owner);
  ReadFailed.UnsubscribeAll(owner);
}

void NetworkConnection::OnReceive(std::string_view payload, UtcTime received) {
  try {
    incomingEventQueue_.emplace_back(NetworkMessage::Deserialize(payload, received));
  } catch (const UnknownMessageError& error) {
    if (Version::IsDevVersion()) Log::Error("{}Could not handle incoming message! {}", LogPrefix(), error.what());
    incomingEventQueue_.emplace_back(Unreadable());
  }
}

// The stream's callbacks only queue events, so that handlers are free to close or replace the stream.
void NetworkConnection::DispatchReceivedEvents() {
  if (!connection_) return;
  links_->Update();
  connection_->Update();
  while (!incomingEventQueue_.empty()) {
    NetworkEvent event = std::move(incomingEventQueue_.front());
    incomingEventQueue_.pop_front();
    Handle(std::move(event));
  }
}

void NetworkConnection::Handle(NetworkEvent event) {
  if (auto* message = std::get_if<NetworkMessage>(&event)) {
    ReceivedMessage(std::move(*message));
  } else if (const auto* broken = std::get_if<Broken>(&event)) {
    Disconnect(broken->Reason, true);
  } else if (const auto* error = std::get_if<NetworkError>(&event)) {
    ConnectionFailed(*error);
  } else if (std::holds_alternative<Opened>(event)) {
    Connected();
  } else {
    ReadFailed.RaiseGuarded("ReadFailed");
  }
}

void NetworkConnection::ReceivedMessage(NetworkMessage message) {
  if (showNetworkLogs_ && !IsFrequentKind(message.msgType)) {
    Log::Info("[NetworkConnection ({})] Received message {} - {}", GetLogTime(), ToText(message.msgType),
              ToLogText(*message.data));
  }
  incomingMessages_.Publish(std::move(message));
}

// ---- Sending

int32_t NetworkConnection::SendMsg(NetworkMessage message) {
  const int32_t id = msgId_++;
  SendMessage({id, std::move(message), Priority::PRIMARY});
  return id;
}

bool NetworkConnection::CanWrite() const {
  return connectionState_ == ConnectionState::eConnected && connection_->CanWrite();
}

void NetworkConnection::DoSend(const OutgoingNetworkMessage& message) {
  if (showNetworkLogs_ && !IsFrequentKind(message.msg.msgType)) {
    Log::Info("[NetworkConnection] Sending message (Id:{}{}) : {} - {}", message.msgId,
              message.priority == Priority::PRIMARY ? "PRIMARY" : "SECONDARY", ToText(message.msg.msgType),
              ToLogText(*message.msg.data));
  }
  connection_->Write(message.Serialize());
}

void NetworkConnection::FlushMessageQueue() {
  for (; !messageQueue_.empty() && CanWrite(); messageQueue_.pop_front()) DoSend(messageQueue_.front());
}

void NetworkConnection::DropMessages() {
  authMsgQueue_.clear();
  messageQueue_.clear();
  incomingMessages_.ClearQueue();
}

// ---- Logging

std::string NetworkConnection::LogPrefix(std::string_view step) const {
  return fmt::format("[NetworkConnection-{}{} ({})] ", name_, step, GetLogTime());
}

void NetworkConnection::Trace(LogType type, std::string_view text, std::string_view step) const {
  if (showNetworkLogs_) Log::Write(type, LogPrefix(step).append(text));
}

}  // namespace game
