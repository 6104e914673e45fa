// What testers can see of a battle's simulation.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "client/developer/battle/ground_marks.h"
#include "client/developer/battle/match_overlay.h"
#include "client/toolkit/debug_lines.h"

namespace game {

class Entity;
class Label;
class NavigationGrid;

/// Says above each unit what it is doing, and draws a line to where it walks.
///
///     GameAIVisualizer: {labelTemplate: thought.yaml}
class GameAIVisualizer final : public MatchOverlay {
 public:
  void Describe(Fields& fields) override;

 private:
  void Clear() override;
  void ReadMatch(GameModel& model) override;
  void Draw() override { walks_.Draw(); }
  void OnDisabled() override;
  void OnLateFrame() override;

  void HideUnusedLabels();
  void ShowThought(const Entity& entity, std::string_view name, Color color);
  /// The nearest place above a label's own at which it hides no other. None in a crowd.
  std::optional<Vector2> FindRoom(Vector2 place) const;

  Ref<SceneObject> labelTemplate_;
  std::vector<Ref<Label>> labels_;
  std::vector<Vector2> places_;  // of the labels that are shown, which come first
  GroundMarks walks_;
};

/// Draws the outlines of all colliders.
///
///     GameColliderVisualizer: {}
class GameColliderVisualizer final : public MatchOverlay {
 private:
  void Clear() override { outlines_.Clear(); }
  void ReadMatch(GameModel& model) override;
  void Draw() override;

  DebugLines outlines_;
};

/// Paints the cells of the navigation grid that walls block, and the path of each unit.
///
///     GameNavigationGridVisualizer: {}
///
/// A cell is red if its walls can be destroyed, green if they can also be jumped, and nearly black if neither. A path
/// is magenta, and green or red where it leads over or through a wall. Blue leads to the next point of the path.
class GameNavigationGridVisualizer final : public MatchOverlay {
 private:
  void Clear() override { marks_.Clear(); }
  void ReadMatch(GameModel& model) override;
  void Draw() override { marks_.Draw(); }

  void AddGrid(const NavigationGrid& grid);
  void AddPath(const Entity& entity);

  GroundMarks marks_;
};

}  // namespace game
