#include "client/menus/reveal/class_list.h"

#include "client/menus/reveal/first_catalyst_popup.h"
#include "client/menus/reveal/gacha_reward_screen.h"
#include "client/menus/reveal/gate_effects.h"
#include "client/menus/reveal/house_unlocked_popup.h"
#include "client/menus/reveal/reward_cards.h"
#include "client/menus/reveal/reward_popup_triggers.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterReveal(ClassRegistry& classes) {
  classes.Register<ClipEffect>("ClipEffect");
  classes.Register<FirstCatalystPopup>("FirstCatalystPopup");
  classes.Register<GachaCatalystRewardCard>("GachaCatalystRewardCard");
  classes.Register<GachaCurrencyReward>("GachaCurrencyReward");
  classes.Register<GachaNewUnitReward>("GachaNewUnitReward");
  classes.Register<GachaRewardScreen>("GachaRewardScreen");
  classes.Register<GachaStartController>("GachaStartController");
  classes.Register<GachaUnitRewardCard>("GachaUnitRewardCard");
  classes.Register<GateLight>("GateLight");
  classes.Register<HouseUnlockedPopup>("HouseUnlockedPopup");
  classes.Register<HouseUnlockedPopupTrigger>("HouseUnlockedPopupTrigger");
  classes.Register<ShowRewardedUnitHelp>("ShowRewardedUnitHelp");
  classes.Register<SpawnEffectController>("SpawnEffectController");
  classes.Register<TutorialBehaviourArmyCombination>("TutorialBehaviourArmyCombination");
  classes.Register<TutorialBehaviourFirstCatalyst>("TutorialBehaviourFirstCatalyst");
  classes.Register<UnseenRewardTrigger>("UnseenRewardTrigger");
}

}  // namespace game
