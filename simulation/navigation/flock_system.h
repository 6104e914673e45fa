#pragma once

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
    int32_t Index;  // in the list of members
    const Body* NextInCell = nullptr;
  };

  /// Also notes where everybody stands.
  void PushFromWalls();
  void PushEachOther();
  static void PushApart(const Body& a, const Body& b);

  NavigationSystem* navigation_;
  ComponentCache<FlockMemberComponent> members_;
  std::vector<Body> bodies_;  // made anew in each step
};

}  // namespace game
