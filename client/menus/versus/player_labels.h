#pragma once

#include "client/player/leagues/league_service.h"
#include "client/toolkit/displays/collection_display.h"
#include "client/toolkit/text/player_name_display.h"
#include "schemas/players.pb.h"

// Labels that say who a player is, and how they stand.

namespace game {

class DynamicLocalize;
class Label;

/// The name and the rating of one participant of a match.
///
///     ZozizPlayerDisplay: {playerName: Name, playerElo: Rating}    # the name has a PlayerNameDisplay
class ZozizPlayerDisplay final : public BaseObjectDisplay<core::ZozizPlayer> {
 public:
  void Describe(Fields& fields) override;
  void SetPlayerData(const std::string& name, int32_t rating);

 private:
  void OnDataChanged() override;

  Ref<PlayerNameDisplay> playerName_;
  Ref<Label> playerElo_;
};

class ZozizPlayerCollectionDisplay final : public BaseObjectCollectionDisplay<core::ZozizPlayer> {};

/// The local player's place in a league. The usual term also tells how many members the league has.
///
///     PlayerRankDisplay: {rankDisplay: Rank, term: menu_rank}    # by default Rank is the DynamicLocalize beside it
class PlayerRankDisplay final : public BaseObjectDisplay<Shared<League>> {
 public:
  static constexpr char LOCALIZATION_TERM[] = "leaderboard_rank_format";

  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;

  Term term_{LOCALIZATION_TERM};
  Ref<DynamicLocalize> rankDisplay_;
};

/// Keeps the local player's rating on the `Label` beside it.
class UserRatingDisplay final : public SceneComponent {
 public:
  void SetRating();

 private:
  void OnCreated() override;
};

/// Keeps the local player's name on the `Label` beside it.
class UserNameDisplay final : public PlayerNameDisplay {
 private:
  void OnCreated() override;
  void ShowName();
};

}  // namespace game
