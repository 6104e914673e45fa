#include "client/player/data/player_data_service.h"

#include <strings.h>

#include <algorithm>
#include <iterator>
#include <stdexcept>
#include <utility>

#include "base/log.h"
#include "client/connection/main_connection.h"
#include "client/content/resource_manager_service.h"
#include "client/player/campaigns/campaign_progress_utils.h"
#include "client/player/campaigns/new_campaigns.h"
#include "client/player/data/player_data_store.h"
#include "client/player/data/unacknowledged_changes.h"
#include "client/player/units/unit_lookups.h"
#include "master_data/campaigns.h"
#include "protocol/countdowns.h"
#include "schemas/configuration.pb.h"
#include "schemas/protocol/account.pb.h"
#include "simulation/entities/any_utils.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"

namespace game {
namespace {

/// The server pushes all of these after every login.
constexpr msgtypes::MsgType INVENTORY_KINDS[] = {
    msgtypes::EventProgress, msgtypes::CampaignProgress, msgtypes::WalletBalance, msgtypes::Units,
    msgtypes::Armies,        msgtypes::Forges,           msgtypes::ClientData,    msgtypes::ProgressKeys};

template <class Reset>
Reset MakeReset(const Campaign& campaign, int32_t difficultyIndex) {
  Reset reset;
  reset.set_zozizid(campaign.Difficulties().at(difficultyIndex).sieges().at(0).gamedata().uid());
  return reset;
}

template <class Upgrade>
Upgrade MakeUpgrade(const std::string& unitId) {
  Upgrade upgrade;
  upgrade.set_unit_id(unitId);
  return upgrade;
}

}  // namespace

PlayerDataService::PlayerDataService(MainConnection& connection, ResourceManagerService& resources)
    : Rename(connection), networkConnection_(&connection) {
  Load();
  connection.Subscribe<&PlayerDataService::OnNameChanged>(msgtypes::NameChanged, this);
  for (const msgtypes::MsgType kind : INVENTORY_KINDS) {
    connection.Subscribe<&PlayerDataService::OnInventoryMessage>(kind, this);
  }
  resources.LoadBlueprints()->Finished(this, [this](const auto& blueprints) {
    entityLibrary_ = blueprints;
    CheckInitialized();
  });
  resources.LoadConfiguration<core::GameConfig>()->Finished(this, [this](const auto& config) {
    gameConfig_ = config;
    CheckInitialized();
  });
}

void PlayerDataService::Dispose() {
  data_->OnGoingCampaignUpdated.UnsubscribeAll(this);
  data_->OnGoingEventUpdated.UnsubscribeAll(this);
}

// ---- Loading and saving

void PlayerDataService::Load() {
  playerServer_ = networkConnection_->Server();
  ReplaceData(LoadPlayerData(playerServer_));
}

void PlayerDataService::ReplaceData(client::LocalPlayerData stored) {
  isInitialized_ = false;
  receivedKinds_.clear();
  data_ = MakeOwned<LocalPlayerData>(std::move(stored));
  data_->OnGoingCampaignUpdated.Subscribe<&PlayerDataService::OnGoingCampaignUpdated>(this);
  data_->OnGoingEventUpdated.Subscribe<&PlayerDataService::OnGoingEventUpdated>(this);
  data_->TagsChanged.Subscribe<&PlayerDataService::OnTagsChanged>(this);
  OnTagsChanged();
}

// Not under the connection's current server: it may be trying another one, whose account would be overwritten.
void PlayerDataService::SaveLocalPlayerData() {
  if (!playerServer_.empty()) SavePlayerData(playerServer_, data_->Stored());
}

void PlayerDataService::Invalidate() { Load(); }

void PlayerDataService::ResetPlayerData() {
  DeletePlayerData(playerServer_);
  Invalidate();
}

void PlayerDataService::ResetPlayerTo(std::string accountToken) {
  ReplaceData({});
  data_->SetAuthToken(std::move(accountToken));
  SaveLocalPlayerData();
}

bool PlayerDataService::IsTokenUnreadable() const {
  return data_->AuthToken().empty() && App::Current().GetDevice().Credentials().Origin() == StoreOrigin::Unreadable;
}

// ---- What the server sends

void PlayerDataService::OnInventoryMessage(const NetworkMessage& message) {
  namespace inventory = dtos::inventory;
  switch (message.msgType) {
    case msgtypes::WalletBalance:
      data_->UpdateWallet(message.As<inventory::WalletBalance>());
      WalletBalanceChanged.Raise(data_->Wallet());
      break;
    case msgtypes::Units:
      data_->UpdateUnits(message.As<inventory::Units>());
      break;
    case msgtypes::Armies:
      OnArmies(message.As<inventory::Armies>());
      break;
    case msgtypes::Forges:
      data_->UpdateForges(message.As<inventory::Forges>(), message.msgReceived);
      break;
    case msgtypes::ProgressKeys:
      data_->UpdateBonusKeys(message.As<inventory::ProgressKeys>(), message.msgReceived);
      break;
    case msgtypes::CampaignProgress:
      OnCampaignProgress(message.As<inventory::CampaignProgress>());
      break;
    case msgtypes::EventProgress:
      data_->NewEventProgressReceived(EventProgress({message.As<inventory::EventProgress>(), message.msgReceived}));
      SaveLocalPlayerData();
      break;
    case msgtypes::ClientData:
      OnClientData(message.As<dtos::account::ClientData>());
      break;
    default:
      return;
  }
  receivedKinds_.insert(message.msgType);
  CheckInitialized();
}

void PlayerDataService::CheckInitialized() {
  if (isInitialized_ || !entityLibrary_ || !gameConfig_ || receivedKinds_.size() < std::size(INVENTORY_KINDS)) return;
  isInitialized_ = true;
  Initialized.Raise();
}

void PlayerDataService::OnArmies(dtos::inventory::Armies armies) {
  ApplyUnacknowledgedChanges(*networkConnection_, armies);
  data_->UpdateArmies(armies);
  std::vector<std::string> unitIds;
  for (const std::shared_ptr<PlayerArmy>& army : data_->Armies()) {
    std::ranges::copy(army->UnitIds(), std::back_inserter(unitIds));
    for (size_t index = 0; index < army->Slots().size(); ++index) {
      army->UnitEquipped(index).UnsubscribeAll(this);  // the army may be one that stayed
      army->UnitEquipped(index).Subscribe(this, [this, slot = &army->Slots()[index]] {
        if (slot->IsOccupied()) MarkUnitUsed(slot->UnitId());
      });
    }
  }
  MarkUnitsUsed(unitIds);
}

void PlayerDataService::OnCampaignProgress(const dtos::inventory::CampaignProgress& progress) {
  CheckNewCampaigns(progress);
  data_->NewCampaignProgressReceived(progress);
  CampaignProgressChanged.Raise(data_->CampaignProgress());
  SaveLocalPlayerData();
}

void PlayerDataService::CheckNewCampaigns(const dtos::inventory::CampaignProgress& newProgress) {
  if (!data_->CampaignProgress()) return;
  UpdateNewCampaigns(*data_->Stored().mutable_newcampaignindicators(), *data_->CampaignProgress(), newProgress);
  SetClientData(LocalPlayerData::CLIENT_DATA_NEW_INDICATORS_KEY, data_->NewCampaignIndicators());
}

void PlayerDataService::OnClientData(dtos::account::ClientData clientData) {
  ApplyUnacknowledgedChanges(*networkConnection_, clientData);
  data_->UpdateClientData(std::move(clientData));
  ClientDataChanged.Raise(data_->ClientData());
}

void PlayerDataService::OnNameChanged(const dtos::account::NameChanged& changed) {
  data_->UserName = changed.name();
  data_->TimesUserNameChanged = changed.timesnamechanged();
  Log::Info("[PlayerDataService] user name changed to:{}", changed.name());
  UserNameChanged.Raise(changed.name());
}

// ---- The account

void PlayerDataService::OnTagsChanged() { App::Current().Global<AssetPreferences>().Tags = data_->Tags(); }

bool PlayerDataService::IsDefaultPlayer() const { return PlayerID() == DEFAULT_PLAYER_ID; }

bool PlayerDataService::HasTag(std::string_view tag) const {
  return std::ranges::any_of(data_->Tags(), [&](const std::string& held) {
    return held.size() == tag.size() && strncasecmp(held.data(), tag.data(), tag.size()) == 0;
  });
}

bool PlayerDataService::IsPveUnlocked() const {
  return GetHighestUnlockedCampaignId(data_->CampaignProgress().get()) >= REQUIRED_CAMPAIGN_UNLOCK_INDEX_FOR_PVE;
}

bool PlayerDataService::IsPvpUnlocked() const {
  return GetHighestUnlockedCampaignId(data_->CampaignProgress().get()) >= REQUIRED_CAMPAIGN_UNLOCK_INDEX_FOR_PVP;
}

bool PlayerDataService::IsEventsUnlocked() const {
  return GetHighestUnlockedCampaignId(data_->CampaignProgress().get()) >= REQUIRED_CAMPAIGN_UNLOCK_INDEX_FOR_EVENTS;
}

// ---- Armies and units

void PlayerDataService::SetActiveArmy(const PlayerArmy* army) {
  const std::string previous = data_->ActiveArmyID();
  data_->SetActiveArmy(army);
  if (data_->ActiveArmyID() != previous) SaveLocalPlayerData();
}

core::PlayableArmy PlayerDataService::MakePlayableArmy(const Army& army) const {
  return game::MakePlayableArmy(army.Stored(), [this](const std::string& unitId) {
    const Shared<dtos::inventory::Unit> unit = data_->GetUnit(unitId);
    return unit ? unit->level() : 1;
  });
}

void PlayerDataService::SaveDirtyArmies() {
  for (const std::shared_ptr<PlayerArmy>& army : data_->Armies()) {
    if (!std::exchange(army->IsDirty, false)) continue;
    dtos::inventory::ArmyUpdate update;
    *update.mutable_army() = army->Stored();
    networkConnection_->SendMsg(msgtypes::ArmyUpdate, std::move(update));
  }
}

void PlayerDataService::MarkUnitUsed(const std::string& unitID) { MarkUnitsUsed({unitID}); }

void PlayerDataService::MarkUnitsUsed(const std::vector<std::string>& unitIds) {
  const int usedBefore = data_->Stored().usedunits_size();
  for (const std::string& id : unitIds) {
    if (data_->IsNewUnit(id)) data_->Stored().add_usedunits(id);
  }
  if (data_->Stored().usedunits_size() > usedBefore) SaveLocalPlayerData();
}

void PlayerDataService::SetUnitReadLoreChapters(const dtos::inventory::Unit* unit, int32_t readChapters) {
  if (!unit) return;
  auto& records = *data_->Stored().mutable_loreread();
  const auto found = std::ranges::find(records, unit->id(), &client::UnitLoreRead::unitid);
  const bool isNew = found == records.end();
  client::UnitLoreRead& record = isNew ? *records.Add() : *found;
  const bool hasGrown = readChapters > record.readchapters();
  record.set_unitid(unit->id());
  record.set_readchapters(readChapters);
  if (isNew || hasGrown) SaveLocalPlayerData();
}

void PlayerDataService::UpgradeUnit(const Entity* unitEntity) {
  const std::string& id = unitEntity->UID();
  const Shared<dtos::inventory::Unit> unit = data_->GetUnit(id);
  if (!unit) throw std::invalid_argument("[PlayerDataService] The player has no unit " + id);
  if (!data_->PendingUnitUpgradesById.try_emplace(id, unit->level()).second) return;
  Owned<ServerRequest>& upgrade = upgrades_[id] = MakeOwned<ServerRequest>(*networkConnection_);
  // One that brought no new level is over as well.
  upgrade->Answered.Subscribe(this, [this, id] { data_->PendingUnitUpgradesById.erase(id); });
  if (RequiresRankUp(unitEntity)) {
    upgrade->Ask(msgtypes::UnitRankUp, MakeUpgrade<dtos::inventory::UnitRankUp>(id));
  } else {
    upgrade->Ask(msgtypes::UnitLevelUp, MakeUpgrade<dtos::inventory::UnitLevelUp>(id));
  }
}

int32_t PlayerDataService::GetUnitsOfInterestCount() const {
  if (!entityLibrary_ || !gameConfig_) return 0;
  return static_cast<int32_t>(std::ranges::count_if(data_->Units(), [this](const auto& unit) {
    const Entity* blueprint = entityLibrary_->Get(unit->id());
    return blueprint && !IsCatalyst(blueprint) &&
           (data_->IsNewUnit(unit->id()) || IsUpgradeAvailable(blueprint, gameConfig_->unitupgrades()));
  }));
}

int32_t PlayerDataService::GetKeysOfInterestCount() const {
  const UtcTime now = Time().UtcNow();
  // Only one forge of each type can work at a time.
  const auto isBusy = [&](dtos::inventory::ForgeType type) {
    return std::ranges::any_of(
        data_->Forges(), [&](const auto& forge) { return forge->Message.type() == type && IsCrafting(*forge, now); });
  };
  const auto keys = std::ranges::count_if(data_->Forges(), [&](const auto& forge) {
    const dtos::inventory::ForgeType type = forge->Message.type();
    return type != dtos::inventory::Free &&
           (IsReadyToUse(*forge, now) || (IsReadyToCraft(forge->Message) && !isBusy(type)));
  });
  const auto bonusKeys = std::ranges::count_if(
      data_->BonusKeys(), [](const auto& key) { return key->Message.score() >= key->Message.maxscore(); });
  return static_cast<int32_t>(keys + bonusKeys);
}

// ---- Campaigns and stories

void PlayerDataService::SetOnGoingCampaign(int32_t id, int32_t difficulty) {
  client::OnGoingCampaign campaign;
  campaign.set_id(id);
  campaign.set_difficulty(difficulty);
  data_->SetOnGoingCampaign(campaign);
  SaveLocalPlayerData();
}

void PlayerDataService::SetOnGoingEventCampaign(const std::string& instanceId, int32_t campaignId, int32_t difficulty) {
  client::OnGoingEvent event;
  event.set_instanceid(instanceId);
  event.set_campaignid(campaignId);
  event.set_difficulty(difficulty);
  data_->SetOnGoingEvent(event);
  SaveLocalPlayerData();
}

void PlayerDataService::OnGoingCampaignUpdated() {
  const char* key = LocalPlayerData::CLIENT_DATA_ONGOING_CAMPAIGN;
  data_->OnGoingCampaign() ? SetClientData(key, *data_->OnGoingCampaign()) : DeleteClientData(key);
}

void PlayerDataService::OnGoingEventUpdated() {
  const char* key = LocalPlayerData::CLIENT_DATA_ONGOING_EVENT;
  data_->OnGoingEvent() ? SetClientData(key, *data_->OnGoingEvent()) : DeleteClientData(key);
}

void PlayerDataService::MarkCampaignEntered(int32_t campaignIndex) {
  if (!data_->IsNewCampaign(campaignIndex)) return;
  data_->Stored().set_highestenteredcampaign(campaignIndex);
  SaveLocalPlayerData();
}

bool PlayerDataService::HasShownCampaignRewards(int32_t campaignIndex) const {
  return data_->Stored().highestcampaignrewardsshown() > campaignIndex;
}

void PlayerDataService::MarkCampaignRewardsShown(int32_t campaignIndex) {
  if (HasShownCampaignRewards(campaignIndex)) return;
  data_->Stored().set_highestcampaignrewardsshown(campaignIndex + 1);
  SaveLocalPlayerData();
}

void PlayerDataService::ResetCampaignProgress(const Campaign& campaign, int32_t difficultyIndex) {
  networkConnection_->SendMsg(msgtypes::ResetCampaign,
                              MakeReset<dtos::inventory::ResetCampaign>(campaign, difficultyIndex));
}

void PlayerDataService::ResetEventProgress(const Campaign& campaign, int32_t difficultyIndex) {
  networkConnection_->SendMsg(msgtypes::ResetEvent, MakeReset<dtos::inventory::ResetEvent>(campaign, difficultyIndex));
}

bool PlayerDataService::IsStoryRead(std::string_view storyId) const {
  return std::ranges::count(data_->Stored().storyread(), storyId) > 0;
}

void PlayerDataService::MarkStoryRead(const std::string& storyId) {
  if (IsStoryRead(storyId)) return;
  data_->Stored().add_storyread(storyId);
  client::StoriesRead stories;
  *stories.mutable_value() = data_->Stored().storyread();
  SetClientData(LocalPlayerData::CLIENT_DATA_STORYS_READ_KEY, stories);
}

void PlayerDataService::SetClientData(const std::string& key, const google::protobuf::Message& value) {
  dtos::account::ClientDataSet entry;
  entry.set_key(key);
  entry.set_value(ProtoUtils::ToJson(value));
  networkConnection_->SendMsg(msgtypes::ClientDataSet, std::move(entry));
}

void PlayerDataService::DeleteClientData(const std::string& key) {
  dtos::account::ClientDataDel entry;
  entry.set_key(key);
  networkConnection_->SendMsg(msgtypes::ClientDataDel, std::move(entry));
}

// ---- Notifications

bool PlayerDataService::HasPendingNotification(std::string_view id) const {
  return std::ranges::count(data_->Stored().pendingnotifications(), id) > 0;
}

void PlayerDataService::AddPendingNotification(const std::string& id) {
  if (HasPendingNotification(id)) return;
  data_->Stored().add_pendingnotifications(id);
  SaveLocalPlayerData();
}

void PlayerDataService::RemovePendingNotification(std::string_view id) {
  auto& pending = *data_->Stored().mutable_pendingnotifications();
  const auto found = std::ranges::find(pending, id);
  if (found == pending.end()) return;
  pending.erase(found);
  SaveLocalPlayerData();
}

}  // namespace game
