#pragma once

#include <array>
#include <vector>

#include "simulation/entities/component_cache.h"
#include "simulation/match/recordable.h"
#include "simulation/navigation/flock_member_component.h"
#include "simulation/navigation/navigation_system.h"

namespace game {

/// Keeps the units of a match from standing in each other and in walls.
class FlockSystem {
 public:
  FlockSystem(NavigationSystem* navigation, IReadOnlyEntitySet* entities)
      : navigation_(navigation), members_(entities) {}
  FlockSystem(const FlockSystem&) = delete;
  FlockSystem& operator=(const FlockSystem&) = delete;

  /// The last step of every frame: pushes units apart and away from walls, then lets them give way in the order in
  /// which they came. In between, the handle is told that the match may be touched.
  void Update(IThreadInteruptable* interuptHandle = nullptr);

  void Dispose() { members_.Dispose(); }

 private:
  /// A member as it stands while all push each other.
  struct Body {
    FlockMemberComponent* Member;
    Fixed2 Position;
    Fixed Radius;
    int32_t Index;       // in the list of members
    int32_t NextInCell;  // another body, or none
  };

  // Only bodies in the same or in neighbouring cells can touch. Cells are as large as the largest body, and those that
  // are a multiple of the grid's size apart share their list.
  static constexpr int32_t GRID_SIZE = 32;
  static constexpr int32_t NONE = -1;

  void PushAll();
  static void PushApart(const Body& a, const Body& b);
  int32_t& FirstInCell(int32_t column, int32_t row) {
    return cells_[static_cast<size_t>((row & (GRID_SIZE - 1)) * GRID_SIZE + (column & (GRID_SIZE - 1)))];
  }

  NavigationSystem* navigation_;
  ComponentCache<FlockMemberComponent> members_;

  // Only of use within a step.
  std::vector<Body> bodies_;
  std::array<int32_t, GRID_SIZE * GRID_SIZE> cells_;
};

}  // namespace game
