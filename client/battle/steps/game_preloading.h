#pragma once

#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "client/flow/screen_parts.h"
#include "engine/assets/wired_event.h"
#include "engine/scene/scene_component.h"
#include "schemas/match_validation.pb.h"

namespace game {

class EntityLibrary;
class PortraitAtlasCreator;

namespace core {
class CampaignLibrary;
class Zoziz;
class ZozizLibrary;
}  // namespace core

/// On a battle's loading screen: loads the graphics of the map and of the players' armies, and then sends "Loaded".
/// They stay in memory until unused assets are unloaded after this component is gone.
///
///     GamePreloading:
///       additionalResources: [effects/dust.yaml]
///       loadProgressChanged: [Bar.SetFillAmount]   # from 0 to 1
///       progressTextChanged: [Count.SetText]       # "3/12"
///       showProgressText: true
///       portraitAtlasCreator: Portraits
///       matchReplayFile: intro.json            # loads for this record instead of the flow's siege
class GamePreloading final : public SceneComponent, public IEventSender, public IDataInteractor {
 public:
  /// For each asset, in real seconds.
  static constexpr double ASSET_LOAD_TIMEOUT = 10;

  void Describe(Fields& fields) override;

  /// The names of all that it loads, once it has worked them out.
  const std::set<std::string>& AssetList() const { return assetList_; }

  WiredEvent<float> LoadProgressChanged;
  WiredEvent<std::string> ProgressTextChanged;

 private:
  void OnStart() override { Start(Load()); }

  Routine Load();
  Routine UnloadAssets();
  Routine LoadFromMatchReplay();
  Routine LoadAssets();
  void PopulateAssetList(const core::ZozizLibrary& sieges, const EntityLibrary& entities,
                         const core::CampaignLibrary& campaigns);
  const core::Zoziz* FindMap(const core::ZozizLibrary& sieges, const core::CampaignLibrary& campaigns) const;
  void PreloadMap(const core::Zoziz& map, const EntityLibrary& library);
  void PreloadInventoryEntity(const EntityLibrary& library, const std::string& entityId);
  void AddAsset(const std::optional<std::string>& name);

  std::string matchReplayFile_;
  std::vector<std::string> additionalResources_;
  bool showProgressText_ = false;
  Ref<PortraitAtlasCreator> portraitAtlasCreator_;

  std::optional<dtos::validation::MatchRecord> recording_;
  std::set<std::string> preloadedEntities_;
  std::set<std::string> assetList_;
  std::vector<Ref<SceneObject>> loadedAssets_;
};

}  // namespace game
