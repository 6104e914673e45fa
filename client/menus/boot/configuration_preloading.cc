#include "client/menus/boot/configuration_preloading.h"

#include <algorithm>
#include <filesystem>
#include <utility>

#include "base/disk_space.h"
#include "base/files.h"
#include "base/log.h"
#include "client/connection/network_manager_service.h"
#include "client/content/resource_manager_service.h"
#include "client/menus/boot/scenes.h"
#include "client/menus/errors/server_error_display.h"
#include "client/platform/current_device.h"
#include "client/platform/reports/crash_log_reporting_service.h"
#include "client/platform/settings/language_choice.h"
#include "client/player/analytics/attribution_service.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"
#include "engine/localization/number_format.h"
#include "master_data/game_data.h"
#include "schemas/client/flow/flow_definition.pb.h"
#include "schemas/client/resources.pb.h"
#include "schemas/client/tutorial.pb.h"
#include "schemas/protocol/connection.pb.h"

namespace game {
namespace {

template <class... Documents>
bool AreReadable() {
  return (Services::Get<ResourceManagerService>().LoadConfiguration<Documents>()->IsFinished() && ...);
}

}  // namespace

void ConfigurationPreloading::Describe(Fields& fields) {
  fields.Add("preloadAssets", preloadAssets_);
  fields.Add("progressChanged", progressChanged_);
  fields.Add("loggedInEvent", loggedInEvent_);
  fields.Add("contentLoaded", contentLoaded_);
  fields.Add("progressText", progressText_);
  fields.Add("connectingIndicator", connectingIndicator_);
  fields.Add("downloadingIndicator", downloadingIndicator_);
  fields.Add("loadingIndicator", loadingIndicator_);
  fields.Add("storageProblem", storageProblem_);
  fields.Add("storageFull", storageFull_);
  fields.Add("damagedContent", damagedContent_);
  fields.Add("serverErrorDisplay", serverErrorDisplay_);
}

void ConfigurationPreloading::OnCreated() {
  // This scene shows texts before anything is downloaded, so it starts with those that came with the application.
  Translations& translations = App::Current().GetTranslations();
  const std::string name = std::string(LOCALIZATION_FILENAME) + ".csv";
  if (translations.Languages().empty()) {
    translations.ImportCsv(ReadFile(CurrentDevice().Folders().Packaged / name), name);
  }
  RestoreLanguage();
}

void ConfigurationPreloading::OnStart() {
  ShowOnly(connectingIndicator_);
  Guard(this, "ResetAll", Services::ResetAll);
  ListenToServer();
  Services::Get<ResourceManagerService>();
  Services::Get<CrashLogReportingService>();
  ShowMegabytes({});
  Start(AwaitLogin());
}

// This runs in the first frame, because a refusal may come in the very next one and is reported only once.
void ConfigurationPreloading::ListenToServer() {
  NetworkManagerService& network = Services::Get<NetworkManagerService>();
  network.ErrorCallbacks.Subscribe<&ConfigurationPreloading::OnNetworkError>(this);
  if (serverErrorDisplay_) serverErrorDisplay_->ErrorDisplayClosed.Subscribe<&ConfigurationPreloading::Reconnect>(this);

  MainConnection& connection = network.Connection();
  connection.Subscribe(msgtypes::ServiceError, this, [](const dtos::listener::ServiceError& error) {
    Log::Error("[Server Exception]: {}", error.msg());
  });
  connection.Subscribe<&ConfigurationPreloading::OnDisconnectPlayer>(msgtypes::DisconnectPlayer, this);
  connection.Subscribe(msgtypes::LoggedIn, this, [this](IncomingMessage) { OnLoggedIn(); });
  connection.Subscribe(msgtypes::NewGameConfig, this, [this](IncomingMessage) {
    Log::Error("[Server Exception]: Configuration update required message received.");
    ShowError(ConfigUpdateRequiredError::DefaultInstance);
  });
}

void ConfigurationPreloading::OnDisconnectPlayer(const dtos::listener::DisconnectPlayer& notice) {
  Log::Error("[ConfigurationPreloading]: Player disconnect server message received.");
  // If it started over at once, it would be turned away again, many times a second: by the server during maintenance,
  // and otherwise by the other device, if that is starting too.
  ServerConnection().Disconnect("Turned away", false);
  if (notice.reason() == dtos::listener::MAINTENANCE) return ShowError(ServerMaintenanceError::DefaultInstance);
  hasServerError_ = true;
  if (serverErrorDisplay_) serverErrorDisplay_->CloseAllErrors();
  ShowOnly(connectingIndicator_);
  CallLater(NetworkConnection::RECONNECT_WAIT_TIME, LoadBootScene);
}

// A successful login ends every earlier error. A login that found newer content has closed the connection by now.
void ConfigurationPreloading::OnLoggedIn() {
  if (ServerConnection().State() != ConnectionState::eConnected) return;
  isServerAway_ = false;
  if (!std::exchange(hasServerError_, false) && isDownloading_) return;  // its progress decides what is shown
  if (!shown_) ShowOnly(connectingIndicator_);
  if (serverErrorDisplay_) serverErrorDisplay_->CloseAllErrors();
}

Routine ConfigurationPreloading::AwaitLogin() {
  const std::shared_ptr<const AssetRequest> unloading = App::Current().GetAssets().UnloadUnused();
  while (!unloading->IsDone) co_await NextFrame();
  Services::Get<NetworkManagerService>().RequestConfigurationVersion(
      this, [this](const std::string& version) { OnConfigurationVersion(version); });
}

void ConfigurationPreloading::OnConfigurationVersion(const std::string& version) {
  if (!hasServerError_) ShowOnly(connectingIndicator_);
  NetworkManagerService& network = Services::Get<NetworkManagerService>();
  if (AttributionService::EnableLogging()) loggedInEvent_.Raise();
  Services::Get<ResourceManagerService>().Load(
      network.AssetRootUrl + version + "/master.config", this, [this] { Start(Finish()); },
      [this](const LoadProgress& progress) { OnProgress(progress); });
}

void ConfigurationPreloading::OnProgress(const LoadProgress& progress) {
  isDownloading_ = progress.TotalFiles > 0 || progress.IsStorageFailing;
  if (hasServerError_) return;
  ShowOnly(progress.IsStorageFailing ? FindStorageProblem(progress) : isDownloading_ ? downloadingIndicator_ : nullptr);
  const auto total = static_cast<float>(std::max<uint64_t>(progress.BytesTotal, 1));
  progressChanged_.Raise(static_cast<float>(progress.BytesLoaded) / total);
  ShowMegabytes(progress);
  const bool isFailing = progress.IsHavingProblems || IsOffline(progress);
  if (serverErrorDisplay_) serverErrorDisplay_->DisplayConnectionIssue(isFailing);
}

const Ref<SceneObject>& ConfigurationPreloading::FindStorageProblem(const LoadProgress& progress) const {
  constexpr uint64_t OVERHEAD = 64 * 1024;  // file systems round up
  const uint64_t missing = progress.BytesTotal - progress.BytesLoaded;
  return HasSpace(GetContentCacheFolder(), missing + OVERHEAD) ? storageProblem_ : storageFull_;
}

bool ConfigurationPreloading::IsOffline(const LoadProgress& progress) {
  constexpr double PATIENCE = 3;
  const bool hasGrown = std::exchange(bytesSeen_, progress.BytesLoaded) != progress.BytesLoaded;
  if (hasGrown || progress.IsStorageFailing) bytesTime_ = Time().RealTime();
  return isServerAway_ && Time().RealTime() > bytesTime_ + PATIENCE;
}

Routine ConfigurationPreloading::Finish() {
  Log::Info("[Preloading] Master loaded");
  co_await NextFrame();
  while (hasServerError_) co_await NextFrame();
  if (serverErrorDisplay_) serverErrorDisplay_->CloseAllErrors();
  ShowOnly(loadingIndicator_);
  progressChanged_.Raise(1);
  if (!ReadDocuments()) co_return OnContentDamaged();
  contentLoaded_.Raise();

  ResourceManagerService& resources = Services::Get<ResourceManagerService>();
  for (const std::string& uid : preloadAssets_) {
    const auto request = resources.LoadAsset<SceneObject>(uid);
    while (!request->IsFinished()) co_await NextFrame();
  }
  // An error is reported only once, so the main scene would never learn of one that came in the meantime.
  while (hasServerError_) co_await NextFrame();
  CurrentScene().LoadScene(MAIN_SCENE);
}

bool ConfigurationPreloading::ReadDocuments() {
  ResourceManagerService& resources = Services::Get<ResourceManagerService>();
  try {
    const auto table = resources.LoadConfiguration<std::string>(LOCALIZATION_FILENAME, "csv");
    if (!table->IsFinished() || !resources.LoadBlueprints()->IsFinished()) return false;
    if (!AreReadable<core::AllianceConfig, core::CampaignLibrary, core::DeviceQualityProfiles, core::EntityLibrary,
                     ::FlowDefinition, core::GameConfig, core::KeysConfig, client::LoginRewardsConfig,
                     core::ObjectiveLibrary, ResourceManager, core::ScheduledEvents, core::StoreConfig,
                     client::TutorialData, core::ZozizLibrary>()) {
      return false;
    }
    App::Current().GetTranslations().ImportCsv(*table->GetAsset(), table->AssetName());
    RestoreLanguage();
    return true;
  } catch (const std::exception& error) {
    Log::Error("[ConfigurationPreloading] {}", error.what());
    return false;
  }
}

void ConfigurationPreloading::OnContentDamaged() {
  // Without its manifest the cache counts as empty, so the next start downloads everything again.
  std::error_code ignored;
  std::filesystem::remove(GetContentCacheFolder() / MANIFEST_FILE, ignored);
  ServerConnection().Disconnect("The content is damaged", false);
  ShowOnly(damagedContent_);
}

void ConfigurationPreloading::OnNetworkError(NetworkError error) {
  const bool isConnection = error.Code == ConnectionError::CODE;
  isServerAway_ |= isConnection;
  // A download goes on without the game server, so its progress alone decides whether the player hears of this.
  if (!isConnection || !isDownloading_) ShowError(error);
  loggedInEvent_.Raise();
}

void ConfigurationPreloading::ShowError(NetworkError error) {
  hasServerError_ = error.Code != ConnectionError::CODE;
  if (shown_) ShowOnly(nullptr);  // otherwise a panel is open, which stays untouched if it is the same error's
  if (serverErrorDisplay_) serverErrorDisplay_->DisplayServerError(error);
}

void ConfigurationPreloading::ShowOnly(const Ref<SceneObject>& indicator) {
  shown_ = indicator;
  for (const Ref<SceneObject>& each : {connectingIndicator_, downloadingIndicator_, loadingIndicator_, storageProblem_,
                                       storageFull_, damagedContent_}) {
    if (each) each->SetActive(each == indicator);
  }
}

void ConfigurationPreloading::ShowMegabytes(const LoadProgress& progress) {
  constexpr double MEGABYTE = 1024 * 1024;
  progressText_->SetVariable("LOADED", FormatNumber(static_cast<double>(progress.BytesLoaded) / MEGABYTE, 1));
  progressText_->SetVariable("TOTAL", FormatNumber(static_cast<double>(progress.BytesTotal) / MEGABYTE, 1));
}

}  // namespace game
