#pragma once

#include <optional>
#include <string>
#include <vector>

#include "master_data/battle.h"
#include "protocol/wealth.h"
#include "schemas/server/account.pb.h"
#include "server/random.h"

namespace game::server {

/// Draws rewards, and adds them to an account.
///
/// In a reward's unit table the values are weights: each copy is drawn by them. In its key table they are the chances
/// of the one key that can be won, and count as weights if they add up to more than 1.
class Loot {
 public:
  struct MatchReward {
    dtos::inventory::PlayReward Play;
    std::optional<dtos::inventory::GachaReward> OpenedKey;
  };

  Loot(const BattleData& data, Random& random, Account& account) : data_(data), random_(random), account_(account) {}

  /// A won key goes into the first empty forge of the type, and is lost if there is none. One that needs no forging is
  /// opened at once, and then shows the match's units among its own.
  MatchReward GrantMatchReward(const core::RewardData& rewards, dtos::inventory::ForgeType forgeType);

  /// The units are those of `GetKeyUnits`, so that what the key's dialog announces comes true for every player.
  dtos::inventory::GachaReward OpenKey(const core::GachaKey& key, dtos::inventory::GachaSource source);

 private:
  using Table = google::protobuf::RepeatedPtrField<core::RewardData::Entry>;
  using Pool = std::vector<const Entity*>;

  /// Draws the amounts, and gives them to the player.
  Wealth GrantWealth(const WealthRange& range);
  /// Picks an id by weight. If the weights add up to less than `minTotal`, the rest is the weight of an empty id.
  std::string Draw(const Table& table, double minTotal);
  /// Those that the player has, and now and then a new one: only one at a time, so that there is something to discover
  /// for some time.
  Pool GetUnits(const core::GachaKey& key);
  /// The one that the player's heroes lack for a rank, the lowest rank first and then one hero after another. Once none
  /// does, any of theirs.
  Pool GetCatalysts() const;
  /// New units come first. Those that have all the copies that they will ever take are only drawn when no others are
  /// left. Returns how many copies it granted, which is 0 for an empty pool.
  int32_t GrantFrom(const Pool& pool, int32_t count, dtos::inventory::GachaReward* shown);
  void GrantCopy(const Entity& unit, dtos::inventory::GachaReward* shown);
  /// What the player gets in place of a copy that no upgrade will ever take. 0 if the copy has a use.
  int32_t GetExchangePrice(const Entity& unit) const;

  const BattleData& data_;
  Random& random_;
  Account& account_;
};

}  // namespace game::server
