#include "client/platform/set_up.h"

#include "client/platform/analytics_service.h"
#include "client/platform/notifications/notification_service.h"
#include "client/platform/settings/quality_settings_service.h"
#include "engine/app/app.h"
#include "engine/app/engine_callback_service.h"

namespace game {
namespace {

template <class Service>
void AddServiceWithCallbacks(ServiceFactories& factories) {
  factories.Add<Service>([] { return MakeOwned<Service>(Services::Get<EngineCallbackService>()); });
}

}  // namespace

void SetUpPlatform(AppOptions& options) {
  options.Factories.Add<AnalyticsService>([] { return MakeOwned<AnalyticsService>(); });
  AddServiceWithCallbacks<NotificationService>(options.Factories);
  AddServiceWithCallbacks<QualitySettingsService>(options.Factories);
}

}  // namespace game
