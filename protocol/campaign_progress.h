// The player's progress in campaigns and events.
#pragma once

#include <string_view>
#include <vector>

#include "protocol/received.h"
#include "schemas/protocol/campaign_progress.pb.h"

namespace game {

// The campaigns with which ranked matches and events open.
inline constexpr int32_t REQUIRED_CAMPAIGN_UNLOCK_INDEX_FOR_PVP = 1;
inline constexpr int32_t REQUIRED_CAMPAIGN_UNLOCK_INDEX_FOR_EVENTS = 2;

/// The campaigns that the player has unlocked, in the story or in one event. The functions below take a
/// `CampaignProgress`, an `Event` or a pointer to one as this. Null stands for a story that hasn't arrived or an event
/// that isn't running, in which nothing is unlocked.
class UnlockedCampaigns {
 public:
  template <class Progress>
  requires requires(const Progress& progress) { progress.unlockedcampaigns(); }
  UnlockedCampaigns(const Progress& progress) : campaigns_(progress.unlockedcampaigns()) {}
  template <class Pointer>
  requires requires(const Pointer& progress) { progress->unlockedcampaigns(); }
  UnlockedCampaigns(const Pointer& progress)
      : UnlockedCampaigns(progress ? *progress : std::decay_t<decltype(*progress)>::default_instance()) {}

  auto begin() const { return campaigns_.begin(); }
  auto end() const { return campaigns_.end(); }

 private:
  const google::protobuf::RepeatedPtrField<dtos::inventory::Campaign>& campaigns_;
};

// These give -1 if there is no such campaign.

int32_t GetHighestUnlockedCampaignId(const UnlockedCampaigns& campaigns);
int32_t GetHighestUnlockedCampaignIndex(const UnlockedCampaigns& campaigns);
int32_t GetIndexForCampaignId(const UnlockedCampaigns& campaigns, int32_t campaignId);

/// The first with that id. Null if the campaign is locked.
const dtos::inventory::Campaign* GetCampaignById(const UnlockedCampaigns& campaigns, int32_t campaignId);
bool IsUnlocked(const UnlockedCampaigns& campaigns, int32_t campaignId);

/// Null if the campaign is locked or has no such difficulty. The next four then give `LOCKED`, -1, -1 and false.
const dtos::inventory::Progress* GetDifficultyProgress(const UnlockedCampaigns& campaigns, int32_t campaignId,
                                                       int32_t difficulty);
dtos::inventory::DifficultyState GetDifficultyState(const UnlockedCampaigns& campaigns, int32_t campaignId,
                                                    int32_t difficulty);
/// The index of the next battle.
int32_t GetNextZoziz(const UnlockedCampaigns& campaigns, int32_t campaignId, int32_t difficulty);
int32_t GetHighestPlayedZoziz(const UnlockedCampaigns& campaigns, int32_t campaignId, int32_t difficulty);
bool IsZozizCompleted(const UnlockedCampaigns& campaigns, int32_t campaignId, int32_t difficulty, int32_t zoziz);

/// The player's ongoing events.
class EventProgress {
 public:
  explicit EventProgress(const Received<dtos::inventory::EventProgress>& message);

  std::vector<Received<dtos::inventory::Event>> OngoingEvents;

  /// The first with that id, or null.
  const Received<dtos::inventory::Event>* GetEvent(std::string_view instanceId) const;
  int32_t GetNextZoziz(std::string_view instanceId, int32_t campaignId, int32_t difficulty) const;
};

/// Whether the same events run, and the player has got as far in them. After each reconnect the server sends the events
/// again, with less time left.
bool IsSameProgress(const EventProgress& left, const EventProgress& right);

}  // namespace game
