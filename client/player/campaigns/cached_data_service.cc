#include "client/player/campaigns/cached_data_service.h"

#include <utility>

#include "client/content/documents.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"

namespace game {
namespace {

template <class Map, class Key>
const typename Map::mapped_type* FindCached(const Map& map, const Key& key) {
  const auto found = map.find(key);
  return found != map.end() ? &found->second : nullptr;
}

}  // namespace

UnitSources::UnitSources(const core::CampaignLibrary& campaigns, std::shared_ptr<const EntityLibrary> blueprints)
    : entityLibrary_(std::move(blueprints)) {
  const auto addPve = [this](CampaignType type, const Campaign& campaign) {
    int32_t zozizCount = 0;
    for (const core::CampaignDifficulty& difficulty : campaign.Difficulties()) zozizCount += difficulty.sieges_size();
    AddCampaign({type, campaign.Id()}, GetUnlockableUnitIds(campaign), zozizCount);
  };
  for (const core::Campaign& story : campaigns.pvecampaigns()) addPve(CampaignType::PVECampaign, Campaign(story));
  for (const core::Arena& arena : campaigns.pvparenas()) {
    AddCampaign({CampaignType::PVPArena, arena.id()}, GetUnlockableUnitIds(arena), arena.sieges_size());
  }
  for (const core::PveEvent& event : campaigns.pveevents()) addPve(CampaignType::PVEEventCampaign, Campaign(event));
}

void UnitSources::AddCampaign(UnlockLocation location, const std::vector<std::string>& unitIds, int32_t zozizCount) {
  CampaignTypeData& type = cachedCampaignData_[location.Type];
  CachedCampaignData campaign = {type.HousesSoFar, {}};
  for (const std::string& unitId : unitIds) {
    const Entity* unit = entityLibrary_->Get(unitId);
    cachedUnitUnlockLocations_.try_emplace(unitId, location);
    cachedUnitsForHouse_[GetHouse(unit)].insert(unitId);
    campaign.HousesAwarded.insert(GetHouse(unit));
    if (unit) campaign.UnitsUnlocked.push_back(unit);
  }
  if (location.Type != CampaignType::PVEEventCampaign) type.HousesSoFar = campaign.HousesAwarded;
  type.Campaigns[location.CampaignId] = std::move(campaign);
  ++type.CampaignCount;
  type.ZozizCount += zozizCount;
}

std::optional<UnlockLocation> UnitSources::GetUnitUnlockLocation(std::string_view unitId) const {
  const UnlockLocation* location = FindCached(cachedUnitUnlockLocations_, unitId);
  return location ? std::optional(*location) : std::nullopt;
}

int32_t UnitSources::GetCampaignCount(CampaignType type) const {
  const CampaignTypeData* data = FindCached(cachedCampaignData_, type);
  return data ? data->CampaignCount : 0;
}

int32_t UnitSources::GetZozizCount(CampaignType type) const {
  const CampaignTypeData* data = FindCached(cachedCampaignData_, type);
  return data ? data->ZozizCount : 0;
}

const UnitSources::CachedCampaignData* UnitSources::FindCampaign(CampaignType type, int32_t campaignId) const {
  const CampaignTypeData* data = FindCached(cachedCampaignData_, type);
  return data ? FindCached(data->Campaigns, campaignId) : nullptr;
}

const std::set<core::House>* UnitSources::GetHousesAwarded(CampaignType type, int32_t campaignId) const {
  const CachedCampaignData* campaign = FindCampaign(type, campaignId);
  return campaign ? &campaign->HousesAwarded : nullptr;
}

const std::vector<const Entity*>* UnitSources::GetUnitsUnlocked(CampaignType type, int32_t campaignId) const {
  const CachedCampaignData* campaign = FindCampaign(type, campaignId);
  return campaign ? &campaign->UnitsUnlocked : nullptr;
}

const std::set<std::string>* UnitSources::GetUnitIdsForHouse(core::House house) const {
  return FindCached(cachedUnitsForHouse_, house);
}

core::House UnitSources::GetHouseForUnitId(const std::string& unitId) const {
  for (const auto& [house, unitIds] : cachedUnitsForHouse_) {
    if (unitIds.contains(unitId)) return house;
  }
  return core::NoHouse;
}

CachedDataService::CachedDataService()
    : UnitSources(*GetDocument<core::CampaignLibrary>(), GetDocument<EntityLibrary>()) {}

}  // namespace game
