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
  classes.Register<ClipEffect>();
  classes.Register<FirstCatalystPopup>();
  classes.Register<GachaCatalystRewardCard>();
  classes.Register<GachaCurrencyReward>();
  classes.Register<GachaNewUnitReward>();
  classes.Register<GachaRewardScreen>();
  classes.Register<GachaStartController>();
  classes.Register<GachaUnitRewardCard>();
  classes.Register<GateLight>();
  classes.Register<HouseUnlockedPopup>();
  classes.Register<HouseUnlockedPopupTrigger>();
  classes.Register<ShowRewardedUnitHelp>();
  classes.Register<SpawnEffectController>();
  classes.Register<TutorialBehaviourArmyCombination>();
  classes.Register<TutorialBehaviourFirstCatalyst>();
  classes.Register<UnseenRewardTrigger>();
}

}  // namespace game
