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
  classes.Register<TutorialBehaviourAnimateImageFill>("TutorialBehaviourAnimateImageFill");
  classes.Register<TutorialBehaviourAttachSceneObject>("TutorialBehaviourAttachSceneObject");
  classes.Register<TutorialBehaviourCommandBasicEffect>("TutorialBehaviourCommandBasicEffect");
  classes.Register<TutorialBehaviourDeactivateSteps>("TutorialBehaviourDeactivateSteps");
  classes.Register<TutorialBehaviourDragAnimation>("TutorialBehaviourDragAnimation");
  classes.Register<TutorialBehaviourEquipUnitDragAnimation>("TutorialBehaviourEquipUnitDragAnimation");
  classes.Register<TutorialBehaviourFireEvent>("TutorialBehaviourFireEvent");
  classes.Register<TutorialBehaviourFirstFullArmy>("TutorialBehaviourFirstFullArmy");
  classes.Register<TutorialBehaviourFirstLeaguePopup>("TutorialBehaviourFirstLeaguePopup");
  classes.Register<TutorialBehaviourInstantiate>("TutorialBehaviourInstantiate");
  classes.Register<TutorialBehaviourModifyAnimatedButton>("TutorialBehaviourModifyAnimatedButton");
  classes.Register<TutorialBehaviourModifyHighlightable>("TutorialBehaviourModifyHighlightable");
  classes.Register<TutorialBehaviourModifyLockable>("TutorialBehaviourModifyLockable");
  classes.Register<TutorialBehaviourPlayUIAudio>("TutorialBehaviourPlayUIAudio");
  classes.Register<TutorialBehaviourPopup>("TutorialBehaviourPopup");
  classes.Register<TutorialBehaviourReturnToMain>("TutorialBehaviourReturnToMain");
  classes.Register<TutorialBehaviourReturnToMainTooltip>("TutorialBehaviourReturnToMainTooltip");
  classes.Register<TutorialBehaviourSetButtonInteractable>("TutorialBehaviourSetButtonInteractable");
  classes.Register<TutorialBehaviourSetCanvasGroupSettings>("TutorialBehaviourSetCanvasGroupSettings");
  classes.Register<TutorialBehaviourSetImageSettings>("TutorialBehaviourSetImageSettings");
  classes.Register<TutorialBehaviourSetLocalizeTerm>("TutorialBehaviourSetLocalizeTerm");
  classes.Register<TutorialBehaviourSetSceneObjectActive>("TutorialBehaviourSetSceneObjectActive");
  classes.Register<TutorialBehaviourSetTextSettings>("TutorialBehaviourSetTextSettings");
  classes.Register<TutorialBehaviourTooltip>("TutorialBehaviourTooltip");
}

}  // namespace game
