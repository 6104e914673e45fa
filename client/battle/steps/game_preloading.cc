#include "client/battle/steps/game_preloading.h"

#include "base/log.h"
#include "client/battle/steps/battle_data_keys.h"
#include "client/battle/steps/replay_file.h"
#include "client/content/documents.h"
#include "client/content/resource_manager_service.h"
#include "client/player/campaigns/zoziz_data_key.h"
#include "client/player/data/player_data_service.h"
#include "client/units/portrait_atlas.h"
#include "engine/assets/codecs.h"
#include "engine/core/guard.h"
#include "master_data/campaigns.h"
#include "simulation/combat/damage_component.h"
#include "simulation/combat/projectile_component.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"
#include "simulation/sieges/zoziz.h"

namespace game {

void GamePreloading::Describe(Fields& fields) {
  fields.Add("matchReplayFile", matchReplayFile_);
  fields.Add("additionalResources", additionalResources_);
  fields.Add("loadProgressChanged", LoadProgressChanged);
  fields.Add("progressTextChanged", ProgressTextChanged);
  fields.Add("showProgressText", showProgressText_);
  fields.Add("portraitAtlasCreator", portraitAtlasCreator_);
}

Routine GamePreloading::Load() {
  LoadProgressChanged.Raise(0);
  ProgressTextChanged.Raise("");
  Log::Info("[GamePreloading] Unloading old assets");
  Routine step = UnloadAssets();
  co_await step;

  Log::Info("[GamePreloading] Populating asset-list");
  step = LoadFromMatchReplay();
  co_await step;
  const auto entities = GetDocument<EntityLibrary>();
  PopulateAssetList(*GetDocument<core::ZozizLibrary>(), *entities, *GetDocument<core::CampaignLibrary>());
  if (portraitAtlasCreator_) {
    Log::Info("[GamePreloading] Creating composite unit portraits");
    Start(portraitAtlasCreator_->CreatePortraitAtlas(entities));
  }
  for (const std::string& name : additionalResources_) AddAsset(name);

  Log::Info("[GamePreloading] Loading assets");
  step = LoadAssets();
  co_await step;
  while (portraitAtlasCreator_ && !portraitAtlasCreator_->IsDone()) co_await NextFrame();

  Log::Info("[GamePreloading] Unloading generated assets");
  step = UnloadAssets();
  co_await step;

  // The server refuses a win with other units or levels than it has.
  PlayerDataService& player = Services::Get<PlayerDataService>();
  player.SaveDirtyArmies();
  while (player.IsUpgrading() || !player.AreArmiesSaved()) co_await NextFrame();
  SendEvent("Loaded");
}

Routine GamePreloading::UnloadAssets() {
  const auto unloading = App::Current().GetAssets().UnloadUnused();
  while (!unloading->IsDone) co_await NextFrame();
}

Routine GamePreloading::LoadFromMatchReplay() {
  if (matchReplayFile_.empty()) co_return;
  Routine load = LoadReplay(matchReplayFile_,
                            [this](const dtos::validation::ValidateGame& replay) { recording_ = replay.match(); });
  co_await load;
}

void GamePreloading::PopulateAssetList(const core::ZozizLibrary& sieges, const EntityLibrary& entities,
                                       const core::CampaignLibrary& campaigns) {
  if (const core::Zoziz* map = FindMap(sieges, campaigns)) PreloadMap(*map, entities);
  // All weapons share the shots and explosions.
  for (const Entity* blueprint : entities) {
    const bool isShot = blueprint->HasComponent<ProjectileComponent>();
    if (isShot || blueprint->HasComponent<DamageComponent>()) AddAsset(GetGraphic(blueprint));
  }

  const auto preloadArmy = [&](const core::PlayableArmy& army) {
    for (const core::PlayableUnit& unit : army.units()) PreloadInventoryEntity(entities, unit.id());
  };
  if (dataChannel_->Has(PLAYERS.ID)) {
    for (const auto& player : dataChannel_->Get(PLAYERS)) preloadArmy(player->PlayerData().army());
  } else {
    const PlayerDataService& player = Services::Get<PlayerDataService>();
    for (const auto& army : player.Data().Armies()) preloadArmy(player.MakePlayableArmy(*army));
  }
  if (!recording_) return;
  for (const core::ZozizPlayer& player : recording_->players()) preloadArmy(player.army());
}

const core::Zoziz* GamePreloading::FindMap(const core::ZozizLibrary& sieges,
                                           const core::CampaignLibrary& campaigns) const {
  if (recording_) {
    const core::ZozizData* battle = GetZozizData(campaigns, recording_->zozizdataid());
    return battle ? GetZoziz(sieges, GetZozizID(*battle, recording_->zozizvariationid())) : nullptr;
  }
  // The id is what the match is built from, and some ways into a battle set nothing else.
  const core::ZozizData* battle = GetZozizData(campaigns, dataChannel_->Get(ZOZIZ_DATA_ID));
  if (!battle) battle = dataChannel_->Get(ZOZIZ_DATA).get();
  if (!battle) return nullptr;
  const std::vector<std::string>& tags = Services::Get<PlayerDataService>().Data().Tags();
  return GetZoziz(sieges, GetZozizID(*battle, GetMatchingZozizVariation(*battle, tags)));
}

void GamePreloading::PreloadMap(const core::Zoziz& map, const EntityLibrary& library) {
  EntitySet blueprints(library);
  for (const auto& entity : GetWorldZozizEntities(map, &blueprints)) {
    const std::string blueprint = GetBlueprint(entity.get()).value_or("");
    if (blueprint.empty() || library.Get(blueprint)) {
      AddAsset(GetGraphic(entity.get()));
      continue;
    }
    SetBlueprint(entity.get(), nullptr);  // or the look-up of its name would throw
    Log::Error("[GamePreloading] Entity ({0}) in siege ({1}) has a missing blueprint ({2}) is missing.",
               GetDebugName(entity.get()), map.name(), blueprint);
  }
}

void GamePreloading::PreloadInventoryEntity(const EntityLibrary& library, const std::string& entityId) {
  if (entityId.empty() || !preloadedEntities_.insert(entityId).second) return;
  const Entity* blueprint = library.Get(entityId);
  if (!blueprint) {
    return Log::Warning("[GamePreloading] Entity ({0}) in inventory is not found in the entity library", entityId);
  }
  AddAsset(GetGraphic(blueprint));
  AddAsset(GetPreviewGraphic(blueprint));
  for (const std::string& power : GetPowers(blueprint)) PreloadInventoryEntity(library, power);
}

void GamePreloading::AddAsset(const std::optional<std::string>& name) {
  if (name && !name->empty()) assetList_.insert(*name);
}

Routine GamePreloading::LoadAssets() {
  Log::Info("[GamePreloading] Loading {} assets", assetList_.size());
  // One at a time, three armies would take seconds, because each needs a frame or two.
  constexpr size_t ASSETS_AT_ONCE = 3;
  for (auto next = assetList_.begin(); next != assetList_.end();) {
    std::vector<std::pair<std::string, ResourceManagerService::Request<Ref<SceneObject>>>> batch;
    for (; next != assetList_.end() && batch.size() < ASSETS_AT_ONCE; ++next) {
      auto& [name, request] = batch.emplace_back(*next, nullptr);
      Guard(this, "loading " + name,
            [&] { request = Services::Get<ResourceManagerService>().LoadAsset<SceneObject>(name); });
    }
    const double start = Time().RealTime();
    co_await EndOfFrame();  // the assets of an open bundle would otherwise all come in one frame
    for (const auto& [name, request] : batch) {
      while (request && !request->IsFinished()) {
        if (Time().RealTime() - start > ASSET_LOAD_TIMEOUT) {
          Log::Error("[GamePreloading] Loading asset ({0}) timed out", name);
          break;
        }
        co_await EndOfFrame();  // assets arrive after this routine's turn in a frame
      }
      loadedAssets_.push_back(request ? request->GetAsset() : nullptr);
      LoadProgressChanged.Raise(static_cast<float>(loadedAssets_.size()) / static_cast<float>(assetList_.size()));
      if (showProgressText_) ProgressTextChanged.Raise(fmt::format("{0}/{1}", loadedAssets_.size(), assetList_.size()));
    }
  }
  co_await RealSeconds(0.5);
}

}  // namespace game
