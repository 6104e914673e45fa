#pragma once

#include "client/flow/screen_parts.h"
#include "engine/scene/scene_component.h"
#include "schemas/campaigns.pb.h"

namespace game {

class ArenaCollectionDisplay;
class ArmySelector;
class LeagueBanner;
class ScrollRectPaginator;

/// Where a ranked match starts: the league, the arenas, and the player's army. menus/arena/arena.yaml shows its fields.
/// Its animator has the bool "ShowBanner".
class PvpArenaScreen final : public SceneComponent, public IEventSender {
 public:
  static constexpr char VIEW_REWARDS_EVENTNAME[] = "Rewards";
  static constexpr char RANKED_MATCH_EVENTNAME[] = "PlayRanked";
  static constexpr char INCOMPLETE_ARMY_EVENTNAME[] = "IncompleteArmy";

  void Describe(Fields& fields) override;
  /// Turns back to the player's arena, which is where the match will be, and then leaves for it.
  void Play();
  void OpenArenaRewards(const core::Arena& arena);

 private:
  void OnStart() override;
  void ShowArenas();
  void ShowCurrentLeague();
  Routine ToMatchMaking();

  Ref<SceneObject> inputBlocker_;
  Ref<LeagueBanner> leagueBanner_;
  Ref<ArenaCollectionDisplay> arenaLibrary_;
  Ref<ScrollRectPaginator> arenaPaginator_;
  Ref<ArmySelector> armySelector_;
};

}  // namespace game
