/*
 * Checks that keys, forges and daily rewards look the same to the client's services as to the
 * server. GiveKeys first puts the server's account into a known state. A test then asks for
 * something through Player() or Rewards(), lets game_ run until the answers are in, and compares
 * the client's data with the account. Requests are also broken off on the way, because a key must
 * be paid for and handed out once even then.
 */
#include "client/player/login_rewards/login_reward_service.h"
#include "protocol/countdowns.h"
#include "server/player_keys.h"
#include "tests/client/player/online_player.h"

namespace game {
namespace {

using dtos::inventory::GachaReward;

class OnlineKeysTest : public OnlinePlayerTest {
 protected:
  static constexpr char FORGE[] = "PvE_1";
  static constexpr char FREE_FORGE[] = "Free_1";

  static LoginRewardService& Rewards() { return Services::Get<LoginRewardService>(); }
  static Shared<Received<dtos::inventory::Forge>> Forge() { return Data().GetForge(FORGE); }

  /// The player has finished the first campaign, and has one key of each kind: one in a forge, a free key, a bonus key
  /// and a daily one.
  void GiveKeys(const std::string& keyId) {
    // The lists and times are cleared before they are filled, so that repeated calls, as in the
    // loop over broken links below, start from the same account.
    Edit([&](server::Account& account) {
      account.clear_progress();
      account.add_progress()->set_siegeswon(2);
      account.mutable_wallet()->set_hard_currency(100);
      server::Forge* forge = server::FindForge(account, FORGE);
      forge->set_keyid(keyId);
      forge->clear_readyat();
      server::FindForge(account, FREE_FORGE)->set_readyat(1);
      account.clear_bonuskeys();
      account.add_bonuskeys()->set_wins(10);
      // One reward is claimed already, so the next is that of day 2, and claiming it raises the
      // index from 1 to 2.
      account.set_loginrewardsclaimed(1);
      account.clear_lastloginrewardday();
    });
  }

  // Copies are summed from the units' xp. Catalysts are left out, and the sum grows by a key's
  // totalunitinstances when that key is opened.
  int CountCopiesOnServer() {
    const server::Account account = OnServer();
    int copies = 0;
    for (const dtos::inventory::Unit& unit : account.units()) {
      if (unit.category() != dtos::inventory::CATALYST) copies += unit.xp();
    }
    return copies;
  }
};

TEST_F(OnlineKeysTest, ShowTheSamePricesAndTimesAsTheServer) {
  GiveKeys("embers_beta");
  EXPECT_EQ(Player().GetKeysOfInterestCount(), 2);
  EXPECT_EQ(PlayerKeys::GetSecondsLeft(*Forge()), 1800);
  EXPECT_EQ(PlayerKeys::GetRushPrice(*Forge()), 15);
  Player().StartCharging(FORGE);
  Settle();
  EXPECT_EQ(Player().FindChargingForge(dtos::inventory::PvE), Forge());
  EXPECT_EQ(Player().FindChargingForge(dtos::inventory::PvP), nullptr);
  // A price of one per 120 seconds, rounded up, fits both checks: 1800 / 120 = 15, and the 800
  // seconds left give 6.67, so 7. The balance then falls from 100 to 93.
  game_.Step(1000);
  Settle();
  EXPECT_EQ(PlayerKeys::GetRushPrice(*Forge()), 7);
  EXPECT_EQ(Player().GetMissingHardCurrency(110), 10);
  EXPECT_TRUE(Player().CanAffordRush(*Forge()));
  Player().Rush(FORGE);
  Settle();
  EXPECT_EQ(Data().Wallet()->hard_currency(), 93);
  EXPECT_TRUE(IsReadyToUse(*Forge(), Time().UtcNow()));

  // The second call comes before the first is answered, and must not spoil that answer. The later
  // call finds the forge empty and gets no reward.
  Player().Open(FORGE);
  Player().Open(FORGE);
  Settle();
  EXPECT_EQ(Player().KeyOpening.Answer<GachaReward>()->keyid(), "embers_beta");
  Player().Open(FORGE);
  Settle();
  EXPECT_EQ(Player().KeyOpening.Answer<GachaReward>(), nullptr);
  EXPECT_TRUE(Forge()->Message.keyid().empty());
}

TEST_F(OnlineKeysTest, ArePaidAndGivenOnceWhereverTheLinkBreaksOrTheClientDies) {
  const std::vector<std::function<void()>> REQUESTS = {
      [] { Player().Rush(FORGE); },
      [] { Player().Open(FORGE); },
      [] { Player().Open(FREE_FORGE); },
      [] { Player().ClaimBonusKey(dtos::inventory::Progress_PvE); },
      [] {
        // Claiming throws when nothing is claimable, which is the case on a second try if the
        // first one had reached the server.
        if (Rewards().IsCurrentRewardClaimable()) Rewards().ClaimLoginReward();
      },
  };
  for (int steps = 0; steps < 6; ++steps) {
    for (const bool dies : {false, true}) {
      SCOPED_TRACE(fmt::format("after {} steps, {}", steps, dies ? "killed" : "cut"));
      GiveKeys("embers_alpha");
      const int copies = CountCopiesOnServer();
      for (const auto& request : REQUESTS) {
        request();
        for (int i = 0; i < steps; ++i) game_.Step();
        if (dies) {
          KillAndRestart();
          request();  // the player tries again
        } else {
          // Nobody asks again here, so the open request itself has to outlive the broken link.
          Disconnect();
        }
        Settle();
      }
      EXPECT_EQ(Data().Wallet()->hard_currency(), OnServer().wallet().hard_currency());
      EXPECT_TRUE(Forge()->Message.keyid().empty());
      EXPECT_TRUE(IsCrafting(*Data().GetFreeKeyForge(), Time().UtcNow()));
      EXPECT_EQ(Rewards().CurrentRewardIndex(), 2);
      EXPECT_FALSE(Rewards().IsCurrentRewardClaimable());
      int given = 0;
      // "embers_alpha" counts twice: once from the forge and once as the reward of day 2.
      for (const char* key : {"embers_alpha", "free_embers_1", "bonus_embers", "embers_alpha"}) {
        given += PlayerKeys::GetKey(key)->totalunitinstances();
      }
      EXPECT_EQ(CountCopiesOnServer(), copies + given);
    }
  }
}

TEST_F(OnlineKeysTest, DailyRewardsOpenWithTheEndOfTheFirstCampaign) {
  EXPECT_FALSE(Rewards().IsCurrentRewardClaimable());
  GiveKeys("embers_alpha");
  EXPECT_TRUE(Rewards().HasUnseenLoginReward());
  Rewards().MarkLoginRewardShown();
  Disconnect();
  Settle();
  EXPECT_FALSE(Rewards().HasUnseenLoginReward());

  std::vector<ClaimedLoginReward> claimed;
  Rewards().LoginRewardClaimed.Subscribe(&client_,
                                         [&](const ClaimedLoginReward& reward) { claimed.push_back(reward); });
  Rewards().ClaimLoginReward();
  // The first claim is still unanswered, and that alone forbids a second. After the answer the
  // day's reward is gone, so the call throws again.
  EXPECT_THROW(Rewards().ClaimLoginReward(), std::logic_error);
  Settle();
  ASSERT_EQ(claimed.size(), 1);
  EXPECT_EQ(claimed[0].Reward.day(), 2);
  EXPECT_EQ(claimed[0].KeyContents->keyid(), "embers_alpha");
  EXPECT_THROW(Rewards().ClaimLoginReward(), std::logic_error);

  game_.Step(24 * 60 * 60);
  Disconnect();
  Settle();
  EXPECT_TRUE(Rewards().HasUnseenLoginReward());
  // This goes past the client, which still believes that it may claim. The server refuses, no
  // event is raised, and the client corrects itself.
  game_.Server.Game().EditAccount(Player().PlayerID(), [](server::Account& account) {
    account.set_lastloginrewardday(1'000'000);  // claimed on another device
  });
  Rewards().ClaimLoginReward();
  Settle();
  EXPECT_EQ(claimed.size(), 1);
  EXPECT_FALSE(Rewards().IsCurrentRewardClaimable());

  KillAndRestart();
  EXPECT_TRUE(Rewards().HasUnlockedLoginRewards());
}

}  // namespace
}  // namespace game
