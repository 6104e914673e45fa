// The table of a league, as a panel for each band of ranks that gets the same prize.
#pragma once

#include <vector>

#include "client/flow/screen_parts.h"
#include "client/menus/keys/key_styles.h"
#include "client/player/leagues/league_service.h"
#include "client/toolkit/displays/collection_display.h"

namespace game {

class CountdownTimer;
class DynamicLocalize;
class Image;
class Label;
class LeagueMemberCollectionDisplay;

struct LeaderboardTier {
  bool HasRewards() const { return !Rewards.empty() || Prize != Wealth(); }

  int32_t Number = 0;  // from 1
  int32_t FromRank = 0;
  int32_t ToRank = 0;
  std::vector<core::KeyType> Rewards;
  std::vector<dtos::league::LeagueMember> Members;  // in the order of the table
  Wealth Prize;
};

/// A tier for each band of the league, so that everybody sees what they can win, and a last one if there are members
/// below all bands. If the last band has no keys, it goes on to the end of the table. While nobody has a rank, there
/// are no tiers.
std::vector<LeaderboardTier> CreateTiersFromLeague(const dtos::league::League& league);

/// menus/leagues/tier.yaml shows its fields.
class LeaderboardTierDisplay final : public BaseObjectDisplay<LeaderboardTier> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;
  void DisplayKeys();

  Ref<Label> tierTitle_;
  Ref<Image> emblem_;
  std::vector<Ref<Sprite>> emblems_;  // of the first tiers; the last one is for all others too
  Ref<KeyStyleLibrary> keyStyles_;
  Ref<Image> keyIcon_;
  // Those that say 0 are hidden, together with the object that holds them.
  Ref<DynamicLocalize> keyAmount_, hardCurrency_, softCurrency_;
  Ref<SceneObject> noRewards_;
  Ref<SceneObject> champion_;       // fills the first panel while it is nearly empty
  Ref<DynamicLocalize> freeRanks_;  // takes the place of the list while nobody is in it
  Ref<LeagueMemberCollectionDisplay> tierMembersDisplay_;
};

///     LeaderboardDisplay: {elementTemplate: tier.yaml}
class LeaderboardDisplay final : public BaseObjectCollectionDisplay<LeaderboardTier> {};

/// Shows the league that it is opened with, or else the player's own, and the player's row in it. While it is open it
/// follows the matches that others play.
///
///     LeagueLeaderboardScreen: {timer: Countdown, leaderboard: Tiers, noMembers: Empty}
class LeagueLeaderboardScreen final : public BaseObjectDisplay<Shared<League>>, public IInputReceiver {
 public:
  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;

 private:
  void OnStart() override;
  void OnDataChanged() override;
  void ShowNewTable();
  void FindOwnRow();
  Routine KeepUpToDate();

  Ref<CountdownTimer> timer_;
  Ref<LeaderboardDisplay> leaderboard_;
  Ref<SceneObject> noMembers_;
};

}  // namespace game
