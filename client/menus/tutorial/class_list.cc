#include "client/menus/tutorial/class_list.h"

#include "client/menus/tutorial/behaviours/class_list.h"
#include "client/menus/tutorial/menu_object_finders.h"
#include "client/menus/tutorial/tutorial_hooks.h"
#include "client/menus/tutorial/tutorial_launcher.h"
#include "client/menus/tutorial/tutorial_progress.h"
#include "client/menus/tutorial/tutorial_pvp_screen.h"
#include "client/menus/tutorial/tutorial_requirements.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterTutorial(ClassRegistry& classes) {
  classes.Register<SceneObjectFinderButton>("SceneObjectFinderButton");
  classes.Register<SceneObjectFinderForgeState<ForgeCraftState>>("SceneObjectFinderForgeCraftState");
  classes.Register<SceneObjectFinderForgeState<ForgeCraftingState>>("SceneObjectFinderForgeCraftingState");
  classes.Register<SceneObjectFinderForgeState<ForgeUseState>>("SceneObjectFinderForgeUseState");
  classes.Register<SceneObjectFinderProfabHolder>("SceneObjectFinderProfabHolder");
  classes.Register<SceneObjectFinderUnitLibraryEntryDisplay>("SceneObjectFinderUnitLibraryEntryDisplay");
  classes.Register<TutorialBehaviourSetTutorialProgress>("TutorialBehaviourSetTutorialProgress");
  classes.Register<TutorialHookAnimateImageFillDone>("TutorialHookAnimateImageFillDone");
  classes.Register<TutorialHookBasicEffectDone>("TutorialHookBasicEffectDone");
  classes.Register<TutorialHookButtonClick>("TutorialHookButtonClick");
  classes.Register<TutorialHookCompleteOnDestroy>("TutorialHookCompleteOnDestroy");
  classes.Register<TutorialHookDragHandler>("TutorialHookDragHandler");
  classes.Register<TutorialHookEventReceived>("TutorialHookEventReceived");
  classes.Register<TutorialHookForgesUpdated>("TutorialHookForgesUpdated");
  classes.Register<TutorialHookKeyCrafted>("TutorialHookKeyCrafted");
  classes.Register<TutorialHookMouseUp>("TutorialHookMouseUp");
  classes.Register<TutorialHookSceneObjectFound>("TutorialHookSceneObjectFound");
  classes.Register<TutorialHookStepActive>("TutorialHookStepActive");
  classes.Register<TutorialHookTimePassed>("TutorialHookTimePassed");
  classes.Register<TutorialHookTutorialProgressAnimated>("TutorialHookTutorialProgressAnimated");
  classes.Register<TutorialHookUnitClicked>("TutorialHookUnitClicked");
  classes.Register<TutorialHookUnitsUpgraded>("TutorialHookUnitsUpgraded");
  RegisterTutorialBehaviours(classes);
  classes.Register<TutorialLauncher>("TutorialLauncher");
  classes.Register<TutorialProgress>("TutorialProgress");
  classes.Register<TutorialPvpScreen>("TutorialPvpScreen");
  classes.Register<TutorialRequirementArmyStatus>("TutorialRequirementArmyStatus");
  classes.Register<TutorialRequirementCampaignProgress>("TutorialRequirementCampaignProgress");
  classes.Register<TutorialRequirementCampaignUnlocked>("TutorialRequirementCampaignUnlocked");
  classes.Register<TutorialRequirementChapterStatus>("TutorialRequirementChapterStatus");
  classes.Register<TutorialRequirementEventsStatus>("TutorialRequirementEventsStatus");
  classes.Register<TutorialRequirementForgeKeys>("TutorialRequirementForgeKeys");
  classes.Register<TutorialRequirementReturnToMain>("TutorialRequirementReturnToMain");
  classes.Register<TutorialRequirementStepStatus>("TutorialRequirementStepStatus");
  classes.Register<TutorialRequirementUnitStatus>("TutorialRequirementUnitStatus");
  classes.Register<TutorialRequirementZozizStatus>("TutorialRequirementZozizStatus");
  classes.Register<TutorialStep>("TutorialStep");
}

}  // namespace game
