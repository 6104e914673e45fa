// The chat lines that members write into their alliance's feed.
#include <memory>

#include "server/alliance_news.h"
#include "server/game_server.h"
#include "server/rate_limit.h"

namespace game::server {
namespace {

// Takes a player's chat line, checks it and passes it on to the alliance's feed. The sender gets
// one answer, a success or a failure with its reason, and both carry the id that came with the
// line. The success goes out before the entry is announced. One Chat object serves all requests,
// so its rate limit is kept between them.
constexpr size_t MAX_SEND_ID_BYTES = 64;

class Chat {
 public:
  void Send(Request& request, const dtos::alliancemessaging::ChatMsg& line) {
    using Failure = dtos::alliancemessaging::ChatFailure;
    Require(line.sendid().size() <= MAX_SEND_ID_BYTES, "The line's id is too long");
    const auto refuse = [&](Failure::Reason reason) {
      Failure failure;
      failure.set_reason(reason);
      failure.set_sendid(line.sendid());
      request.Answer(msgtypes::AllianceSendChatFailure, failure);
    };
    const AllianceInfo alliance = GetAlliances(request).GetOf(request.From().PlayerId);
    if (alliance.id().empty()) return refuse(Failure::NO_ALLIANCE);
    if (!IsValidChatLine(line.msg(), request.Server().Data().alliance)) return refuse(Failure::INVALID_SIZE);
    // Last of the checks, because asking uses up the limit: a line without an alliance or of
    // invalid size costs the player nothing.
    if (!lines_.Use(request.From().PlayerId, request.Server().SteadyNow())) return refuse(Failure::RATE_LIMITED);

    dtos::alliancemessaging::ChatSuccess success;
    success.set_sendid(line.sendid());
    request.Answer(msgtypes::AllianceSendChatSuccess, success);
    dtos::alliancemessaging::CommsFeedMsg entry;
    entry.mutable_chatdata()->set_msg(line.msg());
    Announce(request, alliance, entry);
  }

 private:
  RateLimit lines_{5, std::chrono::seconds(10)};
};

}  // namespace

void AddAllianceChat(Features& features) {
  const auto chat = std::make_shared<Chat>();
  features.Handle(msgtypes::AllianceSendChat, chat, &Chat::Send);
}

}  // namespace game::server
