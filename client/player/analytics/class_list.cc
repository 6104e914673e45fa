#include "client/player/analytics/class_list.h"

#include "client/flow/registries.h"
#include "client/player/analytics/analytics_steps.h"
#include "client/player/analytics/attribution_service.h"
#include "client/player/analytics/plugin_settings.h"
#include "client/player/data/player_data_service.h"
#include "client/player/leagues/league_service.h"
#include "engine/app/engine_callback_service.h"

namespace game {

void RegisterAnalytics(const Registries& registries) {
  registries.Classes.Register<AttributionInitialization>();
  registries.Classes.Register<PluginSettingsOverride>();
  registries.Classes.Register<PluginSettingsOverrideInitializer>();
  registries.Flow.Add<AppLoadedAnalyticsFlowBehaviour>();
  registries.Flow.Add<SendPauseActionAnalyticsEvent>();
  registries.Factories.Add<AttributionService>([] {
    EngineCallbackService& callbacks = Services::Get<EngineCallbackService>();
    LeagueService& leagues = Services::Get<LeagueService>();
    return MakeOwned<AttributionService>(callbacks, leagues, Services::Get<PlayerDataService>());
  });
}

}  // namespace game
