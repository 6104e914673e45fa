#include "client/platform/reports/analytics_senders.h"

#include "client/platform/analytics_service.h"
#include "client/platform/current_device.h"
#include "client/platform/settings/game_settings.h"
#include "engine/text/unicode.h"

namespace game {

void SendSettingsAnalytics::OnDestroyed() {
  ReportProperties properties = {{"device_model", ToValidUtf8(CurrentDevice().Facts().Model)}};
  for (const GameSettingBase* setting : GameSettings::GetAll()) {
    properties[setting->AnalyticsKey()] = setting->AnalyticsValue();
  }
  std::string text;
  for (const auto& [key, value] : properties) text += "{ " + key + " : " + value + " } ";
  Log::Info("[SendSettingsAnalytics] {}", text);
  if (auto* analytics = GetServiceUnlessClosing<AnalyticsService>()) {
    analytics->SendEvent(AnalyticsEvents::SETTINGS_CHANGED, properties);
  }
}

}  // namespace game
