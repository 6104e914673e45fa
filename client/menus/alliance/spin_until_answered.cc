#include "client/menus/alliance/spin_until_answered.h"

#include "client/player/flow_steps/server_step.h"

namespace game {

void SpinUntilAnswered(ServerRequest* request, const std::shared_ptr<EventChannel>& flow,
                       const std::function<void(bool success)>& answered) {
  if (request->Answered.HasSubscribers()) return;  // a second tap, whose request wasn't sent
  request->Answered.Subscribe(request, [request, flow, answered] {
    request->Answered.Clear();
    const bool success = !request->Answer<google::protobuf::Message>();
    flow->SendEvent(ServerStep::SPINNER_CLOSE_EVENT);
    answered(success);
  });
  flow->SendEvent(ServerStep::SPINNER_EVENT);
}

}  // namespace game
