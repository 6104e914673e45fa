#include "client/menus/daily_rewards/class_list.h"

#include "client/menus/daily_rewards/login_reward_popup.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterDailyRewards(ClassRegistry& classes) {
  classes.Register<LoginRewardDisplay>();
  classes.Register<LoginRewardPopup>();
  classes.Register<LoginRewardPopupTrigger>();
}

}  // namespace game
