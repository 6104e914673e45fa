#pragma once

#include <random>
#include <vector>

#include "master_data/battle.h"
#include "schemas/server/account.pb.h"
#include "server/random.h"

namespace game {

/// The sieges of the story in the order in which players are expected to win them: all campaigns on the first
/// difficulty, then all on the second, and so on.
std::vector<const core::CampaignZoziz*> GetStoryOrder(const core::CampaignLibrary& library);
/// Where players in that order are when they get to that difficulty of events. Events open with a campaign, and each of
/// their difficulties is meant to go with the same one of that campaign.
size_t GetPositionOfEvents(const core::CampaignLibrary& library, int32_t difficulty);

/// What one imagined player owns. It starts as a new account, and gets its rewards by the server's own rules.
class Career {
 public:
  /// The seed decides the player's luck. The data must outlive the career.
  Career(const BattleData& data, int32_t seed);
  Career(const Career&) = delete;
  Career& operator=(const Career&) = delete;

  const server::Account& Account() const { return account_; }

  /// Takes the rewards, and opens their key at once.
  void Win(const core::RewardData& rewards);

  // The units of these armies have the levels that the player reaches by spending all soft currency on them, on the
  // cheapest upgrade first. The career itself doesn't change.

  core::PlayableArmy StartingArmy() const;
  /// A complete army that follows the rules, from random units that the player owns.
  core::PlayableArmy RandomArmy();

 private:
  core::PlayableArmy Upgrade(const dtos::inventory::Army& army) const;

  const BattleData& data_;
  std::mt19937_64 bits_;
  server::Random random_;
  server::Account account_;
};

}  // namespace game
