#pragma once

#include "client/toolkit/displays/collection_display.h"
#include "schemas/campaigns.pb.h"

namespace game {

class DynamicLocalize;
class ResourceImageDisplay;

/// The card of an arena, on a `PvpArenaScreen`. Its animator has the int "State". menus/arena/card.yaml shows its
/// fields.
class ArenaDisplay final : public BaseObjectDisplay<Shared<core::Arena>> {
 public:
  static constexpr char PLAYER_RATING_RANGE_TERM[] = "arena_requiredrating_format";
  static constexpr char PLAYER_RATING_LIMIT_TERM[] = "arena_requiredrating_last_format";
  static constexpr char ANIM_PARAM_STATE[] = "State";
  enum class State { NotReady, Locked, Normal, Completed };

  void Describe(Fields& fields) override;
  /// As seen from the player's arena.
  State GetState() const;

 private:
  void OnCreated() override;
  void OnDataChanged() override;
  void ShowRatings();
  void ShowState();
  void Play();
  void ViewRewards();

  Ref<DynamicLocalize> title_, description_;
  Ref<DynamicLocalize> rankingThreshold_;
  Ref<DynamicLocalize> lockedText_;
  Ref<DynamicLocalize> lockedRating_;  // seen while the card only looks in from the side
  Ref<ResourceImageDisplay> image_;
};

///     ArenaCollectionDisplay: {elementTemplate: card.yaml}
class ArenaCollectionDisplay final : public BaseObjectCollectionDisplay<Shared<core::Arena>> {};

}  // namespace game
