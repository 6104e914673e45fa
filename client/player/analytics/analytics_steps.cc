#include "client/player/analytics/analytics_steps.h"

#include <fmt/format.h>

#include <utility>

#include "client/platform/analytics_service.h"
#include "client/platform/current_device.h"
#include "client/player/data/player_data_service.h"

namespace game {
namespace {

constexpr std::string_view LOADING_TIME_REGISTERED_KEY = "AppLoadingTimeRegistered";

struct AppLoadReport {
  bool IsSent = false;
};

}  // namespace

void AppLoadedAnalyticsFlowBehaviour::Initialize() {
  if (std::exchange(App::Current().Global<AppLoadReport>().IsSent, true)) return;
  const ReportProperties properties = {{"loading_time", fmt::format("{:.3f}", Time().RealTime())}};
  AnalyticsService& analytics = Services::Get<AnalyticsService>();
  analytics.SendEvent(AnalyticsEvents::APP_LOADED, properties);
  if (DeviceSettings().GetInt(LOADING_TIME_REGISTERED_KEY) != 0) return;
  analytics.SendEvent(AnalyticsEvents::APP_LOADED_FIRST, properties);
  DeviceSettings().SetInt(LOADING_TIME_REGISTERED_KEY, 1);
}

void SendPauseActionAnalyticsEvent::ReceiveInput(const std::string&, const EventData&) {
  const LocalPlayerData& player = Services::Get<PlayerDataService>().Data();
  const auto& campaign = player.OnGoingCampaign();
  const int id = campaign ? campaign->id() : -1;
  const int difficulty = campaign ? campaign->difficulty() : -1;
  const int level = player.NextZozizInOnGoingCampaign();
  Services::Get<AnalyticsService>().SendEvent(
      settings_.action() == Settings::QUIT ? AnalyticsEvents::ZOZIZ_QUIT : AnalyticsEvents::ZOZIZ_RESTART,
      {{"campaign_id", std::to_string(id)},
       {"campaign_difficulty", std::to_string(difficulty)},
       {"campaign_level", std::to_string(level)},
       {"campaign_id_level_difficulty", fmt::format("{}-{}-{}", id, level, difficulty)}});
  SendEvent(DONE_EVENT);
}

}  // namespace game
