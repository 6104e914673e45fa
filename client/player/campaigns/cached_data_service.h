#pragma once

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "client/player/units/unlock_location.h"
#include "engine/core/object.h"
#include "schemas/units.pb.h"

namespace game {

class Entity;
class EntityLibrary;

/// Tables of where units come from, so that screens needn't walk the campaigns. A look-up that finds nothing gives
/// null, 0 or `NoHouse`.
class UnitSources {
 public:
  UnitSources(const core::CampaignLibrary& campaigns, std::shared_ptr<const EntityLibrary> blueprints);

  /// The first story campaign that awards the unit, or else the first arena, or else the first event.
  std::optional<UnlockLocation> GetUnitUnlockLocation(std::string_view unitId) const;

  int32_t GetCampaignCount(CampaignType type) const;
  /// The sieges of all campaigns of the type, in all difficulties.
  int32_t GetZozizCount(CampaignType type) const;

  /// For a story campaign or an arena, this includes the houses of those before it.
  const std::set<core::House>* GetHousesAwarded(CampaignType type, int32_t campaignId) const;
  const std::vector<const Entity*>* GetUnitsUnlocked(CampaignType type, int32_t campaignId) const;

  // These know only the units that something awards.
  const std::set<std::string>* GetUnitIdsForHouse(core::House house) const;
  core::House GetHouseForUnitId(const std::string& unitId) const;

 private:
  struct CachedCampaignData {
    std::set<core::House> HousesAwarded;
    std::vector<const Entity*> UnitsUnlocked;
  };
  struct CampaignTypeData {
    std::map<int32_t, CachedCampaignData> Campaigns;
    int32_t CampaignCount = 0;
    int32_t ZozizCount = 0;
    std::set<core::House> HousesSoFar;
  };

  void AddCampaign(UnlockLocation location, const std::vector<std::string>& unitIds, int32_t zozizCount);
  const CachedCampaignData* FindCampaign(CampaignType type, int32_t campaignId) const;

  std::shared_ptr<const EntityLibrary> entityLibrary_;
  std::map<std::string, UnlockLocation, std::less<>> cachedUnitUnlockLocations_;
  std::map<CampaignType, CampaignTypeData> cachedCampaignData_;
  std::map<core::House, std::set<std::string>> cachedUnitsForHouse_;
};

/// The tables for the game data.
class CachedDataService final : public Object, public UnitSources {
 public:
  CachedDataService();
};

}  // namespace game
