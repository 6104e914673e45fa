#include "client/player/set_up.h"

#include "client/connection/network_manager_service.h"
#include "client/content/resource_manager_service.h"
#include "client/flow/flow_behaviours.h"
#include "client/flow/registries.h"
#include "client/platform/current_device.h"
#include "client/player/account/class_list.h"
#include "client/player/alliances/alliance_service.h"
#include "client/player/alliances/alliance_steps.h"
#include "client/player/analytics/class_list.h"
#include "client/player/campaigns/cached_data_service.h"
#include "client/player/data/player_data_service.h"
#include "client/player/events/events_service.h"
#include "client/player/flow_steps/memory_steps.h"
#include "client/player/leagues/league_service.h"
#include "client/player/login_rewards/login_reward_service.h"
#include "client/player/names/dynamic_text_service.h"
#include "client/player/store/iap_service.h"
#include "client/player/store/store_service.h"
#include "client/player/support/class_list.h"
#include "client/player/tutorial/tutorial_service.h"
#include "client/player/unused/class_list.h"
#include "client/toolkit/buttons/limited_input_fields.h"
#include "engine/app/engine_callback_service.h"

namespace game {
namespace {

void AddPlayerServices(ServiceFactories& factories) {
  factories.Add<PlayerDataService>([] {
    MainConnection& connection = ServerConnection();
    return MakeOwned<PlayerDataService>(connection, Services::Get<ResourceManagerService>());
  });
  factories.Add<LeagueService>([] {
    MainConnection& connection = ServerConnection();
    ResourceManagerService& resources = Services::Get<ResourceManagerService>();
    return MakeOwned<LeagueService>(connection, Services::Get<PlayerDataService>(), resources,
                                    Services::Get<EngineCallbackService>());
  });
  factories.Add<IAPService>([] {
    MainConnection& connection = ServerConnection();
    return MakeOwned<IAPService>(CurrentDevice().Purchases(), connection, Services::Get<ResourceManagerService>());
  });
  factories.Add<StoreService>([] {
    IAPService& purchases = Services::Get<IAPService>();
    MainConnection& connection = ServerConnection();
    return MakeOwned<StoreService>(connection, Services::Get<PlayerDataService>(), purchases);
  });
  factories.Add<AllianceService>([] {
    ResourceManagerService& resources = Services::Get<ResourceManagerService>();
    PlayerDataService& player = Services::Get<PlayerDataService>();
    return MakeOwned<AllianceService>(resources, player, Services::Get<LeagueService>());
  });
  factories.Add<TutorialService>([] { return MakeOwned<TutorialService>(Services::Get<PlayerDataService>()); });
  factories.Add<LoginRewardService>([] {
    MainConnection& connection = Services::Get<PlayerDataService>().Connection();
    return MakeOwned<LoginRewardService>(connection, Services::Get<TutorialService>());
  });
  factories.Add<EventsService>([] {
    ResourceManagerService& resources = Services::Get<ResourceManagerService>();
    return MakeOwned<EventsService>(resources, Services::Get<PlayerDataService>());
  });
  factories.Add<CachedDataService>([] { return MakeOwned<CachedDataService>(); });
  factories.Add<DynamicTextService>([] { return MakeOwned<DynamicTextService>(); });
  factories.Add<NameGenerator>([] {
    Owned<NameGenerator> generator = MakeOwned<NameGenerator>();
    generator->AutogenerateUserName = [](int minLength, int maxLength) {
      return Services::Get<DynamicTextService>().AutogenerateUserName(minLength, maxLength);
    };
    return generator;
  });
}

}  // namespace

void SetUpPlayer(const Registries& registries) {
  AddPlayerServices(registries.Factories);
  RegisterAnalytics(registries);
  RegisterSupport(registries);
  SetUpAccount(registries);
  registries.Classes.Register<AllianceNotificationPopup>();
  registries.Flow.Add<AllianceActionsFlowBehaviour>();
  registries.Flow.Add<AllianceNotificationsFlowBehavior>();
  registries.Flow.Add<AllianceRoutingFlowBehaviour>();
  registries.Flow.Add<AllowAllianceNotificationsFlowBehavior>();
  registries.Flow.Add<ReportMemoryFlowBehaviour>();
  RegisterUnusedPlayerClasses(registries);
}

}  // namespace game
