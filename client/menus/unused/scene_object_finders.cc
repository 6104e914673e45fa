#include "client/menus/unused/scene_object_finders.h"

namespace game {

void SceneObjectFinderButton::Describe(Fields& fields) {
  SceneObjectFinderBase::Describe(fields);
  fields.Add("needsToBeInteractable", needsToBeInteractable_);
}

void SceneObjectFinderProfabHolder::Describe(Fields& fields) {
  SceneObjectFinderBase::Describe(fields);
  fields.Add("needsToHaveInstance", needsToHaveInstance_);
}

}  // namespace game
