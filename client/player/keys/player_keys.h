#pragma once

#include "client/player/data/player_account.h"
#include "schemas/protocol/rewards.pb.h"
#include "schemas/reward_keys.pb.h"

namespace game {

/// The player's forges and bonus keys.
class PlayerKeys {
 public:
  using Forge = Received<dtos::inventory::Forge>;

  explicit PlayerKeys(PlayerAccount* account)
      : ForgeWork(account->Connection()), KeyOpening(account->Connection()), account_(account) {}

  Signal<const LocalPlayerData::ForgeList&> ForgesUpdated;  // with the forges of one message
  Signal<> BonusKeysUpdated;

  // ---- What the server does for the player
  //
  // The requests outlive the screens that make them, and while one is unanswered, the next does nothing. Afterwards the
  // forges and bonus keys are as they are now: if the server was asked too early, or twice, that is all it answers.

  /// Charging keys.
  ServerRequest ForgeWork;
  void StartCharging(const std::string& forgeId);
  /// Makes the key ready at once, for hard currency. It may also be one that waits.
  void Rush(const std::string& forgeId);

  /// Opening keys. The answer is the key's `GachaReward`. If there is none, the key couldn't be opened.
  ServerRequest KeyOpening;
  void Open(const std::string& forgeId);
  void ClaimBonusKey(dtos::inventory::ProgressType type);

  // ---- What keys have given, wherever they were opened
  //
  // It is kept on the device until a reveal has shown it. If the game ends before that, the main menu reveals it later.

  /// The oldest, or null.
  const dtos::inventory::GachaReward* GetUnseenReward() const;
  std::vector<dtos::inventory::GachaReward> GetOtherUnseenRewards(const dtos::inventory::GachaReward& reward) const;
  void MarkRewardSeen(const dtos::inventory::GachaReward& reward);

  // ---- Rules for forges that hold a key

  /// Null for an id that the game data lacks.
  static Shared<core::GachaKey> GetKey(const std::string& id);
  /// For a waiting key, this is how long it will charge.
  static int32_t GetSecondsLeft(const Forge& forge);
  /// In hard currency.
  static int32_t GetRushPrice(const Forge& forge);
  bool CanAffordRush(const Forge& forge) const { return GetMissingHardCurrency(GetRushPrice(forge)) == 0; }
  int32_t GetMissingHardCurrency(int32_t price) const;
  /// The forge of that type that is charging, or null. Until it is ready, no other of the type can start.
  Shared<Forge> FindChargingForge(dtos::inventory::ForgeType type) const;

  /// The number on the menu's badge.
  int32_t GetKeysOfInterestCount() const;

 protected:
  void OnForges(const Received<dtos::inventory::Forges>& forges) {
    ForgesUpdated.Raise(account_->Data().UpdateForges(forges.Message, forges.At));
  }
  void OnBonusKeys(const Received<dtos::inventory::ProgressKeys>& keys) {
    account_->Data().UpdateBonusKeys(keys.Message, keys.At);
    BonusKeysUpdated.Raise();
  }
  void OnKeyOpened(const dtos::inventory::GachaReward& reward);

 private:
  PlayerAccount* account_;
};

}  // namespace game
