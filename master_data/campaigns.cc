/*
 * Finds campaigns, their steps, arena battles and rewards by walking the library's lists in stored
 * order, without an index or a cache. PvE campaigns and events share the templates `Find`,
 * `VisitSteps` and `FindStep`, while arenas, which have no difficulties, go through
 * `FindArenaBattle`. The returned pointers, and those inside a `Campaign`, lead into the library,
 * so they hold only while it lives unchanged. A uid, id or index that isn't found gives null or an
 * empty optional. Only an unknown variation in `GetZozizID` throws.
 */
#include "master_data/campaigns.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace game {
namespace {

using RewardTable = google::protobuf::RepeatedPtrField<core::RewardData::Entry>;

// A template because campaigns and events are separate message types that have only their
// accessors in common. The loop variable must stay a reference: `Campaign` keeps pointers into the
// element, and they would dangle if it were a copy.
template <class Campaigns>
std::optional<Campaign> Find(const Campaigns& campaigns, int32_t id) {
  for (const auto& campaign : campaigns) {
    if (campaign.id() == id) return Campaign(campaign);
  }
  return std::nullopt;
}

/// Calls `visit` with each step and its place, until it returns true.
template <class Campaigns, class Visitor>
void VisitSteps(const Campaigns& campaigns, Visitor visit) {
  for (int i = 0; i < campaigns.size(); ++i) {
    for (int j = 0; j < campaigns[i].difficulties_size(); ++j) {
      const core::CampaignDifficulty& difficulty = campaigns[i].difficulties(j);
      for (int k = 0; k < difficulty.sieges_size(); ++k) {
        // Leaves all three loops at once. A visitor that wants every step has to return false each
        // time.
        if (visit(CampaignIndex{i, j, k}, difficulty.sieges(k))) return;
      }
    }
  }
}

// Gets the place and the data in one walk, so `IsPve` and `GetPveZoziz`, which each take one half,
// can't disagree. If nothing matches, the optional is empty and the pointer null.
template <class Campaigns>
std::pair<std::optional<CampaignIndex>, const core::ZozizData*> FindStep(const Campaigns& campaigns,
                                                                         std::string_view uid) {
  std::pair<std::optional<CampaignIndex>, const core::ZozizData*> found;
  VisitSteps(campaigns, [&](const CampaignIndex& index, const core::CampaignZoziz& step) {
    // Without game data, `gamedata()` gives protobuf's shared default message. A match on that
    // would return a pointer that doesn't belong to the library.
    if (!step.has_gamedata() || step.gamedata().uid() != uid) return false;
    found = {index, &step.gamedata()};
    return true;
  });
  return found;
}

// The number is the arena's position in the list, not its id.
std::pair<std::optional<int32_t>, const core::ZozizData*> FindArenaBattle(const core::CampaignLibrary& library,
                                                                          std::string_view uid) {
  for (int i = 0; i < library.pvparenas_size(); ++i) {
    for (const core::ZozizData& zoziz : library.pvparenas(i).sieges()) {
      if (zoziz.uid() == uid) return {i, &zoziz};
    }
  }
  return {};
}

/// An id that is listed twice keeps its first position and gets its last value.
std::vector<std::pair<std::string, float>> Read(const RewardTable& table) {
  std::vector<std::pair<std::string, float>> entries;
  for (const core::RewardData::Entry& entry : table) {
    // A vector with a linear search keeps the table's order, which a map would lose. The entries
    // a=1, b=2, a=3 become a=3, b=2.
    const auto found = std::ranges::find(entries, entry.key(), &std::pair<std::string, float>::first);
    if (found == entries.end()) {
      entries.emplace_back(entry.key(), entry.value());
    } else {
      found->second = entry.value();
    }
  }
  return entries;
}

// The values are dropped, so an id with a negative value is still listed, although
// `GetMaxRewardElements` doesn't count it.
std::vector<std::string> ReadIds(const RewardTable& table) {
  std::vector<std::string> ids;
  for (auto& [id, value] : Read(table)) ids.push_back(std::move(id));
  return ids;
}

void Append(const std::vector<std::string>& more, std::vector<std::string>* ids) {
  ids->insert(ids->end(), more.begin(), more.end());
}

/// Removes duplicates and empty ids.
std::vector<std::string> Distinct(const std::vector<std::string>& ids) {
  // Keeps the order of first appearance: b, a, b gives b, a.
  std::vector<std::string> distinct;
  for (const std::string& id : ids) {
    if (!id.empty() && std::ranges::find(distinct, id) == distinct.end()) distinct.push_back(id);
  }
  return distinct;
}

}  // namespace

// Takes addresses instead of copies, so `stored` must outlive this object and can't be a
// temporary.
Campaign::Campaign(const core::Campaign& stored)
    : kind_("campaign"), id_(stored.id()), asset_(&stored.sasset()), difficulties_(&stored.difficulties()) {}

Campaign::Campaign(const core::PveEvent& stored)
    : kind_("event"), id_(stored.id()), asset_(&stored.sasset()), difficulties_(&stored.difficulties()) {}

// The kind keeps equal ids apart: the text 'x' gives 'campaign_3_x' for campaign 3 and 'event_3_x'
// for event 3.
std::string Campaign::GetTerm(std::string_view text) const { return fmt::format("{}_{}_{}", kind_, id_, text); }

std::optional<Campaign> GetCampaign(const core::CampaignLibrary& library, int32_t id) {
  return Find(library.pvecampaigns(), id);
}

std::optional<Campaign> GetEventCampaign(const core::CampaignLibrary& library, int32_t id) {
  return Find(library.pveevents(), id);
}

// The type chooses the list to search, because nothing here keeps a campaign and an event from
// having the same id. Other types give an empty result.
std::optional<Campaign> GetPveCampaign(const core::CampaignLibrary& library, CampaignType type, int32_t id) {
  if (type == CampaignType::PVECampaign) return GetCampaign(library, id);
  if (type == CampaignType::PVEEventCampaign) return GetEventCampaign(library, id);
  return std::nullopt;
}

std::optional<CampaignIndex> IsPve(const core::CampaignLibrary& library, std::string_view uid) {
  return FindStep(library.pvecampaigns(), uid).first;
}

std::optional<CampaignIndex> IsPveEvent(const core::CampaignLibrary& library, std::string_view uid) {
  return FindStep(library.pveevents(), uid).first;
}

// The first arena has the index 0, so callers must test whether the optional is set, not whether
// the number is zero.
std::optional<int32_t> IsPvp(const core::CampaignLibrary& library, std::string_view uid) {
  return FindArenaBattle(library, uid).first;
}

const core::ZozizData* GetPveZoziz(const core::CampaignLibrary& library, std::string_view uid) {
  return FindStep(library.pvecampaigns(), uid).second;
}

const core::ZozizData* GetPveEventZoziz(const core::CampaignLibrary& library, std::string_view uid) {
  return FindStep(library.pveevents(), uid).second;
}

const core::ZozizData* GetPvpZoziz(const core::CampaignLibrary& library, std::string_view uid) {
  return FindArenaBattle(library, uid).second;
}

// If a uid is in several lists, PvE campaigns win over arenas, and arenas over events.
const core::ZozizData* GetZozizData(const core::CampaignLibrary& library, std::string_view uid) {
  if (const auto* zoziz = GetPveZoziz(library, uid)) return zoziz;
  if (const auto* zoziz = GetPvpZoziz(library, uid)) return zoziz;
  return GetPveEventZoziz(library, uid);
}

const core::CampaignZoziz* GetZoziz(const Campaign& campaign, int32_t difficulty, int32_t zoziz) {
  // Both indices are tested before use, since a repeated field doesn't answer an index out of
  // range with null.
  if (difficulty < 0 || difficulty >= campaign.Difficulties().size()) return nullptr;
  const auto& steps = campaign.Difficulties()[difficulty].sieges();
  return zoziz >= 0 && zoziz < steps.size() ? &steps[zoziz] : nullptr;
}

const core::CampaignZoziz* GetZoziz(const core::CampaignLibrary& library, int32_t campaignId, int32_t difficulty,
                                    int32_t zoziz) {
  // Searches the PvE campaigns only. A step of an event needs `GetEventCampaign` and the other
  // overload. The local `Campaign` may go away on return because the step belongs to the library.
  const std::optional<Campaign> campaign = GetCampaign(library, campaignId);
  return campaign ? GetZoziz(*campaign, difficulty, zoziz) : nullptr;
}

std::vector<const core::ZozizData*> GetSieges(const core::CampaignLibrary& library) {
  std::vector<const core::ZozizData*> sieges;
  const auto add = [&](const CampaignIndex&, const core::CampaignZoziz& step) {
    // A step without game data adds a null, so callers have to test each entry. In return, there
    // is one entry per step.
    sieges.push_back(step.has_gamedata() ? &step.gamedata() : nullptr);
    return false;
  };
  VisitSteps(library.pvecampaigns(), add);
  VisitSteps(library.pveevents(), add);
  for (const core::Arena& arena : library.pvparenas()) {
    for (const core::ZozizData& zoziz : arena.sieges()) sieges.push_back(&zoziz);
  }
  return sieges;
}

const std::string& GetZozizID(const core::ZozizData& zoziz, const std::string& variation) {
  if (variation.empty()) return zoziz.szozizid();
  const auto found = zoziz.szozizvariations().find(variation);
  // An unknown variation is an error and doesn't fall back to the base id.
  if (found == zoziz.szozizvariations().end()) {
    throw std::out_of_range(fmt::format("Zoziz variation '{}' not found.", variation));
  }
  return found->second;
}

std::string GetMatchingZozizVariation(const core::ZozizData& zoziz, const std::vector<std::string>& anyVariation) {
  // The order of `anyVariation` sets the priority, not the order of the map.
  for (const std::string& variation : anyVariation) {
    if (zoziz.szozizvariations().contains(variation)) return variation;
  }
  return "";
}

std::vector<std::string> GetKeyIds(const core::RewardData& rewards) { return ReadIds(rewards.srewardkeytable()); }

std::vector<std::string> GetUnitIds(const core::RewardData& rewards) { return ReadIds(rewards.srewardunittable()); }

// Counts kinds of reward, not single items, so the result is from 0 to 3. Keys and units share one
// place: two keys, a unit and soft currency up to 50 give 2.
int32_t GetMaxRewardElements(const core::RewardData& rewards) {
  const auto hasItems = [](const RewardTable& table) {
    // Goes through `Read` so that the last value of a repeated id decides: a=1 followed by a=-1 is
    // no item. A value of 0 is one.
    return std::ranges::any_of(Read(table), [](const auto& entry) { return entry.second >= 0; });
  };
  return (hasItems(rewards.srewardkeytable()) || hasItems(rewards.srewardunittable())) +
         (rewards.maxsoftcurrency() > 0) + (rewards.maxhardcurrency() > 0);
}

std::array<const core::RewardData*, 2> GetAllRewards(const core::CampaignZoziz& zoziz) {
  // Neither pointer is null, even if the step has no such rewards: protobuf then gives an empty
  // default message.
  return {&zoziz.firsttimerewards(), &zoziz.rewards()};
}

std::vector<const core::RewardData*> GetAllRewards(const Campaign& campaign) {
  std::vector<const core::RewardData*> all;
  for (const core::CampaignDifficulty& difficulty : campaign.Difficulties()) {
    for (const core::CampaignZoziz& zoziz : difficulty.sieges()) {
      for (const core::RewardData* rewards : GetAllRewards(zoziz)) all.push_back(rewards);
    }
  }
  return all;
}

std::vector<std::string> GetRewardKeyIds(const core::CampaignDifficulty& difficulty) {
  std::vector<std::string> ids;
  // Takes the first-time rewards only, while `GetUnlockableUnitIds` reads the repeatable ones as
  // well.
  for (const core::CampaignZoziz& zoziz : difficulty.sieges()) Append(GetKeyIds(zoziz.firsttimerewards()), &ids);
  return Distinct(ids);
}

std::vector<std::string> GetRewardKeyIds(const core::Arena& arena) { return Distinct(GetKeyIds(arena.rewards())); }

std::vector<std::string> GetUnlockableUnitIds(const Campaign& campaign) {
  std::vector<std::string> ids;
  for (const core::RewardData* rewards : GetAllRewards(campaign)) Append(GetUnitIds(*rewards), &ids);
  return Distinct(ids);
}

std::vector<std::string> GetUnlockableUnitIds(const core::Arena& arena) {
  return Distinct(GetUnitIds(arena.rewards()));
}

// Unlike `GetUnlockableUnitIds`, this keeps duplicates and empty ids, so a unit that three steps
// give is listed three times.
std::vector<std::string> GetUnlockUnits(const core::CampaignLibrary& library) {
  std::vector<std::string> ids;
  const auto add = [&](const CampaignIndex&, const core::CampaignZoziz& step) {
    for (const core::RewardData* rewards : GetAllRewards(step)) Append(GetUnitIds(*rewards), &ids);
    return false;
  };
  VisitSteps(library.pvecampaigns(), add);
  VisitSteps(library.pveevents(), add);
  for (const core::Arena& arena : library.pvparenas()) Append(GetUnitIds(arena.rewards()), &ids);
  return ids;
}

// Finds the lowest minimum above the current one, so the arenas needn't be sorted. With minima
// 1000, 0 and 500, the arena at 0 is followed by the one at 500, and the one at 1000 by null. Of
// several with the same minimum, the first in the list is taken.
const core::Arena* GetArenaAfter(const core::CampaignLibrary& library, const core::Arena& current) {
  const core::Arena* next = nullptr;
  for (const core::Arena& arena : library.pvparenas()) {
    if (arena.minimumplayerrating() <= current.minimumplayerrating()) continue;
    if (!next || arena.minimumplayerrating() < next->minimumplayerrating()) next = &arena;
  }
  return next;
}

std::string GetTitle(const core::Arena& arena) { return fmt::format("arena_{}_title", arena.id()); }

std::string GetDescription(const core::Arena& arena) { return fmt::format("arena_{}_description", arena.id()); }

std::string GetDifficultyName(int32_t difficulty) { return fmt::format("difficulty_{}_name", difficulty); }

const core::ScheduledEvent* GetScheduledEvent(const core::ScheduledEvents& events, std::string_view id) {
  const auto found = std::ranges::find(events.events(), id, &core::ScheduledEvent::id);
  return found == events.events().end() ? nullptr : &*found;
}

std::optional<std::chrono::sys_seconds> GetStartTime(const core::ScheduledEvent& event) {
  // Serves as a pattern: a '0' stands for any digit, and other characters must match exactly. Text
  // beyond its length isn't read.
  constexpr std::string_view form = "0000-00-00 00:00:00";
  std::array<int, 6> numbers{};
  size_t number = 0;
  if (event.start_datetime().size() < form.size()) return std::nullopt;
  for (size_t i = 0; i < form.size(); ++i) {
    const char c = event.start_datetime()[i];
    if (form[i] != '0') {
      if (c != form[i]) return std::nullopt;
      // The five separators move the index from 0 to 5 at most, which fits the six numbers.
      ++number;
    } else {
      if (c < '0' || c > '9') return std::nullopt;
      // Builds the number digit by digit: '59' gives 5, then 5 * 10 + 9 = 59.
      numbers[number] = numbers[number] * 10 + (c - '0');
    }
  }
  const auto [year, month, day, hour, minute, second] = numbers;
  const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                                         std::chrono::day(static_cast<unsigned>(day))};
  // `ok` refuses a month 13 or a 31st in a month of 30 days. Year 0 is valid for `chrono`, so it
  // needs its own test.
  if (!date.ok() || year == 0 || hour > 23 || minute > 59 || second > 59) return std::nullopt;
  // The text has no time zone and is taken as UTC, which `sys_days` counts in.
  return std::chrono::sys_days(date) + std::chrono::hours(hour) + std::chrono::minutes(minute) +
         std::chrono::seconds(second);
}

}  // namespace game
