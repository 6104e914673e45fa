#pragma once

#include <string>
#include <string_view>

#include "client/player/data/player_account.h"

namespace game {

class Campaign;

/// What the player has reached, plays and has read in campaigns and events, and what that opens.
class PlayerCampaigns {
 public:
  static constexpr int32_t REQUIRED_CAMPAIGN_UNLOCK_INDEX_FOR_PVE = 1;

  explicit PlayerCampaigns(PlayerAccount* account) : account_(account) {}

  Signal<const Shared<dtos::inventory::CampaignProgress>&> CampaignProgressChanged;
  /// When an event starts or ends, or the player gets further in one. Not when the server only repeats itself.
  Signal<> EventProgressUpdated;

  // ---- What the player may enter

  bool IsPveUnlocked() const { return HasUnlocked(REQUIRED_CAMPAIGN_UNLOCK_INDEX_FOR_PVE); }
  bool IsPvpUnlocked() const { return HasUnlocked(REQUIRED_CAMPAIGN_UNLOCK_INDEX_FOR_PVP); }
  bool IsEventsUnlocked() const { return HasUnlocked(REQUIRED_CAMPAIGN_UNLOCK_INDEX_FOR_EVENTS); }
  bool CanAccessPve() const { return IsPveUnlocked() && account_->Data().HasArmyWithUnits(); }
  bool CanAccessPvp() const { return IsPvpUnlocked() && account_->Data().HasCompleteArmy(); }
  bool CanAccessEvents() const { return IsEventsUnlocked() && account_->Data().HasArmyWithUnits(); }

  // ---- Progress

  void SetOnGoingCampaign(int32_t id, int32_t difficulty);
  void SetOnGoingEventCampaign(const std::string& instanceId, int32_t campaignId, int32_t difficulty);
  void MarkCampaignEntered(int32_t campaignIndex);
  bool HasShownCampaignRewards(int32_t campaignIndex) const;
  void MarkCampaignRewardsShown(int32_t campaignIndex);
  /// Ask the server to start a difficulty again.
  void ResetCampaignProgress(const Campaign& campaign, int32_t difficultyIndex, ServerRequest* request);
  void ResetEventProgress(const Campaign& campaign, int32_t difficultyIndex, ServerRequest* request);

  // ---- Stories

  bool IsStoryRead(std::string_view storyId) const;
  void MarkStoryRead(const std::string& storyId);

 protected:
  void OnCampaignProgress(const dtos::inventory::CampaignProgress& progress);
  void OnEventProgress(const Received<dtos::inventory::EventProgress>& progress);

 private:
  bool HasUnlocked(int32_t campaignId) const;
  /// Marks what has opened since the last progress as new, and removes the markers of what the player has played into.
  void CheckNewCampaigns(const dtos::inventory::CampaignProgress& newProgress);
  void SendOnGoingCampaign();
  void SendOnGoingEvent();

  PlayerAccount* account_;
};

}  // namespace game
