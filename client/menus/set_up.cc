#include "client/menus/set_up.h"

#include "client/flow/registries.h"
#include "client/menus/alliance/class_list.h"
#include "client/menus/arena/class_list.h"
#include "client/menus/army/class_list.h"
#include "client/menus/boot/configuration_preloading.h"
#include "client/menus/boot/scene_helpers.h"
#include "client/menus/campaign/class_list.h"
#include "client/menus/daily_rewards/class_list.h"
#include "client/menus/errors/connection_notices.h"
#include "client/menus/errors/server_error_display.h"
#include "client/menus/events/class_list.h"
#include "client/menus/keys/class_list.h"
#include "client/menus/leagues/class_list.h"
#include "client/menus/main_menu/main_menu.h"
#include "client/menus/main_menu/main_menu_model_display.h"
#include "client/menus/main_menu/quit_game_popup.h"
#include "client/menus/main_menu/smooth_edges.h"
#include "client/menus/notifications/notification_popup_trigger.h"
#include "client/menus/notifications/notification_scheduler.h"
#include "client/menus/results/class_list.h"
#include "client/menus/reveal/class_list.h"
#include "client/menus/seasons/class_list.h"
#include "client/menus/settings/class_list.h"
#include "client/menus/store/class_list.h"
#include "client/menus/tutorial/class_list.h"
#include "client/menus/unit/class_list.h"
#include "client/menus/unused/class_list.h"
#include "client/menus/versus/class_list.h"
#include "client/menus/widgets/class_list.h"

namespace game {

void SetUpMenus(const Registries& registries) {
  ClassRegistry& classes = registries.Classes;
  classes.Register<AppAlertManager>();
  classes.Register<ConfigurationPreloading>();
  classes.Register<ConnectionErrorPopup>();
  classes.Register<DisconnectedPopup>();
  classes.Register<LoadScene>();
  classes.Register<MainMenu>();
  classes.Register<MainMenuModelDisplay>();
  classes.Register<NotificationPopupTrigger>();
  classes.Register<NotificationScheduler>();
  classes.Register<QuitGamePopup>();
  classes.Register<SmoothEdges>();
  classes.Register<ServerErrorDisplay>();
  classes.Register<ServerErrorPopup>();
  classes.Register<RestartAfterLogin>();
  classes.Register<Splash>();
  classes.Register<VersionText>();
  RegisterAllianceMenu(classes);
  RegisterArena(classes);
  RegisterArmyMenu(classes);
  RegisterDailyRewards(classes);
  RegisterKeys(classes);
  RegisterLeagues(classes);
  RegisterMenuWidgets(classes);
  RegisterReveal(classes);
  RegisterSeasons(classes);
  RegisterSettingsMenu(classes);
  RegisterStore(classes);
  RegisterTutorial(classes);
  RegisterUnitMenu(classes);
  RegisterUnusedMenuClasses(classes);
  RegisterCampaign(registries);
  RegisterEvents(registries);
  RegisterResults(registries);
  RegisterVersus(registries);
}

}  // namespace game
