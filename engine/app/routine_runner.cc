/*
 * Starts routines on a component that the current App keeps among its globals, so different Apps
 * never share one.
 */
#include "engine/app/routine_runner.h"

#include <utility>

#include "engine/app/app.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace game {

RoutineHandle RoutineRunner::Run(Routine routine) {
  // This is a reference into the globals, so the assignment below is what later calls find.
  Ref<RoutineRunner>& createdInstance = App::Current().Global<Ref<RoutineRunner>>();
  if (!createdInstance) {
    const Ref<SceneObject> object = SceneObject::Create("RoutineRunner");
    object->KeepAcrossScenes();
    createdInstance = object->AddComponent<RoutineRunner>();
  }
  return createdInstance->Start(std::move(routine));
}

}  // namespace game
