// Look-ups in the story campaigns, the timed events and the arenas.
//
// Battles are identified by their uid. If several entries have the same id, look-ups find the first; an unknown id
// gives null or an empty optional. Indexes count from zero, in the order of the data.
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

/// A common view of a story campaign or an event. It points into the library.
class Campaign {
 public:
  using DifficultyList = google::protobuf::RepeatedPtrField<core::CampaignDifficulty>;

  explicit Campaign(const core::Campaign& stored);
  explicit Campaign(const core::PveEvent& stored);

  int32_t Id() const { return id_; }
  const std::string& Asset() const { return *asset_; }
  const DifficultyList& Difficulties() const { return *difficulties_; }

  // The translation terms of its texts.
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
/// Empty for the type `PVPArena`.
std::optional<Campaign> GetPveCampaign(const core::CampaignLibrary& library, CampaignType type, int32_t id);

// ---- Battles

struct CampaignIndex {
  int32_t Campaign;
  int32_t Difficulty;
  int32_t Zoziz;
  bool operator==(const CampaignIndex&) const = default;
};

/// The battle's position among the story campaigns, the events or the arenas.
std::optional<CampaignIndex> IsPve(const core::CampaignLibrary& library, std::string_view uid);
std::optional<CampaignIndex> IsPveEvent(const core::CampaignLibrary& library, std::string_view uid);
std::optional<int32_t> IsPvp(const core::CampaignLibrary& library, std::string_view uid);

const core::ZozizData* GetPveZoziz(const core::CampaignLibrary& library, std::string_view uid);
const core::ZozizData* GetPveEventZoziz(const core::CampaignLibrary& library, std::string_view uid);
const core::ZozizData* GetPvpZoziz(const core::CampaignLibrary& library, std::string_view uid);
/// Searches the story campaigns, then the arenas, then the events.
const core::ZozizData* GetZozizData(const core::CampaignLibrary& library, std::string_view uid);

// A step of a campaign or event, or of a story campaign by its id. Null if there is no such step.

const core::CampaignZoziz* GetZoziz(const Campaign& campaign, int32_t difficulty, int32_t zoziz);
const core::CampaignZoziz* GetZoziz(const core::CampaignLibrary& library, int32_t campaignId, int32_t difficulty,
                                    int32_t zoziz);

/// The battles of all story campaigns, then events, then arenas. A step without a battle gives a null entry.
std::vector<const core::ZozizData*> GetSieges(const core::CampaignLibrary& library);

/// The id of the variation's map, or of the default map for an empty name. Throws if there is no such variation.
const std::string& GetZozizID(const core::ZozizData& zoziz, const std::string& variation = "");
/// The first of the names that is a variation of the battle, or an empty text.
std::string GetMatchingZozizVariation(const core::ZozizData& zoziz, const std::vector<std::string>& anyVariation);

// ---- Rewards, as the ids of keys and of units

std::vector<std::string> GetKeyIds(const core::RewardData& rewards);
std::vector<std::string> GetUnitIds(const core::RewardData& rewards);
/// How many kinds of rewards can be shown: keys and units together, soft currency, hard currency.
int32_t GetMaxRewardElements(const core::RewardData& rewards);

/// The rewards for the first win, and those for later wins.
std::array<const core::RewardData*, 2> GetAllRewards(const core::CampaignZoziz& zoziz);
std::vector<const core::RewardData*> GetAllRewards(const Campaign& campaign);

// These return no duplicates.

std::vector<std::string> GetRewardKeyIds(const core::CampaignDifficulty& difficulty);  // first wins only
std::vector<std::string> GetRewardKeyIds(const core::Arena& arena);
std::vector<std::string> GetUnlockableUnitIds(const Campaign& campaign);
std::vector<std::string> GetUnlockableUnitIds(const core::Arena& arena);

/// The units of all rewards, with duplicates.
std::vector<std::string> GetUnlockUnits(const core::CampaignLibrary& library);

// ---- Arenas and difficulties

/// The arena with the next higher minimum rating, or null.
const core::Arena* GetArenaAfter(const core::CampaignLibrary& library, const core::Arena& current);

// The translation terms of their texts.
std::string GetTitle(const core::Arena& arena);
std::string GetDescription(const core::Arena& arena);
std::string GetDifficultyName(int32_t difficulty);

// ---- The timetable of events

const core::ScheduledEvent* GetScheduledEvent(const core::ScheduledEvents& events, std::string_view id);
/// Empty if the start time isn't a valid date and time.
std::optional<std::chrono::sys_seconds> GetStartTime(const core::ScheduledEvent& event);

}  // namespace game
