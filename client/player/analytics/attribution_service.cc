#include "client/player/analytics/attribution_service.h"

#include <fmt/format.h>

#include <filesystem>
#include <utility>

#include "base/files.h"
#include "base/text.h"
#include "client/connection/network_manager_service.h"
#include "client/content/resource_manager_service.h"
#include "client/platform/analytics.h"
#include "client/platform/current_device.h"
#include "client/platform/links/app_config.h"
#include "client/player/data/player_data_service.h"
#include "client/player/leagues/league_service.h"
#include "engine/app/engine_callback_service.h"
#include "protocol/campaign_progress.h"

namespace game {
namespace {

constexpr std::string_view PLAY_TIME_KEY = "AttributionPlayTime";
constexpr std::string_view HIGHEST_CAMPAIGN_KEY = "AttributionHighestCampaign";
constexpr std::string_view HIGHEST_ARENA_KEY = "AttributionHighestArena";
constexpr std::string_view UNSEND_EVENTS_KEY = "AttributionUnsendEvents";

struct PlayTimer {
  int Seconds;
  const char* EventName;
};
constexpr int MINUTE = 60;
constexpr int HOUR = 3600;
constexpr PlayTimer PLAY_TIMERS[] = {{30 * MINUTE, "30_minute_play"},
                                     {2 * HOUR, "2_hour_play"},
                                     {5 * HOUR, "5_hour_play"},
                                     {10 * HOUR, "10_hour_play"},
                                     {20 * HOUR, "20_hour_play"}};

}  // namespace

AttributionService::AttributionService(EngineCallbackService& engineCallbacks, LeagueService& leagues,
                                       PlayerDataService& playerData)
    : playingSince_(Time().RealTime()), socialInitialized_(CurrentDevice().Social().InitializeFinished) {
  Log::Info("[AttributionService] Enable Attribution Logging: {}", EnableLogging() ? "True" : "False");
  socialInitialized_.Subscribe(this, [this](bool success) {
    if (success) ActivateApp();
  });
  Init();
  engineCallbacks.ApplicationPauseEvent.Subscribe<&AttributionService::OnApplicationPause>(this);
  Analytics::PurchaseLogged().Subscribe<&AttributionService::Purchase>(this);
  Analytics::UserIdentified().Subscribe<&AttributionService::SetUserId>(this);
  // The login usually comes before this service.
  if (const std::string id = Analytics::CachedPlayerID(); !id.empty()) SetUserId(id);
  if (!EnableLogging()) return;

  leagues.CurrentArenaChanged.Subscribe(this, [this, leagues = Ref<LeagueService>(&leagues)] {
    if (leagues->CurrentArena()) OnCurrentArenaChanged(leagues->CurrentArena()->id());
  });
  playerData.CampaignProgressChanged.Subscribe(
      this, [this](const auto& progress) { OnCampaignProgressChanged(GetHighestUnlockedCampaignId(progress)); });
  engineCallbacks.Start(WatchPlayTime());
}

bool AttributionService::EnableLogging() { return !Services::Get<NetworkManagerService>().IsStagingServer(); }

void AttributionService::RegisterApplication(const std::string& appId) {
  const std::filesystem::path keyFile = CurrentDevice().Folders().Packaged / "attribution.key";
  if (!EnableLogging() || !std::filesystem::exists(keyFile)) return;
  const std::string key = ReadFile(keyFile);
  CurrentDevice().Attribution().Initialize(key.substr(0, key.find_first_of("\r\n")), appId);
  CurrentDevice().Attribution().RequestConversionData();
  Log::Info("[AttributionService] Registered with the attribution");
}

void AttributionService::Init() {
  ISocial& social = CurrentDevice().Social();
  social.IsInitialized() ? ActivateApp() : social.Initialize();
}

void AttributionService::ActivateApp() {
  ISocial& social = CurrentDevice().Social();
  social.ActivateApp();
  const std::string unsent = DeviceSettings().GetString(UNSEND_EVENTS_KEY);
  for (const std::string_view name : Split(unsent, ',')) {
    if (!name.empty()) social.LogEvent(std::string(name));
  }
  DeviceSettings().Delete(UNSEND_EVENTS_KEY);
}

void AttributionService::SetUserId(const std::string& id) {
  if (EnableLogging()) CurrentDevice().Attribution().SetUserId(id);
}

void AttributionService::Purchase(const StoreProduct& product) {
  if (!EnableLogging()) return;
  Init();
  Device& device = CurrentDevice();
  if (device.Social().IsInitialized()) {
    device.Social().LogPurchase(static_cast<float>(product.Price), product.CurrencyCode,
                                {{"item_name", product.Title}, {"item_id", product.Id}});
  }
  device.Attribution().SetCurrency(product.CurrencyCode);
  device.Attribution().TrackEvent(
      "purchase",
      {{"currency", product.CurrencyCode}, {"revenue", fmt::format("{}", product.Price)}, {"quantity", "1"}});
}

void AttributionService::LogEvent(const std::string& eventName) {
  if (CurrentDevice().Social().IsInitialized()) {
    CurrentDevice().Social().LogEvent(eventName);
  } else {
    const std::string earlier = DeviceSettings().GetString(UNSEND_EVENTS_KEY);
    DeviceSettings().SetString(UNSEND_EVENTS_KEY, earlier.empty() ? eventName : earlier + "," + eventName);
  }
  CurrentDevice().CrashReporter().LogEvent(eventName);
}

void AttributionService::TrackMilestone(const std::string& name) {
  Init();
  CurrentDevice().Attribution().TrackEvent(name, {{"success", "true"}});
  LogEvent(name);
}

double AttributionService::PlayTime() const {
  return DeviceSettings().GetFloat(PLAY_TIME_KEY) + (playingSince_ ? Time().RealTime() - *playingSince_ : 0);
}

void AttributionService::StopCountingPlayTime() {
  DeviceSettings().SetFloat(PLAY_TIME_KEY, static_cast<float>(PlayTime()));
  playingSince_.reset();
}

void AttributionService::OnApplicationPause(bool isPaused) {
  if (isPaused) {
    StopCountingPlayTime();
    Log::Info("[AttributionService] OnApplicationPause PlayTime {}", static_cast<float>(PlayTime()));
  } else {
    Init();
    playingSince_ = Time().RealTime();
  }
}

Routine AttributionService::WatchPlayTime() {
  const double timeOfEarlierRuns = PlayTime();
  for (const PlayTimer& timer : PLAY_TIMERS) {
    if (timer.Seconds <= timeOfEarlierRuns) continue;
    // Real time also passes in the background, so the wait may end too early.
    while (PlayTime() < timer.Seconds) co_await RealSeconds(timer.Seconds - PlayTime());
    Log::Info("[AttributionService] Player has played {}s, {} send", timer.Seconds, timer.EventName);
    TrackMilestone(timer.EventName);
  }
}

void AttributionService::OnCampaignProgressChanged(int highestUnlocked) {
  const int reported = DeviceSettings().GetInt(HIGHEST_CAMPAIGN_KEY);
  Log::Info("[AttributionService] OnCampaignProgressChanged progress {} HighestCampaign: {}", highestUnlocked,
            reported);
  if (reported >= highestUnlocked) return;
  DeviceSettings().SetInt(HIGHEST_CAMPAIGN_KEY, highestUnlocked);
  if (reported == 0) TrackMilestone("tutorial_completion");
  // It names the campaign that was completed, not the one that this has unlocked.
  TrackMilestone(fmt::format("campaign_{}", reported));
}

void AttributionService::OnCurrentArenaChanged(int arenaId) {
  const int reported = DeviceSettings().GetInt(HIGHEST_ARENA_KEY);
  Log::Info("[AttributionService] OnCurrentArenaChanged progress {} HighestArena: {}", arenaId, reported);
  if (reported >= arenaId) return;
  DeviceSettings().SetInt(HIGHEST_ARENA_KEY, arenaId);
  TrackMilestone(fmt::format("arena_{}", arenaId));
}

void AttributionInitialization::Describe(Fields& fields) {
  fields.Add("RegisterInstall", &AttributionInitialization::RegisterInstall);
}

void AttributionInitialization::RegisterInstall() {
  Services::Get<AttributionService>().Init();
  if (const Ref<AppConfig> config = ResourceManagerService::LoadEditorAssetConfiguration<AppConfig>()) {
    AttributionService::RegisterApplication(config->AndroidBundleIdentifier);
  }
}

}  // namespace game
