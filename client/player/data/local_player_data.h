#pragma once

#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "client/player/units/player_army.h"
#include "client/toolkit/object_display.h"
#include "protocol/campaign_progress.h"
#include "protocol/received.h"
#include "protocol/wealth.h"
#include "schemas/client/local_player_data.pb.h"
#include "schemas/protocol/rewards.pb.h"

namespace dtos::account {
class ClientData;
}

namespace game {

/// What the client knows about its player. The stored half survives restarts. The live half is what the server has sent
/// in this run: until then its records are null and its lists empty. A record that the server sends again is a new
/// object, except for the wallet and for armies that didn't change.
///
/// `PlayerDataService` owns it, feeds it and saves it, and has a signal for each change. Another account's state
/// replaces it as a whole.
class LocalPlayerData {
 public:
  using UnitList = std::vector<Shared<dtos::inventory::Unit>>;
  using ForgeList = std::vector<Shared<Received<dtos::inventory::Forge>>>;
  using BonusKeyList = std::vector<Shared<Received<dtos::inventory::ProgressKey>>>;
  using ArmyList = std::vector<std::shared_ptr<PlayerArmy>>;

  // Our entries in the client data, which the server keeps with the account.
  static constexpr const char* CLIENT_DATA_NEW_INDICATORS_KEY = "NewIndicators";
  static constexpr const char* CLIENT_DATA_STORYS_READ_KEY = "Story";
  static constexpr const char* CLIENT_DATA_ONGOING_CAMPAIGN = "OnGoingCampaign";
  static constexpr const char* CLIENT_DATA_ONGOING_EVENT = "OnGoingEvent";

  explicit LocalPlayerData(client::LocalPlayerData stored = {}) : stored_(std::move(stored)) {}

  /// The stored half. Changing it, here or with a setter, doesn't save it.
  client::LocalPlayerData& Stored() { return stored_; }
  const client::LocalPlayerData& Stored() const { return stored_; }

  // ---- Identity

  const std::string& PlayerID() const { return stored_.playerid(); }
  void SetPlayerID(std::string id) { stored_.set_playerid(std::move(id)); }
  /// A credential: never log it.
  const std::string& AuthToken() const { return stored_.authtoken(); }
  void SetAuthToken(std::string token) { stored_.set_authtoken(std::move(token)); }
  const std::string& ProfileURL() const { return stored_.profileurl(); }
  void SetProfileURL(std::string url) { stored_.set_profileurl(std::move(url)); }
  const std::string& NativeAccountID() const { return stored_.nativeaccountid(); }
  void SetNativeAccountID(std::string id) { stored_.set_nativeaccountid(std::move(id)); }
  bool NativeAccountForcedDisconnected() const { return stored_.nativeaccountforceddisconnected(); }
  void SetNativeAccountForcedDisconnected(bool value) { stored_.set_nativeaccountforceddisconnected(value); }

  std::string UserName;
  int32_t TimesUserNameChanged = 0;

  const std::vector<std::string>& Tags() const { return tags_; }
  /// They also choose between the variations of assets.
  void SetTags(std::vector<std::string> tags);
  bool IsDebugUser() const;

  // ---- Wallet and units

  /// Always the same object, which changes with each `WalletBalanceChanged` of the service.
  Shared<dtos::inventory::WalletBalance> Wallet() const { return wallet_; }
  /// What is in it. Nothing until it has arrived.
  Wealth GetWealth() const { return wallet_ ? game::GetWealth(*wallet_) : Wealth(); }

  /// In the order in which they first arrived, as are the forges and the bonus keys.
  const UnitList& Units() const { return units_; }
  /// Null if the player doesn't own it.
  Shared<dtos::inventory::Unit> GetUnit(std::string_view id) const;
  /// Whether the player has neither put it into an army nor looked at it.
  bool IsNewUnit(std::string_view unitId) const;
  int32_t GetUnitReadLoreChapters(const dtos::inventory::Unit* unit) const;

  // ---- Armies

  const ArmyList& Armies() const { return armies_; }
  /// Throws if there is no such army.
  std::shared_ptr<PlayerArmy> GetArmy(std::string_view id) const;
  /// The first army until one is chosen. Null if the chosen one doesn't exist.
  std::shared_ptr<PlayerArmy> ActiveArmy() const;
  const std::string& ActiveArmyID() const { return stored_.sactivearmyid(); }
  bool HasArmyWithUnits() const;
  bool HasCompleteArmy() const;

  // ---- Keys. The look-ups give null if there is no such thing.

  const ForgeList& Forges() const { return forges_; }
  Shared<Received<dtos::inventory::Forge>> GetForge(std::string_view id) const;
  /// Whether a forge of that type holds no key.
  bool HasFreeForge(dtos::inventory::ForgeType type) const;
  /// The forge for the keys that cost nothing.
  Shared<Received<dtos::inventory::Forge>> GetFreeKeyForge() const;
  const BonusKeyList& BonusKeys() const { return bonusKeys_; }
  Shared<Received<dtos::inventory::ProgressKey>> GetBonusKey(dtos::inventory::ProgressType type) const;

  // ---- Campaigns and events

  const Shared<dtos::inventory::CampaignProgress>& CampaignProgress() const { return campaignProgress_; }
  const Shared<game::EventProgress>& EventProgress() const { return eventProgress_; }

  /// The progress as the screens last showed it. They animate the change since then.
  Shared<dtos::inventory::CampaignProgress> LastShownCampaignProgress;
  Shared<game::EventProgress> LastShownEventProgress;
  void MarkCampaignProgressShown();
  void MarkEventProgressShown();

  /// What the player is playing through.
  const std::optional<client::OnGoingCampaign>& OnGoingCampaign() const { return onGoingCampaign_; }
  void SetOnGoingCampaign(std::optional<client::OnGoingCampaign> campaign) { onGoingCampaign_ = std::move(campaign); }
  const std::optional<client::OnGoingEvent>& OnGoingEvent() const { return onGoingEvent_; }
  void SetOnGoingEvent(std::optional<client::OnGoingEvent> event) { onGoingEvent_ = std::move(event); }
  /// -1 if there is none.
  int32_t NextZozizInOnGoingCampaign() const;
  int32_t NextZozizInOnGoingEventCampaign() const;

  int32_t HighestEnteredCampaign() const { return stored_.highestenteredcampaign(); }
  bool IsNewCampaign(int32_t index) const { return HighestEnteredCampaign() < index; }
  const client::NewCampaigns& NewCampaignIndicators() const { return stored_.newcampaignindicators(); }
  void ClearNewIndicator(int32_t campaign, int32_t difficulty);

  /// As the server last sent it.
  const Shared<dtos::account::ClientData>& ClientData() const { return clientData_; }

  // ---- For the service, which passes on the server's messages

  /// The kinds that have arrived.
  std::set<int> ReceivedKinds;

  void UpdateWallet(const dtos::inventory::WalletBalance& wallet);
  /// Returns the units of the message.
  UnitList UpdateUnits(const dtos::inventory::Units& units);
  /// An army with changes that weren't sent yet stays as it is.
  void UpdateArmies(const dtos::inventory::Armies& armies);
  /// Returns the forges of the message.
  ForgeList UpdateForges(const dtos::inventory::Forges& forges, UtcTime received);
  void UpdateBonusKeys(const dtos::inventory::ProgressKeys& keys, UtcTime received);
  void NewCampaignProgressReceived(const dtos::inventory::CampaignProgress& newProgress);
  void NewEventProgressReceived(game::EventProgress newProgress);
  /// Takes the markers and the on-going records from it. An entry that can't be read is logged, and counts as absent.
  void UpdateClientData(dtos::account::ClientData clientData);

 private:
  std::shared_ptr<PlayerArmy> FindArmy(std::string_view id) const;

  client::LocalPlayerData stored_;
  std::vector<std::string> tags_;
  std::shared_ptr<dtos::inventory::WalletBalance> wallet_;
  UnitList units_;
  ArmyList armies_;
  ForgeList forges_;
  BonusKeyList bonusKeys_;
  Shared<dtos::inventory::CampaignProgress> campaignProgress_;
  Shared<game::EventProgress> eventProgress_;
  std::optional<client::OnGoingCampaign> onGoingCampaign_;
  std::optional<client::OnGoingEvent> onGoingEvent_;
  Shared<dtos::account::ClientData> clientData_;
};

}  // namespace game
