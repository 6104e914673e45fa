#include "client/platform/set_up.h"

#include "client/platform/analytics_service.h"
#include "client/platform/audio/mixer_provider_initializer.h"
#include "client/platform/audio/music_interruptor_service.h"
#include "client/platform/audio/music_player.h"
#include "client/platform/audio/story_audio.h"
#include "client/platform/audio/voice_manager.h"
#include "client/platform/close_engine_service.h"
#include "client/platform/links/app_config.h"
#include "client/platform/links/community_functions.h"
#include "client/platform/links/facebook_links.h"
#include "client/platform/notifications/notification_service.h"
#include "client/platform/platform_names.h"
#include "client/platform/reports/analytics_senders.h"
#include "client/platform/reports/crash_log_reporting_service.h"
#include "client/platform/reports/logger_inject.h"
#include "client/platform/reports/memory_manager_service.h"
#include "client/platform/settings/game_settings_initializer.h"
#include "client/platform/settings/quality_settings_service.h"
#include "client/platform/settings/settings_slider.h"
#include "client/platform/settings/shadow_distance.h"
#include "client/platform/unused/class_list.h"
#include "engine/app/app.h"
#include "engine/app/engine_callback_service.h"

namespace game {
namespace {

template <class Service>
void AddServiceWithCallbacks(ServiceFactories& factories) {
  factories.Add<Service>([] { return MakeOwned<Service>(Services::Get<EngineCallbackService>()); });
}

void RegisterPlatformClasses(ClassRegistry& classes) {
  classes.Register<AppConfig>();
  classes.Register<CommunityFunctions>();
  classes.Register<FacebookLinks>();
  classes.Register<GameSettingsInitializer>();
  classes.Register<LoggerInject>();
  classes.Register<MixerProviderInitializer>();
  classes.Register<MusicPlayer>();
  classes.Register<PlatformNames>();
  classes.Register<QualitySettingsSlider>();
  classes.Register<ResetToDefaultQuality>();
  classes.Register<SendSettingsAnalytics>();
  classes.Register<SettingsSlider>();
  classes.Register<ShadowDistance>();
  classes.Register<StoryMusicPlayer>();
  classes.Register<StoryNarrativeVoicePlayer>();
  classes.Register<VoiceManager>();
}

}  // namespace

void SetUpPlatform(AppOptions& options) {
  RegisterPlatformClasses(options.Classes);
  RegisterUnusedPlatformClasses(options.Classes);
  options.Factories.Add<MusicInterruptorService>([] { return MakeOwned<MusicInterruptorService>(); });
  options.Factories.Add<AnalyticsService>([] { return MakeOwned<AnalyticsService>(); });
  AddServiceWithCallbacks<CloseEngineService>(options.Factories);
  AddServiceWithCallbacks<CrashLogReportingService>(options.Factories);
  AddServiceWithCallbacks<MemoryManagerService>(options.Factories);
  AddServiceWithCallbacks<NotificationService>(options.Factories);
  AddServiceWithCallbacks<QualitySettingsService>(options.Factories);
}

}  // namespace game
