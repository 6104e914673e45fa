#include "client/player/flow_steps/server_step.h"

#include "client/toolkit/popups/popup.h"

namespace game {

void ServerStep::ReceiveInput(const std::string& inputEvent, const EventData&) {
  if (inputEvent == CONFIRMED_EVENT && action_.Ask && !request_.IsUnanswered()) CarryOut();
}

void ServerStep::Start(ServerAction action) {
  if (request_.IsUnanswered()) return;
  action_ = std::move(action);
  if (action_.QuestionTitle.empty()) return CarryOut();
  SendEvent(CONFIRM_EVENT, {{Popup::TITLE_DATA_KEY, action_.QuestionTitle},
                            {Popup::MESSAGE_DATA_KEY, action_.QuestionMessage},
                            {Popup::MESSAGE_VARIABLES_DATA_KEY, action_.Variables}});
}

void ServerStep::CarryOut() {
  action_.Ask(request_);
  if (!request_.IsUnanswered()) return;
  request_.Answered.Clear();
  request_.Answered.Subscribe<&ServerStep::OnAnswered>(this);
  SendEvent(SPINNER_EVENT);
}

void ServerStep::OnAnswered() {
  const std::string failure = action_.GetFailure ? action_.GetFailure(request_) : "";
  SendEvent(SPINNER_CLOSE_EVENT);
  if (!IsAlive()) return;
  if (failure.empty()) {
    const std::function<void()> next = action_.Next;  // it may replace the action
    return next ? next() : SendEvent(action_.DoneEvent);
  }
  SendEvent(FAILED_EVENT, {{Popup::TITLE_DATA_KEY, action_.FailureTitle}, {Popup::MESSAGE_DATA_KEY, failure}});
}

}  // namespace game
