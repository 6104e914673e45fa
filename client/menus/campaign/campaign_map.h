#pragma once

#include <set>
#include <vector>

#include "client/menus/campaign/zoziz_map_path.h"
#include "client/menus/campaign/zoziz_node.h"

namespace game {

class MapLand;
class ScrollView;

/// The sieges of a difficulty, as its map shows them.
struct ZozizMapData {
  int32_t Campaign = 0;
  int32_t Sieges = 0;
  int32_t Current = -1;  // none can be played
  int32_t Difficulty = 0;
  /// Otherwise all sieges can be played.
  bool FollowCampaignProgress = true;
  CampaignType Type = CampaignType::PVECampaign;
  std::set<int32_t> SiegesWithGoodRewards;
};

/// A map that is larger than the screen, with the sieges as the children of "Sieges", and the ways between them as
/// those of "Paths". It becomes the content of the scroll view above it. menus/campaign/map.yaml shows its fields.
class CampaignMap final : public BaseObjectDisplay<ZozizMapData> {
 public:
  void Describe(Fields& fields) override;
  /// Plays what has been won since: the siege, the way to the next one, and that one.
  Routine UpdateData(ZozizMapData data) override;

  /// Null if there is no such siege.
  const ZozizNodeDisplay* GetNode(int32_t siege) const;
  /// The scroll view's normalised position for a point in the map's own space.
  Vector2 GetScrollRectPosition(Vector2 point) const;
  Routine MoveScrollRect(Vector2 target, float seconds);

 private:
  void OnCreated() override;
  void OnDataChanged() override;
  ZozizNodeData MakeNode(int32_t siege) const;
  Vector2 GetPlace(int32_t siege) const;

  Ref<MapLand> land_;
  Vector2 focus_{0};  // where the view shows the current siege, from its centre
  std::vector<Ref<ZozizNodeDisplay>> zozizNodeDisplays_;
  std::vector<Ref<ZozizMapPath>> paths_;
  Ref<ScrollView> scrollRect_;
};

}  // namespace game
