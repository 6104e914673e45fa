#pragma once

#include <vector>

#include "simulation/entities/component_cache.h"
#include "simulation/match/recordable.h"
#include "simulation/navigation/flock_member_component.h"
#include "simulation/navigation/navigation_system.h"

namespace game {

/// Keeps the units of a match from overlapping each other and walls.
class FlockSystem {
 public:
  FlockSystem(NavigationSystem* navigation, IReadOnlyEntitySet* entities)
      : navigation_(navigation), members_(entities) {}
  FlockSystem(const FlockSystem&) = delete;
  FlockSystem& operator=(const FlockSystem&) = delete;

  /// The last step of every frame: computes the forces between units and from walls, then applies them in the order in
  /// which the units were added. Calls MarkSafe on the handle between the two phases.
  void Update(IThreadInteruptable* interuptHandle = nullptr);

  void Dispose() { members_.Dispose(); }

 private:
  /// A snapshot of a member, taken while the forces are computed.
  struct Body {
    FlockMemberComponent* Member;
    Fixed2 Position;
    Fixed Radius;
    Fixed Weight;
    int32_t Index;  // in members_
    const Body* NextInCell = nullptr;
  };

  /// Also fills bodies_.
  void PushFromWalls();
  void PushEachOther();
  static bool AreTouching(const Body& a, const Body& b);
  static void PushApart(const Body& a, const Body& b);

  NavigationSystem* navigation_;
  ComponentCache<FlockMemberComponent> members_;
  std::vector<Body> bodies_;  // rebuilt in every frame
  std::vector<const Body*> touched_;
};

}  // namespace game
