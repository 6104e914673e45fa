#include "client/menus/unused/class_list.h"

#include "client/menus/unused/buttons.h"
#include "client/menus/unused/displays.h"
#include "client/menus/unused/level_select_screen.h"
#include "client/menus/unused/link_is_active.h"
#include "client/menus/unused/open_url.h"
#include "client/menus/unused/scene_object_finders.h"
#include "client/menus/unused/tutorial_acting_behaviours.h"
#include "client/menus/unused/tutorial_changing_behaviours.h"
#include "client/menus/unused/tutorial_hooks.h"
#include "client/menus/unused/tutorial_placing_behaviours.h"
#include "client/menus/unused/tutorial_popups.h"
#include "client/menus/unused/tutorial_pvp_screen.h"
#include "client/menus/unused/tutorial_requirements.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterUnusedMenuClasses(ClassRegistry& classes) {
  classes.Register<AllianceChatMsgsToChatMsgListConverter>();
  classes.Register<ArmyFullEvents>();
  classes.Register<ButtonOpenPopup>();
  classes.Register<KeymakerUnlockedPopup>();
  classes.Register<LevelSelectScreen>();
  classes.Register<LinkIsActive>();
  classes.Register<OpenUrl>();
  classes.Register<SceneObjectFinderButton>();
  classes.Register<SceneObjectFinderProfabHolder>();
  classes.Register<SetSameDeviceFamilyLocalizeVars>();
  classes.Register<TeaserBoxBanner>();
  classes.Register<TutorialBehaviourAnimateImageFill>();
  classes.Register<TutorialBehaviourAttachSceneObject>();
  classes.Register<TutorialBehaviourCommandBasicEffect>();
  classes.Register<TutorialBehaviourDeactivateSteps>();
  classes.Register<TutorialBehaviourDragAnimation>();
  classes.Register<TutorialBehaviourFireEvent>();
  classes.Register<TutorialBehaviourFirstFullArmy>();
  classes.Register<TutorialBehaviourFirstLeaguePopup>();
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
  classes.Register<TutorialBehaviourSetTutorialProgress>();
  classes.Register<TutorialHookAnimateImageFillDone>();
  classes.Register<TutorialHookBasicEffectDone>();
  classes.Register<TutorialHookButtonClick>();
  classes.Register<TutorialHookCompleteOnDestroy>();
  classes.Register<TutorialHookDragHandler>();
  classes.Register<TutorialHookEventReceived>();
  classes.Register<TutorialHookForgesUpdated>();
  classes.Register<TutorialHookKeyCrafted>();
  classes.Register<TutorialHookMouseUp>();
  classes.Register<TutorialHookTimePassed>();
  classes.Register<TutorialHookTutorialProgressAnimated>();
  classes.Register<TutorialHookUnitClicked>();
  classes.Register<TutorialPvpScreen>();
  classes.Register<TutorialRequirementCampaignProgress>();
  classes.Register<TutorialRequirementStepStatus>();
}

}  // namespace game
