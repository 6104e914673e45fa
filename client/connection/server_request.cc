#include "client/connection/server_request.h"

#include "client/connection/network_manager_service.h"

namespace game {

void ServerRequest::Ask(NetworkMessage request, std::initializer_list<msgtypes::MsgType> answers) {
  if (isUnanswered_) return;
  if (!connection_) connection_ = &ServerConnection();
  isUnanswered_ = true;
  answers_.clear();
  for (const msgtypes::MsgType kind : answers) {
    connection_->Subscribe<&ServerRequest::OnMessage>(kind, this, /*ignoreQueue=*/true);
  }
  connection_->RequestAcknowledged.Subscribe<&ServerRequest::OnAcknowledged>(this);
  // The server repeats its answers with the request.
  connection_->ConnectionOpened.Subscribe(this, [this] { answers_.clear(); });
  id_ = connection_->SendMsg(std::move(request));
}

void ServerRequest::OnMessage(const NetworkMessage& message) {
  if (!IsBeingAnswered()) return;
  std::unique_ptr<google::protobuf::Message> answer(message.data->New());
  answer->CopyFrom(*message.data);
  answers_.push_back(std::move(answer));
}

void ServerRequest::OnAcknowledged(int32_t id) {
  if (id != id_) return;
  connection_->UnsubscribeAll(this);
  connection_->RequestAcknowledged.UnsubscribeAll(this);
  isUnanswered_ = false;
  Answered.Raise();
}

}  // namespace game
