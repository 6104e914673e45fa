#pragma once

#include "client/flow/flow_behaviour.h"
#include "schemas/client/flow/matches.pb.h"
#include "schemas/client/local_player_data.pb.h"

// The steps of the flow that decide where the player is in the story.

namespace game {

class LocalPlayerData;
namespace core {
class CampaignLibrary;
}

/// For a player who is in no campaign: the highest one with a difficulty that is playable and not yet won. When all is
/// won, it is the highest difficulty of the last campaign.
client::OnGoingCampaign ChooseCampaign(const core::CampaignLibrary& library, const LocalPlayerData& player);

/// On the way into the story, says whether a campaign is going on. The first campaign has an event of its own.
class CampaignRoutingFlowBehaviour final : public FlowBehaviourOf<::CampaignRoutingFlowBehaviour> {
 public:
  static constexpr const char* HAS_CURRENT_PROGRESS_OUTPUT = "HasCurrentCampaign";
  static constexpr const char* NO_CURRENT_PROGRESS_OUTPUT = "NoCurrentCampaign";
  static constexpr const char* IN_TUTORIAL_BACK_TO_MAIN = "BackToMain";

  bool SkipNodeFlowHistory() const override { return true; }
  void Initialize() override;
};

/// The same after a story battle, which may have ended its campaign.
class StoryModeGameEndRoutingFlowBehaviour final : public FlowBehaviourOf<::StoryModeGameEndRoutingFlowBehaviour> {
 public:
  static constexpr const char* ZOZIZ_SELECT = "ZozizSelect";
  static constexpr const char* CAMPAIGN_SELECT = "CampaignSelect";
  static constexpr const char* HIDDEN_CAMPAIGN = "HiddenCampaign";

  bool SkipNodeFlowHistory() const override { return true; }
  void Initialize() override;
};

/// Makes the campaign of `ChooseCampaign` the on-going one, and sends "Select".
class ChooseCampaignFlowBehaviour final : public FlowBehaviourOf<::ChooseCampaignFlowBehaviour> {
 public:
  static constexpr const char* SELECT_EVENT = "Select";

  bool SkipNodeFlowHistory() const override { return true; }
  void Initialize() override;
};

}  // namespace game
