#pragma once

#include "client/battle/view/base_interpolator.h"
#include "simulation/match/faction_member_component.h"

namespace game {

class FactionInterpolator final : public BaseInterpolator<FactionMemberComponent> {
 public:
  FactionInterpolator(GameView& view, GameViewItem& viewItem) : BaseInterpolator(view, viewItem) { ShowOnlyChanges(); }

  /// Raised when the faction becomes known, and when it changes.
  Signal<> Updated;

  int32_t FactionID() const { return factionID_; }
  bool IsFactionKnown() const { return factionID_ != FactionMemberComponent::UNKNOWN_FACTION_ID; }
  /// Whether the entity belongs to the local player.
  bool LocalFaction() const;

  int Priority() const override { return 10; }

 private:
  void SetValue(const FactionMemberComponent& value) override;

  int32_t factionID_ = FactionMemberComponent::UNKNOWN_FACTION_ID;
};

}  // namespace game
