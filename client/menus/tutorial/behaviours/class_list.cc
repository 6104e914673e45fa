#include "client/menus/tutorial/behaviours/class_list.h"

#include "client/menus/tutorial/behaviours/drag_behaviours.h"
#include "client/menus/tutorial/behaviours/popup_behaviours.h"
#include "client/menus/tutorial/behaviours/tooltip_behaviours.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterTutorialBehaviours(ClassRegistry& classes) {
  classes.Register<TutorialBehaviourEquipUnitDragAnimation>();
  classes.Register<TutorialBehaviourPopup>();
  classes.Register<TutorialBehaviourReturnToMainTooltip>();
  classes.Register<TutorialBehaviourTooltip>();
}

}  // namespace game
