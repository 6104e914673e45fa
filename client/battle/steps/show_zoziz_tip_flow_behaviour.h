#pragma once

#include <string>

#include "client/flow/flow_behaviour.h"
#include "schemas/client/flow/battle.pb.h"

namespace game {

namespace client {
class TutorialData;
}

/// Sends "Tip" once the battle's view is ready, if the tutorial has a tip for its map that the layer hasn't shown
/// within the last hour.
class ShowZozizTipFlowBehaviour final : public FlowBehaviourOf<::ShowZozizTipFlowBehaviour> {
 public:
  static constexpr const char* TIP_OUTPUT = "Tip";
  /// In milliseconds of real time.
  static constexpr double TIP_COOLDOWN = 3'600'000;

  void Update(bool active) override;

 private:
  void OfferTip(const client::TutorialData& tutorial, const std::string& zozizID);

  bool tipsChecked_ = false;
};

}  // namespace game
