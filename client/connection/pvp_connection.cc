#include "client/connection/pvp_connection.h"

#include <utility>

namespace game {

PvpConnection::PvpConnection(std::string connectionName, bool queueMessages, std::shared_ptr<ILinkOpener> links)
    : NetworkConnection(std::move(connectionName), queueMessages, std::move(links)) {
  StartUpdating();
}

void PvpConnection::Connect(std::string server, uint16_t port) {
  DropMessages();
  Open(std::move(server), port);
}

Routine PvpConnection::NetworkUpdate() {
  while (true) {
    DisconnectIfUnreachable();
    DispatchReceivedEvents();
    SendBufferedMessage();
    co_await NextFrame();
  }
}

void PvpConnection::SendMessage(OutgoingNetworkMessage message) {
  (message.msg.msgType == msgtypes::MultiplayerLogin ? authMsgQueue_ : messageQueue_).push_back(std::move(message));
  SendBufferedMessage();
}

void PvpConnection::SendBufferedMessage() {
  if (!CanWrite()) return;
  if (!authMsgQueue_.empty()) {
    DoSend(authMsgQueue_.front());
    authMsgQueue_.pop_front();
  } else if (AuthDone) {
    FlushMessageQueue();
  }
}

}  // namespace game
