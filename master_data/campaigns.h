// What players can play: the stories, the events that run for a time, and the arenas.
//
// Battles are known by their uid. Of several with one id the first counts, and what isn't there gives none. Indexes
// count from zero, in the order of the data.
#pragma once

#include <array>
#include <chrono>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "schemas/campaigns.pb.h"

namespace game {

enum class CampaignType : int32_t { PVECampaign = 0, PVEEventCampaign = 1, PVPArena = 2 };

/// A story campaign or an event, for those who treat them alike. It is only a view of the library.
class Campaign {
 public:
  using DifficultyList = google::protobuf::RepeatedPtrField<core::CampaignDifficulty>;

  explicit Campaign(const core::Campaign& stored);
  explicit Campaign(const core::PveEvent& stored);

  int32_t Id() const { return id_; }
  const std::string& Asset() const { return *asset_; }
  const DifficultyList& Difficulties() const { return *difficulties_; }

  // The terms of its texts.
  std::string Title() const { return GetTerm("title"); }
  std::string Description() const { return GetTerm("description"); }
  std::string Lore() const { return GetTerm("lore"); }
  // Only events have these two.
  std::string NotificationTitle() const { return GetTerm("notification_title"); }
  std::string NotificationDescription() const { return GetTerm("notification_description"); }

 private:
  std::string GetTerm(std::string_view text) const;

  std::string_view kind_;
  int32_t id_;
  const std::string* asset_;
  const DifficultyList* difficulties_;
};

std::optional<Campaign> GetCampaign(const core::CampaignLibrary& library, int32_t id);
std::optional<Campaign> GetEventCampaign(const core::CampaignLibrary& library, int32_t id);
/// None for an arena.
std::optional<Campaign> GetPveCampaign(const core::CampaignLibrary& library, CampaignType type, int32_t id);

// ---- Battles

struct CampaignIndex {
  int32_t Campaign;
  int32_t Difficulty;
  int32_t Zoziz;
  bool operator==(const CampaignIndex&) const = default;
};

/// Where the battle is in the stories, in the events, and in which arena.
std::optional<CampaignIndex> IsPve(const core::CampaignLibrary& library, std::string_view uid);
std::optional<CampaignIndex> IsPveEvent(const core::CampaignLibrary& library, std::string_view uid);
std::optional<int32_t> IsPvp(const core::CampaignLibrary& library, std::string_view uid);

const core::ZozizData* GetPveZoziz(const core::CampaignLibrary& library, std::string_view uid);
const core::ZozizData* GetPveEventZoziz(const core::CampaignLibrary& library, std::string_view uid);
const core::ZozizData* GetPvpZoziz(const core::CampaignLibrary& library, std::string_view uid);
/// In the stories, then in the arenas, then in the events.
const core::ZozizData* GetZozizData(const core::CampaignLibrary& library, std::string_view uid);

/// A step of a story.
const core::CampaignZoziz* GetZoziz(const core::CampaignLibrary& library, int32_t campaignId, int32_t difficulty,
                                    int32_t zoziz);

/// Those of all stories, then of all events, then of all arenas. A step without a battle gives none.
std::vector<const core::ZozizData*> GetSieges(const core::CampaignLibrary& library);

/// The map for players with one of the variations, or the usual one. It is an error if the battle has no such
/// variation.
const std::string& GetZozizID(const core::ZozizData& zoziz, const std::string& variation = "");
/// The first of the names that is one, or an empty text.
std::string GetMatchingZozizVariation(const core::ZozizData& zoziz, const std::vector<std::string>& anyVariation);

// ---- Rewards, as the ids of keys and of units

std::vector<std::string> GetKeyIds(const core::RewardData& rewards);
std::vector<std::string> GetUnitIds(const core::RewardData& rewards);
/// How many kinds of rewards can be shown: keys and units together, soft currency, hard currency.
int32_t GetMaxRewardElements(const core::RewardData& rewards);

/// For the first time, and for all later times.
std::array<const core::RewardData*, 2> GetAllRewards(const core::CampaignZoziz& zoziz);
std::vector<const core::RewardData*> GetAllRewards(const Campaign& campaign);

// These name each id once.

std::vector<std::string> GetRewardKeyIds(const core::CampaignDifficulty& difficulty);  // for the first time
std::vector<std::string> GetRewardKeyIds(const core::Arena& arena);
std::vector<std::string> GetUnlockableUnitIds(const Campaign& campaign);
std::vector<std::string> GetUnlockableUnitIds(const core::Arena& arena);

/// Whatever can be won anywhere, as often as it can.
std::vector<std::string> GetUnlockUnits(const core::CampaignLibrary& library);

// ---- Arenas and difficulties

/// The one that players of a higher rating reach next.
const core::Arena* GetArenaAfter(const core::CampaignLibrary& library, const core::Arena& current);

// The terms of their texts.
std::string GetTitle(const core::Arena& arena);
std::string GetDescription(const core::Arena& arena);
std::string GetDifficultyName(int32_t difficulty);

// ---- The timetable of events

const core::ScheduledEvent* GetScheduledEvent(const core::ScheduledEvents& events, std::string_view id);
/// None if the text is no time.
std::optional<std::chrono::sys_seconds> GetStartTime(const core::ScheduledEvent& event);

}  // namespace game
