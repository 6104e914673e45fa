/*
 * Chooses places for scenery on a ground and bakes copies of the models into one mesh for each
 * square that holds any. On creation a temporary finder makes the list of spots, group after
 * group, and each spot then adds vertices to the tile under it. Drawing only walks the tiles.
 * Spots, vertices and covers are in the object's own space, and its transform is applied when they
 * are drawn or measured. Random draws come from generators started with the seed, so their order
 * is part of the result.
 */
#include "engine/models/scatter.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>
#include <glm/gtc/matrix_transform.hpp>
#include <map>
#include <stdexcept>
#include <utility>

#include "engine/assets/codecs.h"
#include "engine/core/chance.h"
#include "engine/math/rotations.h"
#include "engine/models/ground.h"
#include "engine/models/model_resources.h"
#include "engine/models/shadow_map.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace game {
namespace {

constexpr float SCATTER_TILE_SIZE = 46;
// This is an average over the group, not a limit for one spot: a group of 60 may use 2400 tries in
// all.
constexpr int TRIES_FOR_EACH_SPOT = 40;

bool IsInAnyArea(const std::vector<Rect>& areas, Vector2 point) {
  return std::ranges::any_of(areas, [&](const Rect& area) { return area.Contains(point); });
}

/// Chooses where the models of one group after another stand.
class SpotFinder {
 public:
  // Does all the work at once, in the order of the groups. Strewn models keep away from the spots
  // of earlier groups, so those listed first get the best choice. Everything but the clearing is
  // held by reference and has to outlive the finder.
  SpotFinder(const Ground& ground, const std::vector<Scatter::Group>& groups, const std::vector<Rect>& keepClear,
             const std::vector<Vector2>& clearing, uint32_t seed)
      : ground_(ground), groups_(groups), keepClear_(keepClear), clearing_{.Shore = clearing, .Roads = {}} {
    for (size_t i = 0; i < groups.size(); ++i) {
      // A group without a model still keeps its index, which spots store and which goes into the
      // seeds.
      if (!groups[i].Shown) continue;
      // Each strewn group has its own generator, so a new count in one doesn't shift the draws of
      // the next. With seed 1, group 2 starts from 1002.
      groups[i].LinesShore ? LineShore(i) : Strew(i, Chance(seed * 1000 + static_cast<uint32_t>(i)));
    }
  }

  std::vector<Scatter::Spot> TakeResult() { return std::move(spots_); }

 private:
  // These models are not tested against other spots, roads or the inland range. Those left out are
  // not replaced.
  void LineShore(size_t groupIndex) {
    const std::vector<Vector2>& shore = ground_.Plan().Shore;
    const auto next = [&](size_t i) { return shore[(i + 1) % shore.size()]; };
    float length = 0;
    for (size_t i = 0; i < shore.size(); ++i) length += glm::distance(shore[i], next(i));
    const Scatter::Group& group = groups_[groupIndex];
    // An empty shore has length 0. A negative count would give a negative step, with which the
    // inner loop would never end.
    if (length == 0 || group.Count <= 0) return;
    const float step = length / static_cast<float>(group.Count);
    float ahead = step / 2;  // from the start of the side to the next spot
    for (size_t i = 0; i < shore.size(); ++i) {
      const float side = glm::distance(shore[i], next(i));
      // With a step of 10, the first spot is at 5. On a side of length 12 it is placed, the next
      // would be at 15, and so 3 remain to go on the following side.
      for (; ahead < side; ahead += step) {
        const Vector2 point = glm::mix(shore[i], next(i), ahead / side);
        const bool isWanted = group.Areas.empty() || IsInAnyArea(group.Areas, point);
        if (isWanted && !IsKeptClear(group, point)) spots_.push_back({groupIndex, point});
      }
      ahead -= side;
    }
  }

  void Strew(size_t groupIndex, Chance chance) {
    const Scatter::Group& group = groups_[groupIndex];
    const auto clumpCount = static_cast<size_t>(group.Clumps);
    // The maximum avoids a division by zero without clumps. For 60 models of radius 1.4 in 6
    // clumps, 10 share a clump of radius 8.9, and their circles cover a quarter of its area.
    const auto modelsInClump = static_cast<float>(group.Count / std::max(1, group.Clumps));
    const float clumpRadius = 2 * group.Radius * std::sqrt(modelsInClump);
    std::vector<Vector2> clumps;  // the first models stand in their middles
    for (int placed = 0, tries = 0; placed < group.Count && tries / TRIES_FOR_EACH_SPOT < group.Count; ++tries) {
      // Until all clumps have a middle, points come from the whole areas. Only then is a middle
      // picked by index, so the list is full by that time.
      const bool startsClump = clumps.size() < clumpCount;
      const Vector2 point = clumpCount == 0 || startsClump
                                ? GetPointAnywhere(group, chance)
                                : GetPointNear(clumps[chance.Index(clumpCount)], clumpRadius, chance);
      if (!HasRoom(group, point)) continue;
      if (startsClump) clumps.push_back(point);
      spots_.push_back({groupIndex, point});
      ++placed;
    }
  }

  Vector2 GetPointAnywhere(const Scatter::Group& group, Chance& chance) const {
    const float size = ground_.Size();
    // An area is picked by its index, not by its size, so small areas get denser than large ones.
    const Rect area =
        group.Areas.empty() ? Rect{-size / 2, -size / 2, size, size} : group.Areas[chance.Index(group.Areas.size())];
    // Braces evaluate the two draws from left to right. In parentheses their order would be open,
    // and a seed could give other places elsewhere.
    return area.Min() + area.Size() * Vector2{chance.Value(), chance.Value()};
  }

  static Vector2 GetPointNear(Vector2 middle, float radius, Chance& chance) {
    // The distance is used without a square root, so models crowd toward the middle of the clump.
    const float angle = chance.Between(0, glm::two_pi<float>()), distance = radius * chance.Value();
    return middle + distance * Vector2{std::cos(angle), std::sin(angle)};
  }

  bool IsKeptClear(const Scatter::Group& group, Vector2 point) const {
    // The distance is negative outside the clearing's outline. With radius 1.4, a point 1 outside
    // has -1 and is refused, while one 2 outside is allowed. The rectangles only test the point
    // itself.
    return IsInAnyArea(keepClear_, point) ||
           (!clearing_.Shore.empty() && clearing_.GetInlandDistance(point) > -group.Radius);
  }

  bool HasRoom(const Scatter::Group& group, Vector2 point) const {
    const auto isNear = [&](const Scatter::Spot& other) {
      const Vector2 way = other.Position - point;
      const float room = group.Radius + groups_[other.GroupIndex].Radius;
      // Squares are compared to save the root. Radii of 1.4 and 0.5 keep two models at least 1.9
      // apart, and exactly 1.9 is allowed.
      return glm::dot(way, way) < room * room;
    };
    // The cheapest test comes first, as most points of a dense group are tried in vain.
    if (std::ranges::any_of(spots_, isNear) || IsKeptClear(group, point)) return false;
    const GroundPlan& plan = ground_.Plan();
    const float inland = plan.GetInlandDistance(point);
    return inland >= group.Inland.x && inland <= group.Inland.y &&
           std::min(plan.GetRoadDistance(point, false), plan.GetRoadDistance(point, true)) >= group.Radius;
  }

  const Ground& ground_;
  const std::vector<Scatter::Group>& groups_;
  const std::vector<Rect>& keepClear_;
  const GroundPlan clearing_;  // as an island, to measure distances from its outline
  // Also what new points are tested against, so it has to keep the spots of all earlier groups.
  std::vector<Scatter::Spot> spots_;
};

/// Appends a copy of the group's model, with a turn, a size and a colour of its own. Returns the box around it.
Bounds AppendScattered(const Scatter::Group& group, Vector2 place, Chance& chance, MeshData* tile) {
  // Turn, scale, brightness and colour are drawn in this order from a generator that all spots
  // share. One more draw here changes the look of every later model.
  const glm::mat3 turn = glm::mat3_cast(FromEulerAngles({0, chance.Between(0, 360), 0}));
  const float scale = chance.Between(group.Scale.x, group.Scale.y);
  const float brightness = chance.Between(0.9f, 1.05f);
  const Color shade{brightness, brightness, brightness, 0};  // no opacity, so that no team colour is added later
  const Color teamShade = shade * (group.Colors.empty() ? ToColor(group.Shown->Traits().TeamColor)
                                                        : group.Colors[chance.Index(group.Colors.size())]);

  const MeshData& model = group.Shown->GetMesh(Detail::Coarse).Data();
  // Read before the vertices are added, because the model's indices are shifted by it: in a tile
  // with 500 vertices, index 3 becomes 503.
  const auto first = static_cast<uint32_t>(tile->Positions.size());
  for (size_t i = 0; i < model.Positions.size(); ++i) {
    tile->Positions.push_back(turn * model.Positions[i] * scale + Vector3(place.x, group.Height, place.y));
    // The scale is the same on all axes, so normals need only the turn.
    tile->Normals.push_back(turn * model.Normals[i]);
    tile->Colors.push_back(ToColor32(ToColor(model.Colors[i]) * (model.Colors[i].a > 0 ? teamShade : shade)));
  }
  tile->Uv0.insert(tile->Uv0.end(), model.Uv0.begin(), model.Uv0.end());
  for (const uint32_t index : model.Indices) tile->Indices.push_back(first + index);
  const Vector3 bottom(place.x, group.Height, place.y);
  return TransformBounds(glm::scale(glm::translate(Matrix4(1), bottom) * Matrix4(turn), Vector3(scale)),
                         group.Shown->RestBounds());
}

}  // namespace

void Scatter::Group::Describe(Fields& fields) {
  fields.Add("model", Shown);
  fields.Add("count", Count);
  fields.Add("areas", Areas);
  fields.Add("inland", Inland);
  fields.Add("radius", Radius);
  fields.Add("clumps", Clumps);
  fields.Add("scale", Scale);
  fields.Add("colors", Colors);
  fields.Add("linesShore", LinesShore);
  fields.Add("height", Height);
}

void Scatter::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields.Add("seed", seed_);
  fields.Add("castsShadow", castsShadow_);
  fields.Add("keepClear", keepClear_);
  fields.Add("clearing", clearing_);
  fields.Add("groups", groups_);
}

void Scatter::OnCreated() {
  const Ref<Ground> ground = GetComponentInParents<Ground>();
  if (!ground) throw std::logic_error("[Scatter] There is no Ground on its object or above it.");
  if (!SharedMaterial()) SetSharedMaterial(&ModelResources::Current().Solid(ModelStyle::Scenery));
  // Spots refer to groups by index, so the groups have to keep their order from here on.
  spots_ = SpotFinder(*ground, groups_, keepClear_, clearing_, seed_).TakeResult();

  Chance chance(seed_);
  std::map<std::pair<int, int>, size_t> tileAt;
  for (const Spot& spot : spots_) {
    // Rounding down matters left of the origin: -10 falls into cell -1, while cutting off the
    // fraction would put it into cell 0 with +10.
    const glm::ivec2 cell = glm::floor(spot.Position / SCATTER_TILE_SIZE);
    // The size is the index that a new tile is about to get. For a known cell it is ignored, and
    // the stored index is used.
    const auto [found, isNew] = tileAt.try_emplace({cell.x, cell.y}, tiles_.size());
    if (isNew) tiles_.push_back({.Shape = CreateAsset<Mesh>(), .Covers = {}});
    Tile& tile = tiles_[found->second];
    const Bounds box = AppendScattered(groups_[spot.GroupIndex], spot.Position, chance, &tile.Shape->Edit());
    if (box.Size().y >= DrawList::LEAST_COVER_HEIGHT) tile.Covers.push_back(box);
  }
}

void Scatter::OnEnabled() {
  Renderer::OnEnabled();
  if (castsShadow_) ModelResources::Current().NoteSceneryChange();
}

void Scatter::OnDisabled() {
  Renderer::OnDisabled();
  if (castsShadow_) ModelResources::Current().NoteSceneryChange();
}

Bounds Scatter::WorldBounds() const {
  // Starts from the first tile, since an empty box would pull the origin into the result.
  Bounds box = tiles_.empty() ? Bounds{} : tiles_[0].Shape->GetBounds();
  for (const Tile& tile : tiles_) box = Encapsulate(box, tile.Shape->GetBounds());
  return TransformBounds(GetTransform().LocalToWorld(), box);
}

void Scatter::AddDrawCalls(DrawList& list) {
  if (!castsShadow_ && IsShadowCamera(list.GetCamera())) return;
  const Matrix4& toWorld = GetTransform().LocalToWorld();
  for (const Tile& tile : tiles_) {
    const Bounds box = TransformBounds(toWorld, tile.Shape->GetBounds());
    if (!list.IsVisible(box)) continue;
    AddMesh(list, *tile.Shape, toWorld, box.Center());
    for (const Bounds& cover : tile.Covers) list.AddCover(TransformBounds(toWorld, cover));
  }
}

}  // namespace game
