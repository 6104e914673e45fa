#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "client/connection/server_request.h"
#include "client/player/data/local_player_data.h"
#include "engine/app/services.h"

namespace dtos::account {
class NameChanged;
}

namespace game {

class Campaign;
class EntityLibrary;
class MainConnection;
class NetworkMessage;
class ResourceManagerService;

namespace core {
class GameConfig;
}

/// Owns the player's state. It applies what the game server pushes, sends the player's own changes, and keeps the
/// stored half on the device. No request waits for an answer: the server's next messages show the result.
class PlayerDataService final : public Object, public IInitializationService, public IDisposable {
 public:
  static constexpr int32_t REQUIRED_CAMPAIGN_UNLOCK_INDEX_FOR_PVE = 1;
  static constexpr int32_t REQUIRED_CAMPAIGN_UNLOCK_INDEX_FOR_EVENTS = 2;

  PlayerDataService(MainConnection& connection, ResourceManagerService& resources);

  LocalPlayerData& Data() const { return *data_; }
  /// The game server that `Data` belongs to, and under whose name it is saved.
  const std::string& PlayerServer() const { return playerServer_; }
  /// Whether the game data is loaded and all that the server pushes after a login has arrived.
  bool IsInitialized() const override { return isInitialized_; }
  /// Null until the game data is loaded.
  const EntityLibrary* Blueprints() const { return entityLibrary_.get(); }

  Signal<> Initialized;
  Signal<const Shared<dtos::inventory::WalletBalance>&> WalletBalanceChanged;
  Signal<const Shared<dtos::inventory::CampaignProgress>&> CampaignProgressChanged;
  Signal<const Shared<dtos::account::ClientData>&> ClientDataChanged;
  Signal<const std::string&> UserNameChanged;

  // ---- The account

  const std::string& PlayerID() const { return data_->PlayerID(); }
  bool IsDefaultPlayer() const;
  bool IsDebugUser() const { return data_->IsDebugUser(); }
  /// Ignores case.
  bool HasTag(std::string_view tag) const;
  /// Whether there is no token, but protected storage can't be read and may hold one. Don't register then.
  bool IsTokenUnreadable() const;

  /// Writes the stored half and the token to the disk, if they have changed.
  void SaveLocalPlayerData();
  /// Replaces `Data` with the stored state of the current server, and waits for the server's pushes again.
  void Invalidate();
  /// Forgets the account, and starts over with the default state.
  void ResetPlayerData();
  /// Replaces the account with another one. The caller then restarts the client.
  void ResetPlayerTo(std::string accountToken);
  /// The player's wish for another name. It outlives the popup, because asking twice would use up two changes.
  ServerRequest Rename;

  // ---- What the player may enter

  bool IsPveUnlocked() const;
  bool IsPvpUnlocked() const;
  bool IsEventsUnlocked() const;
  bool CanAccessPve() const { return IsPveUnlocked() && data_->HasArmyWithUnits(); }
  bool CanAccessPvp() const { return IsPvpUnlocked() && data_->HasCompleteArmy(); }
  bool CanAccessEvents() const { return IsEventsUnlocked() && data_->HasArmyWithUnits(); }

  // ---- Armies and units

  std::shared_ptr<PlayerArmy> ActiveArmy() const { return data_->ActiveArmy(); }
  void SetActiveArmy(const PlayerArmy* army);
  /// Its units at the levels that the player has.
  core::PlayableArmy MakePlayableArmy(const Army& army) const;
  /// Sends the armies that were changed.
  void SaveDirtyArmies();
  void MarkUnitUsed(const std::string& unitID);
  void SetUnitReadLoreChapters(const dtos::inventory::Unit* unit, int32_t readChapters);
  /// Asks for the next level or rank of a unit that the player owns, unless such a request is pending.
  void UpgradeUnit(const Entity* unitEntity);

  // The numbers on the menu's badges.
  int32_t GetUnitsOfInterestCount() const;
  int32_t GetKeysOfInterestCount() const;

  // ---- Campaigns and stories

  void SetOnGoingCampaign(int32_t id, int32_t difficulty);
  void SetOnGoingEventCampaign(const std::string& instanceId, int32_t campaignId, int32_t difficulty);
  void MarkCampaignEntered(int32_t campaignIndex);
  bool HasShownCampaignRewards(int32_t campaignIndex) const;
  void MarkCampaignRewardsShown(int32_t campaignIndex);
  /// Ask the server to start a difficulty again.
  void ResetCampaignProgress(const Campaign& campaign, int32_t difficultyIndex);
  void ResetEventProgress(const Campaign& campaign, int32_t difficultyIndex);
  bool IsStoryRead(std::string_view storyId) const;
  void MarkStoryRead(const std::string& storyId);

  // ---- Local notifications that are scheduled and weren't handled yet

  bool HasPendingNotification(std::string_view id) const;
  void AddPendingNotification(const std::string& id);
  void RemovePendingNotification(std::string_view id);

  void Dispose() override;

 private:
  void Load();
  void ReplaceData(client::LocalPlayerData stored);
  void CheckInitialized();

  void OnInventoryMessage(const NetworkMessage& message);
  void OnArmies(dtos::inventory::Armies armies);
  void OnCampaignProgress(const dtos::inventory::CampaignProgress& progress);
  void OnClientData(dtos::account::ClientData clientData);
  void OnNameChanged(const dtos::account::NameChanged& changed);
  void OnTagsChanged();
  void OnGoingCampaignUpdated();
  void OnGoingEventUpdated();

  void CheckNewCampaigns(const dtos::inventory::CampaignProgress& newProgress);
  void MarkUnitsUsed(const std::vector<std::string>& unitIds);
  void SetClientData(const std::string& key, const google::protobuf::Message& value);
  void DeleteClientData(const std::string& key);

  Ref<MainConnection> networkConnection_;
  std::map<std::string, Owned<ServerRequest>> upgrades_;  // the latest of each unit
  Shared<EntityLibrary> entityLibrary_;
  Shared<core::GameConfig> gameConfig_;
  Owned<LocalPlayerData> data_;
  std::string playerServer_;
  std::set<int> receivedKinds_;
  bool isInitialized_ = false;
};

}  // namespace game
