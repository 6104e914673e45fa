#include "client/menus/tutorial/behaviours/class_list.h"

#include "client/menus/tutorial/behaviours/acting_behaviours.h"
#include "client/menus/tutorial/behaviours/changing_behaviours.h"
#include "client/menus/tutorial/behaviours/drag_behaviours.h"
#include "client/menus/tutorial/behaviours/placing_behaviours.h"
#include "client/menus/tutorial/behaviours/popup_behaviours.h"
#include "client/menus/tutorial/behaviours/tooltip_behaviours.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterTutorialBehaviours(ClassRegistry& classes) {
  classes.Register<TutorialBehaviourAnimateImageFill>();
  classes.Register<TutorialBehaviourAttachSceneObject>();
  classes.Register<TutorialBehaviourCommandBasicEffect>();
  classes.Register<TutorialBehaviourDeactivateSteps>();
  classes.Register<TutorialBehaviourDragAnimation>();
  classes.Register<TutorialBehaviourEquipUnitDragAnimation>();
  classes.Register<TutorialBehaviourFireEvent>();
  classes.Register<TutorialBehaviourFirstFullArmy>();
  classes.Register<TutorialBehaviourFirstLeaguePopup>();
  classes.Register<TutorialBehaviourInstantiate>();
  classes.Register<TutorialBehaviourModifyAnimatedButton>();
  classes.Register<TutorialBehaviourModifyHighlightable>();
  classes.Register<TutorialBehaviourModifyLockable>();
  classes.Register<TutorialBehaviourPlayUIAudio>();
  classes.Register<TutorialBehaviourPopup>();
  classes.Register<TutorialBehaviourReturnToMain>();
  classes.Register<TutorialBehaviourReturnToMainTooltip>();
  classes.Register<TutorialBehaviourSetButtonInteractable>();
  classes.Register<TutorialBehaviourSetCanvasGroupSettings>();
  classes.Register<TutorialBehaviourSetImageSettings>();
  classes.Register<TutorialBehaviourSetLocalizeTerm>();
  classes.Register<TutorialBehaviourSetSceneObjectActive>();
  classes.Register<TutorialBehaviourSetTextSettings>();
  classes.Register<TutorialBehaviourTooltip>();
}

}  // namespace game
