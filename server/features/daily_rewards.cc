// A reward for each day, counted from midnight UTC. Days without a claim don't shift the calendar.
#include <optional>

#include "master_data/login_rewards.h"
#include "server/game_server.h"
#include "server/inventory.h"
#include "server/loot.h"
#include "server/player_keys.h"

namespace game::server {
namespace {

constexpr int64_t SECONDS_A_DAY = 24 * 60 * 60;
/// The last one that a clock can show. An account whose last claim lies later never gets another reward.
constexpr int64_t LAST_DAY = std::chrono::floor<std::chrono::days>(UtcTime::max()).time_since_epoch().count();

int64_t GetDay(const GameServer& server) { return ToEpochSeconds(server.Now()) / SECONDS_A_DAY; }

/// The reward that the player can claim now.
std::optional<client::LoginReward> GetClaimable(const Account& account, const GameServer& server) {
  const int64_t lastDay = account.lastloginrewardday();
  // A claim from when the clock was years ahead mustn't keep the player waiting until then.
  const bool wasClockAhead = lastDay > GetDay(server) + 1 && lastDay <= LAST_DAY;
  if (lastDay >= GetDay(server) && !wasClockAhead) return std::nullopt;
  return GetReward(server.Data().loginRewards, account.loginrewardsclaimed());
}

dtos::inventory::LoginRewarded GetState(const Account& account, const GameServer& server) {
  dtos::inventory::LoginRewarded state;
  state.set_counter(account.loginrewardsclaimed());
  state.set_nextclaimable(account.loginrewardsclaimed());
  state.set_rewarded(GetClaimable(account, server).has_value());
  return state;
}

void AnswerState(Request& request) {
  request.Answer(msgtypes::LoginReward, GetState(request.Player(), request.Server()));
}

// The state comes after the reward: the client would count the day twice if it were the other way round.
void Claim(Request& request, const dtos::inventory::ClaimLoginReward&) {
  Account& account = request.Player();
  GameServer& server = request.Server();
  const std::optional<client::LoginReward> reward = GetClaimable(account, server);
  if (!reward) return AnswerState(request);
  const core::GachaKey* key = nullptr;
  if (ContainsKey(*reward)) {
    key = (reward->ispvpkey() ? FindVersusKey : FindStoryKey)(account, server.Data(), reward->keytype());
    if (!key) return AnswerState(request);  // the player is still in the first campaign, which has no such keys
  }

  account.set_lastloginrewardday(GetDay(server));
  account.set_loginrewardsclaimed(account.loginrewardsclaimed() + 1);
  AddCurrency(account, GetWealth(*reward));
  if (key) {
    const auto source = reward->ispvpkey() ? dtos::inventory::PvpKey : dtos::inventory::PveKey;
    const dtos::inventory::GachaReward contents = Loot(server.Battles(), server.Dice(), account).OpenKey(*key, source);
    AnswerWalletAndUnits(request);
    request.Answer(msgtypes::GachaReward, contents);
  } else {
    AnswerWallet(request);
  }
  AnswerState(request);
}

}  // namespace

void AddDailyRewards(Features& features, GameServer&) {
  features.OnLogin.push_back(AnswerState);
  features.OnMidnight.push_back(AnswerState);
  features.Handle(msgtypes::ClaimLoginReward, Claim);
}

}  // namespace game::server
