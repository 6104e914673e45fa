#include "client/connection/main_connection.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <exception>
#include <filesystem>

#include "client/connection/version.h"
#include "engine/app/app.h"
#include "protocol/routing.h"
#include "schemas/protocol/connection.pb.h"

namespace game {
namespace {

/// Steps of 100 ns since the year 1. In the routing document's address they keep caches from answering.
int64_t GetUtcTicks() {
  using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
  constexpr int64_t TICKS_BEFORE_1970 = 621'355'968'000'000'000;
  return TICKS_BEFORE_1970 + std::chrono::floor<Ticks>(Time().UtcNow().time_since_epoch()).count();
}

/// Only the low 16 bits of an id are sent.
bool IsAcknowledgedBy(const std::optional<OutgoingNetworkMessage>& message, int32_t id) {
  return message && static_cast<uint16_t>(message->msgId) == static_cast<uint16_t>(id);
}

OutgoingNetworkMessage TakeOldestMessage(std::deque<OutgoingNetworkMessage>& queue) {
  OutgoingNetworkMessage oldest = std::move(queue.front());
  queue.pop_front();
  return oldest;
}

}  // namespace

MainConnection::MainConnection(std::string connectionName, bool queueMessages, ClientSettings settings,
                               std::shared_ptr<ILinkOpener> links)
    : NetworkConnection(std::move(connectionName), queueMessages, std::move(links)), settings_(std::move(settings)) {
  std::error_code ignored;
  if (std::filesystem::exists(App::Current().GetDevice().Folders().Persistent / "show_logs", ignored)) {
    SetShowNetworkLogs(true);
  }
  ReadFailed.Subscribe(this, ClearServerOverride);
  StartUpdating();
}

bool MainConnection::BypassMaintenance() {
  return App::Current().GetDevice().Settings().GetInt("DebugBypassMaintenance") == 1;
}

void MainConnection::ClearServerOverride() {
  App::Current().GetDevice().Settings().Delete(RoutingFile::ENV_OVERRIDE_KEY);
}

// ---- Finding the server

void MainConnection::Connect() { RunConnectRoutine(FindServer()); }

Routine MainConnection::FindServer() {
  const auto makeUrl = [this](std::string_view token) {
    return fmt::format("{}/{}.json?r={}", settings_.RoutingHost, token, GetUtcTicks());
  };
  Log::Info("[MainConnection] Downloading routing file from '{}'", makeUrl("***"));
  const std::shared_ptr<HttpRequest> request = App::Current().GetDevice().Http().Get(makeUrl(settings_.AccessToken));
  do {
    co_await NextFrame();
  } while (!request->IsDone());

  if (!request->Succeeded() || request->Body().empty()) {
    Log::Warning("[Game.Client.ConnectionError] Routing file download error: {}", request->ErrorText());
    co_return OnRoutingFailed();
  }
  RoutingFile::ServerInfo server;
  try {
    server = ChooseServer(request->Body());
  } catch (const std::exception& error) {
    Log::Warning("[MainConnection] Routing file parse error: {}", error.what());
    co_return OnRoutingFailed();
  }
  switch (server.Error) {
    case RoutingFile::RoutingError::NONE:
      Log::Info("[MainConnection] Parsed server url '{}' from routing json.", server.Url);
      co_return Open(server.Url, settings_.GamePort);
    case RoutingFile::RoutingError::MAINTENANCE:
      co_return ConnectionFailed(ServerMaintenanceError::DefaultInstance);
    case RoutingFile::RoutingError::TOO_OLD_CLIENT:
      co_return ConnectionFailed(UpdateRequiredError::DefaultInstance);
    case RoutingFile::RoutingError::GAMEMODEL_VERSION_MISMATCH:
      co_return ConnectionFailed(GameModelVersionMismatchError::DefaultInstance);
  }
}

RoutingFile::ServerInfo MainConnection::ChooseServer(const std::string& routingJson) {
  const RoutingFile routing = RoutingFile::FromJson(routingJson);
  environments_.clear();
  for (const RoutingFile::RoutingRule& rule : routing.Rules) environments_.emplace_back(rule.Id, rule.Url);
  return routing.GetServerInfo(RoutingFile::Version(Version::GetVersion() + "." + Version::GetBuildNumber()),
                               GAME_MODEL_VERSION, BypassMaintenance(),
                               App::Current().GetDevice().Settings().GetString(RoutingFile::ENV_OVERRIDE_KEY));
}

void MainConnection::OnRoutingFailed() {
  Reconnect();  // first, so that a handler of the error can cancel it
  ConnectionFailed(ConnectionError::DefaultInstance);
}

void MainConnection::Connected() {
  resendMessagesWaitingForAck_ = msgWaitingForAck_.has_value();
  NetworkConnection::Connected();
}

void MainConnection::ConnectionFailed(NetworkError error) {
  ClearServerOverride();
  NetworkConnection::ConnectionFailed(error);
}

void MainConnection::Disconnect(std::string_view disconnectReason, bool reconnect) {
  authMessageWaitingForAck_.reset();
  NetworkConnection::Disconnect(disconnectReason, reconnect);
}

// ---- Delivery

Routine MainConnection::NetworkUpdate() {
  while (true) {
    if (DebugArtificialLatency > 0) co_await RealSeconds(DebugArtificialLatency / 1000.0);
    // Also while it connects, because on a dead network that takes long.
    if (DisconnectIfUnreachable() || (State() != ConnectionState::eConnected && IsPlayerWaiting())) {
      status_ = ConnectionStatus::eDisconnected;
    }
    DispatchReceivedEvents();
    ResendUnacknowledged();
    SendBufferedMessage();
    co_await NextFrame();
  }
}

bool MainConnection::IsPlayerWaiting() const {
  const auto isPrimary = [](const OutgoingNetworkMessage& message) { return message.priority == Priority::PRIMARY; };
  return (msgWaitingForAck_ && isPrimary(*msgWaitingForAck_)) || std::ranges::any_of(outgoingMsgQueue_, isPrimary);
}

void MainConnection::SendMessage(OutgoingNetworkMessage message) {
  const msgtypes::MsgType kind = message.msg.msgType;
  if (kind == msgtypes::SendAnalyticsEvent) message.priority = Priority::SECONDARY;
  if (kind == msgtypes::Ping) {
    messageQueue_.push_back(std::move(message));
  } else if (kind == msgtypes::Register || kind == msgtypes::Login) {
    authMsgQueue_.push_back(std::move(message));
  } else {
    outgoingMsgQueue_.push_back(std::move(message));
  }
  if (DebugArtificialLatency <= 0) SendBufferedMessage();
}

std::vector<const NetworkMessage*> MainConnection::UnacknowledgedRequests() const {
  std::vector<const NetworkMessage*> requests;
  if (msgWaitingForAck_) requests.push_back(&msgWaitingForAck_->msg);
  for (const OutgoingNetworkMessage& waiting : outgoingMsgQueue_) requests.push_back(&waiting.msg);
  return requests;
}

std::optional<int32_t> MainConnection::RequestUnderWay() const {
  // What a login pushes ends with its own `Ack`. A request that waited for the login may be on its way before that.
  if (!msgWaitingForAck_ || resendMessagesWaitingForAck_ || authMessageWaitingForAck_) return std::nullopt;
  return msgWaitingForAck_->msgId;
}

void MainConnection::SendBufferedMessage() {
  if (!CanWrite()) return;
  if (!authMsgQueue_.empty()) {
    authMessageWaitingForAck_ = TakeOldestMessage(authMsgQueue_);
    return DoSend(*authMessageWaitingForAck_);
  }
  if (!AuthDone) return;
  if (!msgWaitingForAck_ && !outgoingMsgQueue_.empty()) {
    msgWaitingForAck_ = TakeOldestMessage(outgoingMsgQueue_);
    DoSend(*msgWaitingForAck_);
  }
  FlushMessageQueue();
}

void MainConnection::ResendUnacknowledged() {
  const bool isLoggedIn = AuthDone && !authMessageWaitingForAck_ && authMsgQueue_.empty();
  if (!resendMessagesWaitingForAck_ || !isLoggedIn || !CanWrite()) return;
  if (ShowNetworkLogs()) {
    Log::Info("[NetworkConnection-{}] Did not receive acknowledgement for message {}, Trying to send message again... ",
              Name(), msgWaitingForAck_->msgId);
  }
  DoSend(*msgWaitingForAck_);
  resendMessagesWaitingForAck_ = false;
}

void MainConnection::ReceivedMessage(NetworkMessage message) {
  if (message.msgType == msgtypes::Ack) return OnAck(message.As<dtos::listener::Ack>().id());
  NetworkConnection::ReceivedMessage(std::move(message));
}

void MainConnection::OnAck(int32_t id) {
  const auto log = [&](std::string_view text) {
    if (ShowNetworkLogs()) Log::Info("[NetworkConnection] {} ({})", text, id);
  };
  if (IsAcknowledgedBy(authMessageWaitingForAck_, id)) {
    log("Auth Message acknowledged");
    authMessageWaitingForAck_.reset();
  } else if (IsAcknowledgedBy(msgWaitingForAck_, id)) {
    if (DebugMessageDropPercent > 0 && static_cast<int>(Random().Index(101)) < DebugMessageDropPercent) return;
    log("Message acknowledged");
    const int32_t acknowledged = msgWaitingForAck_->msgId;
    msgWaitingForAck_.reset();
    resendMessagesWaitingForAck_ = false;
    RequestAcknowledged.RaiseGuarded("RequestAcknowledged", acknowledged);
  } else {
    log("Message acknowledged received for message that were were not expecting");
  }
}

}  // namespace game
