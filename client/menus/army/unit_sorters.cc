#include "client/menus/army/unit_sorters.h"

#include <algorithm>
#include <array>
#include <limits>

#include "client/player/campaigns/cached_data_service.h"
#include "client/player/data/player_data_service.h"
#include "client/player/leagues/league_service.h"
#include "protocol/armies.h"
#include "protocol/campaign_progress.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/units/houses.h"

namespace game {
namespace {

std::optional<UnlockLocation> GetLocation(const Entity& unit) {
  return Services::Get<CachedDataService>().GetUnitUnlockLocation(unit.UID());
}

/// The value's place in the list, or -1.
template <class T, size_t COUNT>
int FindPlace(const std::array<T, COUNT>& order, const T& value) {
  const auto found = std::ranges::find(order, value);
  return found == order.end() ? -1 : static_cast<int>(found - order.begin());
}

int BreakTie(const Ref<UnitSorter>& sorter, const Shared<Entity>& a, const Shared<Entity>& b) {
  return sorter ? sorter->Compare(a, b) : 0;
}

}  // namespace

void SortByCondition::DescribeTieBreakers(Fields& fields, const char* bothTrue, const char* bothFalse) {
  UnitSorter::Describe(fields);
  fields.Add(bothTrue, bothTrue_);
  fields.Add(bothFalse, bothFalse_);
}

int SortByCondition::CompareElements(const Shared<Entity>& a, const Shared<Entity>& b) const {
  const std::optional<bool> first = IsTrueFor(*a), second = IsTrueFor(*b);
  if (!first || !second) return 0;
  if (*first != *second) return *first ? -1 : 1;
  return BreakTie(*first ? bothTrue_ : bothFalse_, a, b);
}

void SortByNumber::DescribeTieBreaker(Fields& fields, const char* name) {
  UnitSorter::Describe(fields);
  fields.Add(name, same_);
}

int SortByNumber::CompareElements(const Shared<Entity>& a, const Shared<Entity>& b) const {
  constexpr int LAST = std::numeric_limits<int>::max();
  const int order = CompareValues(GetNumber(*a).value_or(LAST), GetNumber(*b).value_or(LAST));
  return order != 0 ? order : BreakTie(same_, a, b);
}

void SortByOwned::Describe(Fields& fields) { DescribeTieBreakers(fields, "bothOwned", "bothNotOwned"); }

std::optional<bool> SortByOwned::IsTrueFor(const Entity& unit) const {
  return Services::Get<PlayerDataService>().Data().GetUnit(unit.UID()) != nullptr;
}

void SortByNotAssigned::Describe(Fields& fields) { DescribeTieBreakers(fields, "bothAssigned", "bothNotAssigned"); }

std::optional<bool> SortByNotAssigned::IsTrueFor(const Entity& unit) const { return GetLocation(unit).has_value(); }

void SortByNotFound::Describe(Fields& fields) { DescribeTieBreakers(fields, "bothFound", "bothNotFound"); }

std::optional<bool> SortByNotFound::IsTrueFor(const Entity& unit) const {
  const std::optional<UnlockLocation> location = GetLocation(unit);
  if (!location) return std::nullopt;
  if (location->Type == CampaignType::PVECampaign) {
    const LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
    return location->CampaignId <= GetHighestUnlockedCampaignId(player.CampaignProgress());
  }
  const Shared<core::Arena>& arena = Services::Get<LeagueService>().CurrentArena();
  return location->Type == CampaignType::PVPArena && arena && location->CampaignId < arena->id();
}

void SortByUnlockLevel::Describe(Fields& fields) { DescribeTieBreaker(fields, "sameUnlockLevel"); }

std::optional<int> SortByUnlockLevel::GetNumber(const Entity& unit) const {
  const std::optional<UnlockLocation> location = GetLocation(unit);
  return location ? std::optional(location->CampaignId) : std::nullopt;
}

void SortByGameMode::Describe(Fields& fields) { DescribeTieBreaker(fields, "sameGameMode"); }

std::optional<int> SortByGameMode::GetNumber(const Entity& unit) const {
  static constexpr std::array ORDER{CampaignType::PVECampaign, CampaignType::PVPArena, CampaignType::PVEEventCampaign};
  const std::optional<UnlockLocation> location = GetLocation(unit);
  return location ? std::optional(FindPlace(ORDER, location->Type)) : std::nullopt;
}

void SortByHouse::Describe(Fields& fields) { DescribeTieBreaker(fields, "sameHouse"); }

std::optional<int> SortByHouse::GetNumber(const Entity& unit) const {
  static constexpr std::array ORDER{core::Will, core::Entropy, core::Rage, core::Spirit};
  return FindPlace(ORDER, GetHouse(&unit));
}

void SortByUnitCategory::Describe(Fields& fields) { DescribeTieBreaker(fields, "sameCategory"); }

std::optional<int> SortByUnitCategory::GetNumber(const Entity& unit) const {
  static constexpr std::array ORDER{dtos::inventory::HERO, dtos::inventory::SQUAD, dtos::inventory::CONSTRUCT,
                                    dtos::inventory::SIEGEENGINE};
  return FindPlace(ORDER, GetUnitCategory(&unit));
}

int SortByUID::CompareElements(const Shared<Entity>& a, const Shared<Entity>& b) const {
  return CompareValues(a->UID(), b->UID());
}

}  // namespace game
