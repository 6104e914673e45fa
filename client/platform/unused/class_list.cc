#include "client/platform/unused/class_list.h"

#include "client/platform/unused/apply_settings_on_destroy.h"
#include "client/platform/unused/send_analytics_event.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterUnusedPlatformClasses(ClassRegistry& classes) {
  classes.Register<ApplySettingsOnDestroy>();
  classes.Register<SendAnalyticsEvent>();
}

}  // namespace game
