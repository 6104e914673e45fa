#pragma once

#include "client/flow/flow_behaviour.h"
#include "schemas/client/flow/basic_behaviours.pb.h"

namespace game {

/// Sends at once the first of its tags that the player has, or else "Default", with the data that came. Its node stays
/// out of the history.
///
///     - TagRerouteFlowBehaviour: {tags: [debug, Allow-Alliances]}
class TagRerouteFlowBehaviour final : public FlowBehaviourOf<::TagRerouteFlowBehaviour> {
 public:
  static constexpr char DEFAULT_EVENT[] = "Default";

  bool SkipNodeFlowHistory() const override { return true; }
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;
};

}  // namespace game
