#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <utility>
#include <vector>

#include "client/connection/main_connection.h"

namespace game {

/// Asks the game server for something, and waits for the answers.
///
///     rename_.Ask(msgtypes::ChangeName, wish, {msgtypes::ChangeNameFailed});
///     while (rename_.IsUnanswered()) {
///       ShowSpinner(rename_.IsWaiting());
///       co_await NextFrame();
///     }
///     if (const auto* failure = rename_.Answer<ChangeNameFailed>()) ShowError(failure->reason());
///
/// All answers come before the server's acknowledgement, which ends the wait. If there are none, the player's state is
/// the answer: the services are up to date by then. A lost connection only delays that, because the request is sent
/// again. So a request that has to outlive its screen belongs to a service.
class ServerRequest final : public Object {
 public:
  ServerRequest() = default;
  /// Instead of the network manager's connection.
  explicit ServerRequest(MainConnection& connection) : connection_(&connection) {}

  /// Does nothing while an earlier request is unanswered. `answers` are the kinds of messages to keep.
  template <std::derived_from<google::protobuf::Message> Body>
  void Ask(msgtypes::MsgType kind, Body body, std::initializer_list<msgtypes::MsgType> answers = {}) {
    Ask(NetworkMessage(kind, std::move(body)), answers);
  }
  void Ask(NetworkMessage request, std::initializer_list<msgtypes::MsgType> answers = {});

  bool IsUnanswered() const { return isUnanswered_; }
  /// Not while the connection is down: the player can't expect an answer then.
  bool IsWaiting() const { return isUnanswered_ && connection_->State() == ConnectionState::eConnected; }
  /// Whether the message that arrives now answers this request. For subscribers of a kind that answers others as well.
  bool IsBeingAnswered() const { return isUnanswered_ && connection_->RequestUnderWay() == id_; }

  /// The newest answer of that type, or null. Valid until the next request.
  template <std::derived_from<google::protobuf::Message> Body>
  const Body* Answer() const {
    const std::vector<const Body*> all = Answers<Body>();
    return all.empty() ? nullptr : all.back();
  }
  template <std::derived_from<google::protobuf::Message> Body>
  std::vector<const Body*> Answers() const {
    std::vector<const Body*> found;
    for (const auto& answer : answers_) {
      if (const auto* body = dynamic_cast<const Body*>(answer.get())) found.push_back(body);
    }
    return found;
  }

  /// For owners without a routine.
  Signal<> Answered;

 private:
  void OnMessage(const NetworkMessage& message);
  void OnAcknowledged(int32_t id);

  Ref<MainConnection> connection_;
  int32_t id_ = 0;
  bool isUnanswered_ = false;
  std::vector<std::unique_ptr<const google::protobuf::Message>> answers_;
};

}  // namespace game
