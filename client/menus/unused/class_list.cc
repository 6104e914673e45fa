#include "client/menus/unused/class_list.h"

#include "client/menus/unused/level_select_screen.h"
#include "client/menus/unused/link_is_active.h"
#include "client/menus/unused/open_url.h"
#include "client/menus/unused/tutorial_acting_behaviours.h"
#include "client/menus/unused/tutorial_changing_behaviours.h"
#include "client/menus/unused/tutorial_placing_behaviours.h"
#include "client/menus/unused/tutorial_pvp_screen.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterUnusedMenuClasses(ClassRegistry& classes) {
  classes.Register<LevelSelectScreen>();
  classes.Register<LinkIsActive>();
  classes.Register<OpenUrl>();
  classes.Register<TutorialBehaviourAnimateImageFill>();
  classes.Register<TutorialBehaviourAttachSceneObject>();
  classes.Register<TutorialBehaviourCommandBasicEffect>();
  classes.Register<TutorialBehaviourDeactivateSteps>();
  classes.Register<TutorialBehaviourFireEvent>();
  classes.Register<TutorialBehaviourInstantiate>();
  classes.Register<TutorialBehaviourModifyAnimatedButton>();
  classes.Register<TutorialBehaviourModifyHighlightable>();
  classes.Register<TutorialBehaviourModifyLockable>();
  classes.Register<TutorialBehaviourPlayUIAudio>();
  classes.Register<TutorialBehaviourReturnToMain>();
  classes.Register<TutorialBehaviourSetButtonInteractable>();
  classes.Register<TutorialBehaviourSetCanvasGroupSettings>();
  classes.Register<TutorialBehaviourSetImageSettings>();
  classes.Register<TutorialBehaviourSetLocalizeTerm>();
  classes.Register<TutorialBehaviourSetSceneObjectActive>();
  classes.Register<TutorialBehaviourSetTextSettings>();
  classes.Register<TutorialPvpScreen>();
}

}  // namespace game
