#pragma once

#include "client/player/data/player_account.h"

namespace game {

/// The player's forges and bonus keys.
class PlayerKeys {
 public:
  explicit PlayerKeys(PlayerAccount* account) : account_(account) {}

  Signal<const LocalPlayerData::ForgeList&> ForgesUpdated;  // with the forges of one message

  /// The number on the menu's badge.
  int32_t GetKeysOfInterestCount() const;

 protected:
  void OnForges(const Received<dtos::inventory::Forges>& forges) {
    ForgesUpdated.Raise(account_->Data().UpdateForges(forges.Message, forges.At));
  }
  void OnBonusKeys(const Received<dtos::inventory::ProgressKeys>& keys) {
    account_->Data().UpdateBonusKeys(keys.Message, keys.At);
  }

 private:
  PlayerAccount* account_;
};

}  // namespace game
