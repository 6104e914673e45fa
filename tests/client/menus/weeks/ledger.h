#pragma once

#include <gmock/gmock.h>

#include <algorithm>
#include <list>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "master_data/login_rewards.h"
#include "master_data/reward_keys.h"
#include "master_data/store_prices.h"
#include "master_data/unit_prices.h"
#include "master_data/unit_upgrades.h"
#include "protocol/countdowns.h"
#include "protocol/frames.h"
#include "protocol/network_message.h"
#include "server/crypto.h"
#include "simulation/entities/entity_extensions.h"
#include "tests/server/test_server.h"

namespace game {

/// Watches what players own on the server. Each change must belong to one of their requests, and be what that costs and
/// what the server tells the player in answer.
class Ledger {
 public:
  explicit Ledger(server::TestServer& server) : server_(server) {}

  /// From now on.
  void Watch(const std::string& playerId, const std::string& token) {
    const auto request = server_.Game().AccountTokens().GetLastRequest(token);
    owners_.push_back({playerId, token, server_.GetAccount(playerId), request ? request->SerializeAsString() : "", {}});
  }

  /// After each step of the server, which carries out at most one request of a player.
  void Update() {
    if (std::exchange(changeCount_, server_.Disk().ChangeCount()) == server_.Disk().ChangeCount()) return;
    for (Owner& owner : owners_) {
      const server::Account before = std::exchange(owner.Account, server_.GetAccount(owner.Id));
      const Holdings change = Measure(owner.Account) - Measure(before);
      const auto request = server_.Game().AccountTokens().GetLastRequest(owner.Token);
      const std::string bytes = request ? request->SerializeAsString() : "";
      if (std::exchange(owner.LastRequest, bytes) == bytes || !request) {
        EXPECT_EQ(change, Holdings()) << "for player " << owner.Id << ", who has asked for nothing";
        continue;
      }
      EXPECT_EQ(change, Explain(*request, owner.Account, before)) << owner.Id << " after " << KindOf(*request);
      if (change != Holdings()) ++owner.Changes[KindOf(*request)];
    }
  }

  /// How many requests of that kind have given the player something, or have cost something.
  int Count(const std::string& playerId, const std::string& request) const {
    const auto& changes = std::ranges::find(owners_, playerId, &Owner::Id)->Changes;
    const auto found = changes.find(request);
    return found != changes.end() ? found->second : 0;
  }

 private:
  /// Everything that can be counted.
  struct Holdings {
    Wealth Money;
    int64_t Copies = 0;  // of all units together

    bool operator==(const Holdings&) const = default;
    Holdings operator-(const Holdings& other) const { return {Money - other.Money, Copies - other.Copies}; }
    friend void PrintTo(const Holdings& holdings, std::ostream* stream) {
      PrintTo(holdings.Money, stream);
      *stream << ", " << holdings.Copies << " copies";
    }
  };
  struct Owner {
    std::string Id;
    std::string Token;
    server::Account Account;
    std::string LastRequest;
    std::map<std::string, int> Changes;  // by the kind of the request
  };

  static Holdings Measure(const server::Account& account) {
    Holdings holdings{GetWealth(account.wallet())};
    for (const dtos::inventory::Unit& unit : account.units()) holdings.Copies += unit.xp();
    return holdings;
  }

  static std::string KindOf(const server::AnsweredRequest& request) {
    const std::string& digest = request.digest();  // begins with the kind
    return digest.substr(0, digest.size() - server::Digest("").size());
  }

  /// What the player pays, and all that they are told to have got.
  Holdings Explain(const server::AnsweredRequest& request, const server::Account& after,
                   const server::Account& before) const {
    const std::string kind = KindOf(request);
    Holdings change = GetPrice(kind, after, before);
    const auto add = [&](const Wealth& wealth) { change.Money = change.Money + wealth; };
    FrameReader answers;
    answers.Append(request.answers());
    while (const auto payload = answers.Next()) {
      const NetworkMessage answer = NetworkMessage::Deserialize(*payload, {});
      if (answer.msgType == msgtypes::GachaReward) {
        const auto& key = answer.As<dtos::inventory::GachaReward>();
        // `GetPrice` takes a key that held gold alone for a pack of gold.
        if (kind == "Purchase") change = {{.Gems = -GetKey(Data().keys, key.keyid())->hardcurrencycost()}};
        add(GetWealth(key));
        for (const dtos::inventory::UnitReward& unit : key.units()) change.Copies += unit.count() - unit.overflow();
      } else if (answer.msgType == msgtypes::PlayReward) {
        add(GetWealth(answer.As<dtos::inventory::PlayReward>()));
      } else if (answer.msgType == msgtypes::LeagueRewardClaimValidated) {
        add(GetWealth(answer.As<dtos::league::LeagueRewardClaimValidated>()));
      } else if (answer.msgType == msgtypes::PurchaseBundleValidated) {
        const auto& packs = Data().store.hardcurrencypacks();
        const auto& id = answer.As<dtos::store::PurchaseBundleValidated>().id();
        add({.Gems = std::ranges::find(packs, id, &dtos::store::HCInAppPurchase::id)->hcamount()});
      }
    }
    return change;
  }

  /// With what the answers don't tell in numbers.
  Holdings GetPrice(const std::string& kind, const server::Account& after, const server::Account& before) const {
    const int32_t goldWon = after.wallet().soft_currency() - before.wallet().soft_currency();
    if (kind == "UnitLevelUp" || kind == "UnitRankUp") {
      for (int i = 0; i < before.units_size(); ++i) {
        const dtos::inventory::Unit& unit = before.units(i);
        if (after.units(i).level() == unit.level()) continue;
        const auto upgrade = GetNextUpgrade(Blueprint(unit.id()), unit.level(), Data().game.unitupgrades());
        return {{.Gold = -upgrade->SoftCurrency},
                -upgrade->Xp - (upgrade->RankUp ? upgrade->RankUp->scatalystcount() : 0)};
      }
    } else if (kind == "ForgeFinish") {
      for (int i = 0; i < before.forges_size(); ++i) {
        const int64_t readyAt = before.forges(i).readyat();
        if (after.forges(i).readyat() == readyAt) continue;
        const core::GachaKey* key = GetKey(Data().keys, before.forges(i).keyid());
        const int64_t left = readyAt == 0 ? key->forgetime() : readyAt - after.forges(i).readyat();
        return {{.Gems = -RushHardCurrencyCost(key->rushhcostperminute(), static_cast<int32_t>(left))}};
      }
    } else if (kind == "ClaimLoginReward" && after.lastloginrewardday() > before.lastloginrewardday()) {
      return {GetWealth(*GetReward(Data().loginRewards, before.loginrewardsclaimed()))};
    } else if (kind == "AllianceCreate") {
      return {{.Gold = -Data().alliance.alliancecreationprice()}};
    } else if (kind == "AllianceJoin" && goldWon > 0) {
      return {{.Gold = Data().alliance.firsttimejoingiftamount()}};
    } else if (kind == "Purchase" && goldWon > 0 && Measure(after).Copies == Measure(before).Copies) {
      return {{.Gold = goldWon, .Gems = -GetHardCurrencyPrice(Data().store.softcurrencypacks(), goldWon).value()}};
    } else if (kind == "Purchase" && after.unitoffer().endsutc() == before.unitoffer().endsutc()) {
      for (int i = 0; i < before.unitoffer().unitslisting_size(); ++i) {
        const dtos::store::UnitInAppPurchase& offered = before.unitoffer().unitslisting(i);
        const int32_t count = after.unitoffer().unitslisting(i).purchasedamount() - offered.purchasedamount();
        if (count == 0) continue;
        const auto* prices = GetCategory(Data().game.unitpurchases(), GetRarityType(Blueprint(offered.id())));
        return {{.Gold = -CalculateStorePrice(*prices, count, offered.purchasedamount()).value()}, count};
      }
    }
    return {};
  }

  const GameData& Data() const { return server_.Data().Data(); }
  const Entity* Blueprint(const std::string& id) const { return server_.Data().Blueprints().Get(id); }

  server::TestServer& server_;
  std::list<Owner> owners_;
  int64_t changeCount_ = 0;
};

}  // namespace game
