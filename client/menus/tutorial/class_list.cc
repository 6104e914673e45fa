#include "client/menus/tutorial/class_list.h"

#include "client/menus/tutorial/behaviours/class_list.h"
#include "client/menus/tutorial/menu_object_finders.h"
#include "client/menus/tutorial/tutorial_hooks.h"
#include "client/menus/tutorial/tutorial_launcher.h"
#include "client/menus/tutorial/tutorial_progress.h"
#include "client/menus/tutorial/tutorial_requirements.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterTutorial(ClassRegistry& classes) {
  classes.Register<SceneObjectFinderForgeState<ForgeCraftState>>("SceneObjectFinderForgeCraftState");
  classes.Register<SceneObjectFinderForgeState<ForgeCraftingState>>("SceneObjectFinderForgeCraftingState");
  classes.Register<SceneObjectFinderForgeState<ForgeUseState>>("SceneObjectFinderForgeUseState");
  classes.Register<SceneObjectFinderUnitLibraryEntryDisplay>();
  classes.Register<TutorialHookSceneObjectFound>();
  classes.Register<TutorialHookStepActive>();
  classes.Register<TutorialHookUnitsUpgraded>();
  RegisterTutorialBehaviours(classes);
  classes.Register<TutorialLauncher>();
  classes.Register<TutorialProgress>();
  classes.Register<TutorialRequirementArmyStatus>();
  classes.Register<TutorialRequirementCampaignUnlocked>();
  classes.Register<TutorialRequirementChapterStatus>();
  classes.Register<TutorialRequirementEventsStatus>();
  classes.Register<TutorialRequirementForgeKeys>();
  classes.Register<TutorialRequirementReturnToMain>();
  classes.Register<TutorialRequirementUnitStatus>();
  classes.Register<TutorialRequirementZozizStatus>();
  classes.Register<TutorialStep>();
}

}  // namespace game
