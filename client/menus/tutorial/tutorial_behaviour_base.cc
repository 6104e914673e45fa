#include "client/menus/tutorial/tutorial_behaviour_base.h"

#include "engine/assets/codecs.h"

namespace game {

void TutorialBehaviourBase::Describe(Fields& fields) {
  fields.Add("isBehaviourEnabled", isBehaviourEnabled_);
  fields.Add("undoBehaviourOnDeactivate", undoBehaviourOnDeactivate_);
}

void TutorialBehaviourBase::Activate(TutorialStep& step) {
  if (!isBehaviourEnabled_) return;
  step_ = &step;
  ExecuteBehaviour();
}

void TutorialBehaviourBase::Deactivate() {
  if (!isBehaviourEnabled_) return;
  if (undoBehaviourOnDeactivate_) UndoBehaviour();
  step_ = nullptr;
}

}  // namespace game
