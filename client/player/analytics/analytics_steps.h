#pragma once

#include <string>

#include "client/flow/flow_behaviour.h"
#include "schemas/client/flow/analytics_steps.pb.h"

namespace game {

/// Reports how long the application took to get here, once in each run.
class AppLoadedAnalyticsFlowBehaviour final : public FlowBehaviourOf<::AppLoadedAnalyticsFlowBehaviour> {
 public:
  void Initialize() override;
};

/// Reports that the player quits or restarts a siege from the pause menu, and then sends "Done".
class SendPauseActionAnalyticsEvent final : public FlowBehaviourOf<::SendPauseActionAnalyticsEvent> {
 public:
  static constexpr char DONE_EVENT[] = "Done";

  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;
};

}  // namespace game
