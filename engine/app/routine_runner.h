#pragma once

#include "engine/scene/scene_component.h"

namespace game {

/// Runs routines for objects that are no components. It is made when it is first needed, and outlives scenes and
/// resets of the services. A routine that is a member of an object still ends with that object.
class RoutineRunner final : public SceneComponent {
 public:
  static RoutineHandle Run(Routine routine);
  static void Stop(const RoutineHandle& routine) { routine.Stop(); }
};

}  // namespace game
