// What an account owns, for the features that read or change it.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "master_data/battle.h"
#include "master_data/unit_upgrades.h"
#include "protocol/armies.h"
#include "protocol/wealth.h"
#include "schemas/players.pb.h"
#include "schemas/server/account.pb.h"
#include "server/request.h"
#include "simulation/entities/entity_set.h"

namespace game::server {

inline constexpr std::string_view DEBUG_TAG = "debug";
inline constexpr std::string_view BANNED_TAG = "banned";

bool HasTag(const Account& account, std::string_view tag);

/// Null if the player doesn't own the unit.
const dtos::inventory::Unit* FindUnit(const Account& account, std::string_view id);
dtos::inventory::Unit* FindUnit(Account& account, std::string_view id);

/// Copies count as experience; the first one also gives the unit, at level 1.
void AddCopies(Account& account, const Entity& unit, int32_t count);
/// Balances stop at the largest number.
void AddCurrency(Account& account, const Wealth& amount);

/// The next upgrade of one of the account's units. Nullopt if there is none, or the player lacks something for it.
std::optional<UnitUpgrade> GetAffordableUpgrade(const Account& account, const dtos::inventory::Unit& unit,
                                                const BattleData& data);
/// How many more copies all further upgrades of the unit take.
int32_t CountMissingCopies(const Account& account, const Entity& unit, const BattleData& data);
/// Raises the unit's level, and takes the price. The player must have all that it takes.
void ApplyUpgrade(Account& account, dtos::inventory::Unit& unit, const UnitUpgrade& upgrade);
/// Gives the account those starting armies that it lacks, and one copy of each unit in them that it doesn't own.
void GiveStartingArmies(Account& account, const BattleData& data);

class OwnedUnits final : public IUnitDirectory {
 public:
  OwnedUnits(const Account& account, const BattleData& data) : account_(account), data_(data) {}

  const Entity* GetBlueprint(const std::string& id) const override { return data_.Blueprints().Get(id); }
  bool IsOwned(const std::string& id) const override { return FindUnit(account_, id) != nullptr; }

 private:
  const Account& account_;
  const BattleData& data_;
};

/// The armies that the player can bring into a match, at their units' levels. `onlyComplete` leaves out those with an
/// empty slot.
std::vector<core::PlayableArmy> GetPlayableArmies(const Account& account, bool onlyComplete);

// Each of these sends the client its current state.

void AnswerWallet(Request& request);
void AnswerUnits(Request& request);
/// The units come last, because they end the client's wait for an upgrade.
void AnswerWalletAndUnits(Request& request);

}  // namespace game::server
