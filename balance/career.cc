#include "balance/career.h"

#include <algorithm>
#include <optional>

#include "master_data/campaigns.h"
#include "master_data/reward_keys.h"
#include "protocol/campaign_progress.h"
#include "server/inventory.h"
#include "server/loot.h"

namespace game {
namespace {

/// Returns false if no unit of the army can be upgraded.
bool BuyCheapestUpgrade(server::Account& account, const dtos::inventory::Army& army, const BattleData& data) {
  dtos::inventory::Unit* chosen = nullptr;
  UnitUpgrade cheapest;
  for (const dtos::inventory::ArmySlot& slot : army.slots()) {
    dtos::inventory::Unit* unit = server::FindUnit(account, slot.unitid());
    const auto upgrade = unit ? server::GetAffordableUpgrade(account, *unit, data) : std::nullopt;
    if (!upgrade || (chosen && upgrade->SoftCurrency >= cheapest.SoftCurrency)) continue;
    chosen = unit;
    cheapest = *upgrade;
  }
  if (chosen) server::ApplyUpgrade(account, *chosen, cheapest);
  return chosen != nullptr;
}

}  // namespace

std::vector<const core::CampaignZoziz*> GetStoryOrder(const core::CampaignLibrary& library) {
  int difficulties = 0;
  for (const core::Campaign& campaign : library.pvecampaigns()) {
    difficulties = std::max(difficulties, campaign.difficulties_size());
  }
  std::vector<const core::CampaignZoziz*> steps;
  for (int difficulty = 0; difficulty < difficulties; ++difficulty) {
    for (const core::Campaign& campaign : library.pvecampaigns()) {
      if (difficulty >= campaign.difficulties_size()) continue;
      for (const core::CampaignZoziz& step : campaign.difficulties(difficulty).sieges()) steps.push_back(&step);
    }
  }
  return steps;
}

size_t GetPositionOfEvents(const core::CampaignLibrary& library, int32_t difficulty) {
  const auto* first = GetZoziz(library, REQUIRED_CAMPAIGN_UNLOCK_INDEX_FOR_EVENTS, difficulty, 0);
  const std::vector<const core::CampaignZoziz*> story = GetStoryOrder(library);
  return static_cast<size_t>(std::ranges::find(story, first) - story.begin());
}

Career::Career(const BattleData& data, int32_t seed)
    : data_(data), bits_(static_cast<uint32_t>(seed)), random_([this] { return bits_(); }) {
  server::AddCurrency(account_, GetWealth(data_.Data().economy.newaccount()));
  server::GiveStartingArmies(account_, data_);
}

void Career::Win(const core::RewardData& rewards) {
  server::Loot loot(data_, random_, account_);
  const server::Loot::MatchReward reward = loot.GrantMatchReward(rewards, dtos::inventory::PvE);
  const core::GachaKey* key = GetKey(data_.Data().keys, reward.Play.keyid());
  if (key && !reward.OpenedKey) loot.OpenKey(*key, dtos::inventory::PveKey);
}

core::PlayableArmy Career::StartingArmy() const { return Upgrade(account_.armies().at(0)); }

core::PlayableArmy Career::RandomArmy() {
  const server::OwnedUnits owned(account_, data_);
  dtos::inventory::Army empty = account_.armies().at(0);
  for (dtos::inventory::ArmySlot& slot : *empty.mutable_slots()) slot.clear_unitid();
  std::vector<const Entity*> units;
  for (const dtos::inventory::Unit& unit : account_.units()) units.push_back(owned.GetBlueprint(unit.id()));
  // The first units settle the houses, and the player may own too few of those.
  constexpr int MAX_ATTEMPTS = 100;
  for (int attempt = 0; attempt < MAX_ATTEMPTS; ++attempt) {
    std::shuffle(units.begin(), units.end(), bits_);
    Army army(empty, &owned);
    for (const Entity* unit : units) army.TryEquip(unit);
    if (army.IsComplete()) return Upgrade(army.Stored());
  }
  return StartingArmy();
}

core::PlayableArmy Career::Upgrade(const dtos::inventory::Army& army) const {
  server::Account account = account_;
  while (BuyCheapestUpgrade(account, army, data_)) {
  }
  return MakePlayableArmy(army, [&](const std::string& id) { return server::FindUnit(account, id)->level(); });
}

}  // namespace game
