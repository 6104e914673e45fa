// What a map looks like must be how it plays.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "engine/models/ground.h"
#include "engine/models/model_renderer.h"
#include "engine/models/scatter.h"
#include "master_data/campaigns.h"
#include "simulation/match/game_model.h"
#include "simulation/match/player_faction.h"
#include "simulation/navigation/navigation_blocker_component.h"
#include "simulation/physics/collider_components.h"
#include "simulation/units/unit_tags.h"
#include "tests/client/battle/test_match.h"

namespace game {
namespace {

/// How far a shore may be from the edge of its water entity, and how much room a unit needs.
constexpr float LAND_TOLERANCE = 1;
/// All that is deployed or blocks the way lies within this distance of the middle, along both axes.
constexpr int LAND_REACH = 44;

Vector2 SeenFromAbove(const Fixed3& point) { return {static_cast<float>(point.X), static_cast<float>(point.Z)}; }

/// Negative inside.
float GetDistanceToBox(Vector2 point, Vector2 middle, Vector2 size) {
  const Vector2 outside = glm::abs(point - middle) - size / 2.0f;
  return std::max(outside.x, outside.y);
}

/// What the simulation says of a map.
class MapLayout {
 public:
  explicit MapLayout(GameModel& model) {
    for (Entity* entity : model.Scene()->Members()) {
      if (entity->HasComponent<FortressPieceComponent>()) buildings_.push_back(SeenFromAbove(GetPosition(entity)));
      if (entity->HasComponent<EnvironmentComponent>() && entity->HasComponent<NavigationBlockerComponent>()) {
        const Fixed3 size = entity->TryGetComponent<BoxColliderComponent>()->Size();
        waters_.push_back({SeenFromAbove(GetPosition(entity)), SeenFromAbove(size)});
      }
    }
    for (int32_t player = 0; player < model.PlayerCount(); ++player) {
      AddWaysFrom(model.GetPlayerFaction(player)->DeployArea);
    }
  }

  /// To the nearest metre: the deployment areas, and the straight ways from there to each building.
  const std::set<std::pair<int, int>>& Ways() const { return ways_; }

  float GetDistanceToWater(Vector2 point) const {
    float distance = LAND_REACH;
    for (const Water& water : waters_) distance = std::min(distance, GetDistanceToBox(point, water.Middle, water.Size));
    return distance;
  }

 private:
  struct Water {
    Vector2 Middle, Size;
  };

  void AddWaysFrom(const DeploymentArea& area) {
    for (int x = -LAND_REACH; x <= LAND_REACH; ++x) {
      for (int z = -LAND_REACH; z <= LAND_REACH; ++z) {
        if (!area.IsInDeployArea({x, z})) continue;
        ways_.emplace(x, z);
        if (x % 4 != 0 || z % 4 != 0) continue;
        for (const Vector2 building : buildings_) AddWay({x, z}, building);
      }
    }
  }

  /// It ends at the water, along which units then look for a crossing.
  void AddWay(Vector2 from, Vector2 to) {
    const float length = glm::distance(from, to);
    for (float walked = 0; walked < length; ++walked) {
      const Vector2 point = glm::round(glm::mix(from, to, walked / length));
      if (GetDistanceToWater(point) < 0) return;
      ways_.emplace(static_cast<int>(point.x), static_cast<int>(point.y));
    }
  }

  std::vector<Vector2> buildings_;
  std::vector<Water> waters_;
  std::set<std::pair<int, int>> ways_;
};

/// The places at which the land shows something else than the map has.
std::vector<std::string> CompareLand(const Ground& ground, const MapLayout& map) {
  const std::vector<Scatter::Spot>& woods = ground.Owner().FindChild("Woods")->GetComponent<Scatter>()->Spots();
  const auto landmarks = ground.Owner().FindChild("Landmarks")->GetComponentsInChildren<ModelRenderer>();
  std::vector<std::string> faults;
  const auto report = [&](const char* fault, Vector2 point) {
    faults.push_back(fmt::format("{} at {}, {}", fault, point.x, point.y));
  };

  for (const auto& [x, z] : map.Ways()) {
    const Vector2 point(x, z);
    if (map.GetDistanceToWater(point) > LAND_TOLERANCE && ground.Plan().GetInlandDistance(point) < -0.01f) {
      report("no land", point);
    }
    for (const Scatter::Spot& spot : woods) {
      if (glm::distance(spot.Position, point) < LAND_TOLERANCE) report("woods in the way", point);
    }
    for (const Ref<ModelRenderer>& landmark : landmarks) {
      const Bounds box = landmark->WorldBounds();
      const float distance = GetDistanceToBox(point, {box.Center().x, box.Center().z}, {box.Size().x, box.Size().z});
      if (distance < -LAND_TOLERANCE) report("a landmark in the way", point);
    }
  }
  for (int x = -LAND_REACH; x <= LAND_REACH; ++x) {
    for (int z = -LAND_REACH; z <= LAND_REACH; ++z) {
      const Vector2 point(x, z);
      if (map.GetDistanceToWater(point) <= -LAND_TOLERANCE && ground.Plan().GetInlandDistance(point) > 0) {
        report("no water", point);
      }
    }
  }
  // Beyond the painting its rim is stretched, which can't be seen only in open water.
  for (const Vector2 point : ground.Plan().Shore) {
    if (GetDistanceToBox(point, Vector2(0), Vector2(ground.Size())) > -16) report("shore near the rim", point);
  }
  return faults;
}

TEST(LandsTest, ShowWhereUnitsCanWalk) {
  ClientApp app;
  const GameData data = ReadGameData(BuildFolder() / "content");
  std::set<std::string> seen;
  for (const core::ZozizData* battle : GetSieges(data.campaigns)) {
    // The harder versions of a map only have more defenders.
    const std::string& name = battle->szozizid();
    if (name.ends_with("_hard") || name.ends_with("_insane") || !seen.insert(name).second) continue;
    SCOPED_TRACE(name);

    const TestMatch match(app, {.Battle = battle->uid()});
    match.Play(1, 32);
    const Ref<Ground> ground = match.View().Container()->GetComponentInChildren<Ground>();
    ASSERT_TRUE(ground);
    match.Change([&](GameModel& model) { EXPECT_THAT(CompareLand(*ground, MapLayout(model)), testing::IsEmpty()); });
  }
  EXPECT_FALSE(seen.empty());
}

}  // namespace
}  // namespace game
