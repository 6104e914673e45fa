#pragma once

#include "client/flow/flow_behaviour.h"
#include "schemas/client/flow/matches.pb.h"

// The steps of the flow that decide where the player is in the story and in events.

namespace game {

/// On the way into the story, says whether a campaign is going on. The first campaign has an event of its own.
class CampaignRoutingFlowBehaviour final : public FlowBehaviourOf<::CampaignRoutingFlowBehaviour> {
 public:
  static constexpr const char* HAS_CURRENT_PROGRESS_OUTPUT = "HasCurrentCampaign";
  static constexpr const char* NO_CURRENT_PROGRESS_OUTPUT = "NoCurrentCampaign";
  static constexpr const char* IN_TUTORIAL_BACK_TO_MAIN = "BackToMain";

  bool SkipNodeFlowHistory() const override { return true; }
  void Initialize() override;
};

/// Says after any battle which kind it was, and passes on what came with the event.
class BattleKindRoutingFlowBehaviour final : public FlowBehaviourOf<::BattleKindRoutingFlowBehaviour> {
 public:
  static constexpr const char* STORY_OUTPUT = "Story";
  static constexpr const char* EVENT_OUTPUT = "Event";
  static constexpr const char* VERSUS_OUTPUT = "Versus";

  bool SkipNodeFlowHistory() const override { return true; }
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;
};

/// The same as `CampaignRoutingFlowBehaviour` after a story battle, which may have ended its campaign.
class StoryModeGameEndRoutingFlowBehaviour final : public FlowBehaviourOf<::StoryModeGameEndRoutingFlowBehaviour> {
 public:
  static constexpr const char* ZOZIZ_SELECT = "ZozizSelect";
  static constexpr const char* CAMPAIGN_SELECT = "CampaignSelect";
  static constexpr const char* HIDDEN_CAMPAIGN = "HiddenCampaign";

  bool SkipNodeFlowHistory() const override { return true; }
  void Initialize() override;
};

/// On the way into events, says whether the player is in the middle of one.
class EventCampaignRoutingFlowBehaviour final : public FlowBehaviourOf<::EventCampaignRoutingFlowBehaviour> {
 public:
  static constexpr const char* HAS_CURRENT_PROGRESS_OUTPUT = "HasCurrentCampaign";
  static constexpr const char* NO_CURRENT_PROGRESS_OUTPUT = "NoCurrentCampaign";

  bool SkipNodeFlowHistory() const override { return true; }
  void Initialize() override;
};

/// The same after a battle of an event, which may have ended meanwhile.
class EventModeGameEndRoutingFlowBehaviour final : public FlowBehaviourOf<::EventModeGameEndRoutingFlowBehaviour> {
 public:
  static constexpr const char* EVENT_ZOZIZ_SELECT = "EventZozizSelect";
  static constexpr const char* EVENT_CAMPAIGN_SELECT = "EventCampaignSelect";

  bool SkipNodeFlowHistory() const override { return true; }
  void Initialize() override;
};

/// On the node of a story that is told only once: sends "AlreadyShown" if the player knows it. In its id, {CAMPAIGN}
/// and {EVENT} stand for the number of the on-going one.
///
///     - StoryFlowBehaviour: {story: "Campaign{CAMPAIGN}Story"}
class StoryFlowBehaviour final : public FlowBehaviourOf<::StoryFlowBehaviour> {
 public:
  static constexpr const char* ALREADY_SHOWN_EVENT = "AlreadyShown";

  /// Before the screen is made.
  int Priority() const override { return 1; }
  bool SkipNodeFlowHistory() const override { return true; }
  void Initialize() override;
  void Deactivate() override;

 private:
  std::string story_;
};

}  // namespace game
