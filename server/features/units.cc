// The player's wallet, units and armies.
#include <algorithm>
#include <stdexcept>

#include "protocol/armies.h"
#include "server/game_server.h"
#include "server/inventory.h"

namespace game::server {
namespace {

constexpr size_t MAX_ARMY_NAME_BYTES = 64;

bool FollowsRules(const dtos::inventory::Army& army, const Account& account, const BattleData& data) {
  const OwnedUnits owned(account, data);
  return Army(army, &owned).FollowsRules();
}

void CheckStartingArmies(const BattleData& data) {
  Account account;
  GiveStartingArmies(account, data);
  const auto isValid = [&](const dtos::inventory::Army& army) { return FollowsRules(army, account, data); };
  if (!std::ranges::all_of(account.armies(), isValid) || GetPlayableArmies(account, true).empty()) {
    throw std::runtime_error("[GameServer] economy: newAccount.armies must follow the rules, and one must be complete");
  }
}

dtos::inventory::Armies GetArmies(Request& request) {
  dtos::inventory::Armies armies;
  *armies.mutable_armies() = request.Player().armies();
  return armies;
}

/// Earlier builds named the first army in English. Without a name, clients show its number in their own language.
void RemoveOldArmyName(Account& account) {
  for (dtos::inventory::Army& army : *account.mutable_armies()) {
    if (army.name() == "Army 1") army.clear_name();
  }
}

/// New game data may lack a unit that an army holds, or forbid it there. No match can be built with an unknown one, not
/// even by its opponent, and with a forbidden one, every change of the army would be refused.
void RemoveUnfitUnits(Account& account, const BattleData& data) {
  const OwnedUnits owned(account, data);
  for (dtos::inventory::Army& stored : *account.mutable_armies()) {
    Army army(stored, &owned);
    for (ArmySlot& slot : army.Slots()) {
      if (!slot.Unit() || !slot.CanEquip(slot.Unit())) slot.Equip(nullptr);
    }
    stored = army.Stored();
  }
}

void GiveStartingCurrency(Request& request) {
  AddCurrency(request.Player(), GetWealth(request.Server().Data().economy.newaccount()));
}

void PushInventory(Request& request) {
  AnswerWalletAndUnits(request);
  request.Answer(msgtypes::Armies, GetArmies(request));
}

// This has no answer: a list of armies would replace the edits that the client hasn't sent yet.
void UpdateArmy(Request& request, const dtos::inventory::ArmyUpdate& update) {
  const dtos::inventory::Army& army = update.army();
  auto& armies = *request.Player().mutable_armies();
  const auto stored = std::ranges::find(armies, army.id(), &dtos::inventory::Army::id);
  Require(stored != armies.end(), "The player has no such army");
  constexpr auto RULE = &dtos::inventory::ArmySlot::slotrule;
  Require(std::ranges::equal(army.slots(), stored->slots(), {}, RULE, RULE), "The army has other slots");
  Require(army.name().size() <= MAX_ARMY_NAME_BYTES, "The army's name is too long");
  if (!FollowsRules(army, request.Player(), request.Server().Battles())) {
    // The client goes back to the stored one. Until the `Ack`, it would keep its own, so this can't be an answer.
    return request.Push(request.From().PlayerId, msgtypes::Armies, GetArmies(request));
  }
  *stored = army;
}

void Upgrade(Request& request, const std::string& unitId, bool isRankUp) {
  Account& account = request.Player();
  dtos::inventory::Unit* unit = FindUnit(account, unitId);
  Require(unit, "The player has no such unit");
  const auto upgrade = GetAffordableUpgrade(account, *unit, request.Server().Battles());
  // A second tap comes after the first has spent the gold, or has left the other kind of upgrade.
  if (!upgrade || isRankUp != (upgrade->RankUp != nullptr)) return AnswerWalletAndUnits(request);
  ApplyUpgrade(account, *unit, *upgrade);
  AnswerWalletAndUnits(request);
}

void LevelUp(Request& request, const dtos::inventory::UnitLevelUp& body) { Upgrade(request, body.unit_id(), false); }
void RankUp(Request& request, const dtos::inventory::UnitRankUp& body) { Upgrade(request, body.unit_id(), true); }

}  // namespace

void AddUnits(Features& features, GameServer& server) {
  CheckStartingArmies(server.Battles());
  features.OnRegister.push_back(GiveStartingCurrency);
  features.BeforeLogin.push_back([&server](Request& request) {
    GiveStartingArmies(request.Player(), server.Battles());
    RemoveOldArmyName(request.Player());
    RemoveUnfitUnits(request.Player(), server.Battles());
  });
  features.OnLogin.push_back(PushInventory);
  features.Handle(msgtypes::ArmyUpdate, UpdateArmy);
  features.Handle(msgtypes::UnitLevelUp, LevelUp);
  features.Handle(msgtypes::UnitRankUp, RankUp);
}

}  // namespace game::server
