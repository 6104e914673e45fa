#include "client/developer/battle/visualizers.h"

#include <algorithm>
#include <cmath>

#include "base/text.h"
#include "client/battle/effects/material_utils.h"
#include "client/battle/input/world_marker.h"
#include "client/toolkit/fixed_conversions.h"
#include "client/toolkit/shape_outlines.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/rect_transform.h"
#include "engine/effects/immediate_drawing.h"
#include "engine/graphics/camera.h"
#include "engine/scene/instantiate.h"
#include "engine/text/label.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/game_model.h"
#include "simulation/navigation/brains.h"
#include "simulation/navigation/navigation_agent_component.h"
#include "simulation/physics/collider_components.h"

namespace game {
namespace {

constexpr Color GREEN{0, 1, 0, 1};
constexpr Color RED{1, 0, 0, 1};
constexpr Color BLUE{0, 0, 1, 1};
constexpr Color MAGENTA{1, 0, 1, 1};
constexpr Color DARK{0.05f, 0.03f, 0.12f, 1};

constexpr float PATH_WIDTH = 0.25f;
constexpr float WALK_WIDTH = 0.16f;
constexpr Vector2 LABEL_SIZE{190, 25};  // of the longest

/// The same for an entity through the whole match.
Color GetEntityColor(const Entity& entity) {
  return GetRandomColor(std::max(ParseNumber<int32_t>(entity.UID()).value_or(0), 0));
}

/// What a tester wants to read: the running leaf of the tree, and not the nodes that lead to it.
std::string_view GetThought(const std::vector<const BaseNode*>& nodes) {
  const auto found = std::ranges::find_if(nodes, [](const BaseNode* node) {
    return node->IsRunning() && !dynamic_cast<const IBrain*>(node) && !dynamic_cast<const CompositeNode*>(node);
  });
  return found == nodes.end() ? "" : (*found)->Name();
}

Color GetCellColor(const NavigationCell& cell, bool isOdd) {
  Color color;
  if (cell.IsDestructable()) {
    color = cell.IsJumpable() ? Color{0, 1, 0, 0.15f} : Color{1, 0, 0, 0.2f};
  } else {
    color = cell.IsJumpable() ? Color{0, 0.1f, 0, 0.7f} : Color{0.1f, 0, 0, 0.7f};
  }
  return isOdd ? color * Color{1.5f, 1.5f, 1.5f, 1.5f} : color;  // like a chessboard, so that cells can be counted
}

Color GetStepColor(WaypointType type) {
  if (type == WaypointType::Jump) return GREEN;
  return type == WaypointType::Destroy ? RED : MAGENTA;
}

}  // namespace

void GameAIVisualizer::Describe(Fields& fields) { fields.Add("labelTemplate", labelTemplate_); }

void GameAIVisualizer::OnDisabled() {
  MatchOverlay::OnDisabled();
  HideUnusedLabels();
}

void GameAIVisualizer::OnLateFrame() {
  MatchOverlay::OnLateFrame();
  HideUnusedLabels();  // all of them once the battle is over
}

void GameAIVisualizer::HideUnusedLabels() {
  for (size_t i = places_.size(); i < labels_.size(); ++i) {
    if (labels_[i]) labels_[i]->Owner().SetActive(false);
  }
}

void GameAIVisualizer::Clear() {
  walks_.Clear();
  places_.clear();
}

void GameAIVisualizer::ReadMatch(GameModel& model) {
  for (const Entity* entity : *model.ActiveEntities()) {
    for (const IBrain* brain : entity->GetComponents<IBrain>()) {
      const std::vector<const BaseNode*> nodes = brain->AllNodes();
      const Color color = GetEntityColor(*entity);
      ShowThought(*entity, GetThought(nodes), color);
      for (const BaseNode* node : nodes) {
        const auto* walk = dynamic_cast<const MoveToTargetNode*>(node);
        if (!walk || !walk->IsRunning()) continue;
        walks_.AddBand(ToVector2(GetPosition(entity).XZ()), ToVector2(walk->WalkTarget()), WALK_WIDTH, color);
      }
    }
  }
}

void GameAIVisualizer::ShowThought(const Entity& entity, std::string_view name, Color color) {
  const Ref<Camera> camera = Camera::Main();
  const Vector3 top = ToVector3(GetPosition(&entity) + Fixed3::Up * (GetHealthBarOffset(&entity) + 1));
  if (name.empty() || !camera || camera->WorldToViewportPoint(top).z <= 0) return;  // behind the camera
  const size_t index = places_.size();
  if (index == labels_.size()) labels_.push_back(Instantiate(*labelTemplate_, &Owner())->GetComponent<Label>());
  Label& label = *labels_[index];
  RectTransform& rect = GetRectTransform(label);
  PlaceOverWorldPoint(rect, *camera, top);
  const std::optional<Vector2> place = FindRoom(rect.LocalPosition());
  if (!place) return;
  places_.push_back(*place);
  rect.SetLocalPosition(Vector3(*place, 0));
  label.Owner().SetActive(true);
  label.SetText(name);
  label.SetColor(color);
  label.SetOutlineColor(Luminance(color).r > 0.35f ? DARK : WHITE);
}

std::optional<Vector2> GameAIVisualizer::FindRoom(Vector2 place) const {
  const float highest = place.y + 5 * LABEL_SIZE.y;
  const auto isHidden = [&](Vector2 other) {
    return std::abs(other.x - place.x) < LABEL_SIZE.x && std::abs(other.y - place.y) < LABEL_SIZE.y - 1;
  };
  while (place.y < highest) {
    const auto other = std::ranges::find_if(places_, isHidden);
    if (other == places_.end()) return place;
    place.y = other->y + LABEL_SIZE.y;
  }
  return std::nullopt;
}

void GameColliderVisualizer::ReadMatch(GameModel& model) {
  outlines_.Tint = GREEN;
  outlines_.CircleStep = 15;
  for (const Entity* entity : *model.ActiveEntities()) {
    for (ICollider3D* collider : entity->GetComponents<ICollider3D>()) {
      if (auto* sphere = dynamic_cast<SphereColliderComponent*>(collider)) {
        DrawDebugLines(outlines_, sphere->GetSphere());
      } else if (auto* capsule = dynamic_cast<CapsuleColliderComponent*>(collider)) {
        DrawDebugLines(outlines_, capsule->GetCapsule());
      } else if (auto* box = dynamic_cast<BoxColliderComponent*>(collider)) {
        DrawDebugLines(outlines_, box->GetBox());
      }
    }
  }
}

void GameColliderVisualizer::Draw() {
  ImmediateDrawing& drawing = ImmediateDrawing::Current();
  drawing.SetPass(MaterialUtils::BlendInfrontMaterial());
  drawing.Begin(ImmediateDrawing::Mode::Lines);
  for (const DebugLines::Line& line : outlines_.Lines()) {
    drawing.SetColor(line.Tint);
    drawing.AddVertex(line.From);
    drawing.AddVertex(line.To);
  }
  drawing.End();
}

void GameNavigationGridVisualizer::ReadMatch(GameModel& model) {
  AddGrid(model.Navigation()->Grid());
  for (const Entity* entity : *model.ActiveEntities()) AddPath(*entity);
}

void GameNavigationGridVisualizer::AddGrid(const NavigationGrid& grid) {
  for (uint8_t x = 0; x < grid.Width(); ++x) {
    for (uint8_t y = 0; y < grid.Height(); ++y) {
      const NavigationCell& cell = grid.GetCell({x, y});
      if (!cell.IsBlocked()) continue;
      marks_.AddSquare(ToVector2(grid.GetPosition({x, y})), static_cast<float>(grid.Size()),
                       GetCellColor(cell, (x + y) % 2 == 1));
    }
  }
}

void GameNavigationGridVisualizer::AddPath(const Entity& entity) {
  for (const auto* agent : entity.GetComponents<NavigationAgentComponent>()) {
    const std::vector<NavigationWaypoint>& path = agent->CurrentPath();
    if (path.size() < 2) continue;
    for (size_t i = 1; i < path.size(); ++i) {
      marks_.AddBand(ToVector2(path[i - 1].Position), ToVector2(path[i].Position), PATH_WIDTH,
                     GetStepColor(path[i - 1].WayPointType));
    }
    marks_.AddBand(ToVector2(GetPosition(&entity).XZ()), ToVector2(agent->WalkTarget().Position), PATH_WIDTH, BLUE);
  }
}

}  // namespace game
