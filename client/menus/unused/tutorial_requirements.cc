#include "client/menus/unused/tutorial_requirements.h"

#include <algorithm>

#include "client/player/data/player_data_service.h"
#include "client/player/tutorial/tutorial_service.h"
#include "engine/assets/codecs.h"

namespace game {

void TutorialRequirementCampaignProgress::Describe(Fields& fields) {
  fields.Add("campaignIndex", campaignIndex_);
  fields.Add("zozizIndex", zozizIndex_);
}

bool TutorialRequirementCampaignProgress::IsRequirementMet() {
  PlayerDataService& player = Services::Get<PlayerDataService>();
  const auto& campaign = player.Data().OnGoingCampaign();
  if (!campaign) return campaignIndex_ == 0 && zozizIndex_ == 0 && !player.CanAccessPve();
  return campaign->id() == campaignIndex_ && player.Data().NextZozizInOnGoingCampaign() == zozizIndex_;
}

void TutorialRequirementStepStatus::RequiredTutorialState::Describe(Fields& fields) {
  fields.Add("stepID", StepID);
  fields.Add("isDone", IsDone);
}

void TutorialRequirementStepStatus::Describe(Fields& fields) {
  fields.Add("requiredTutorialStepStates", requiredTutorialStepStates_);
}

bool TutorialRequirementStepStatus::IsRequirementMet() {
  const TutorialService& tutorial = Services::Get<TutorialService>();
  return std::ranges::all_of(requiredTutorialStepStates_, [&](const RequiredTutorialState& required) {
    return tutorial.IsStepDone(required.StepID) == required.IsDone;
  });
}

}  // namespace game
