#pragma once

#include "client/toolkit/buttons/animated_button.h"
#include "client/toolkit/displays/collection_display.h"
#include "schemas/protocol/league.pb.h"

namespace game {

class Label;
class PlayerNameDisplay;

/// One row of a league's table.
///
///     LeaderboardEntryDisplay:
///       rank: Rank
///       playerName: Name
///       rating: Rating
///       highlightColor: "#FFD84A"
///       highlightChanged: [Own.SetActive]
class LeaderboardEntryDisplay final : public BaseObjectDisplay<dtos::league::LeagueMember>, public IHighlightable {
 public:
  void Describe(Fields& fields) override;
  bool Highlighted() const override { return highlighted_; }
  void SetHighlighted(bool isHighlighted) override;

 private:
  void OnDataChanged() override;

  Ref<Label> rank_;
  Ref<PlayerNameDisplay> playerName_;
  Ref<Label> rating_;
  Color highlightColor_ = WHITE;
  WiredEvent<bool> highlightChanged_;
  bool highlighted_ = false;
  std::vector<Color> normalColors_;
};

/// Rows of a league's table, with the local player's highlighted.
class LeagueMemberCollectionDisplay final
    : public BaseObjectCollectionDisplay<dtos::league::LeagueMember, LeaderboardEntryDisplay> {
 private:
  void OnRebuilt() override;
};

}  // namespace game
