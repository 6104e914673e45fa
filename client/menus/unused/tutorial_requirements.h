// Further requirements for a step of the tutorial.
#pragma once

#include <string>
#include <vector>

#include "client/menus/tutorial/tutorial_step.h"

namespace game {

/// Which siege comes next in the campaign that the player plays. The zeros also stand for a new player.
///
///     TutorialRequirementCampaignProgress: {campaignIndex: 0, zozizIndex: 0}
class TutorialRequirementCampaignProgress final : public SceneComponent, public ITutorialRequirement {
 public:
  void Describe(Fields& fields) override;
  bool IsRequirementMet() override;

 private:
  int32_t campaignIndex_ = 0;
  int32_t zozizIndex_ = 0;
};

///     TutorialRequirementStepStatus:
///       requiredTutorialStepStates: [{stepID: choose_key, isDone: true}]
class TutorialRequirementStepStatus final : public SceneComponent, public ITutorialRequirement {
 public:
  struct RequiredTutorialState {
    void Describe(Fields& fields);

    std::string StepID;
    bool IsDone = false;
  };

  void Describe(Fields& fields) override;
  bool IsRequirementMet() override;

 private:
  std::vector<RequiredTutorialState> requiredTutorialStepStates_;
};

}  // namespace game
