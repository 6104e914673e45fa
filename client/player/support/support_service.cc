#include "client/player/support/support_service.h"

#include <fmt/chrono.h>
#include <fmt/format.h>

#include <exception>
#include <functional>
#include <optional>
#include <utility>

#include "base/text.h"
#include "base/utc_time.h"
#include "client/connection/network_manager_service.h"
#include "client/platform/analytics.h"
#include "client/platform/current_device.h"
#include "client/platform/notifications/notification_service.h"
#include "client/player/data/player_data_service.h"
#include "client/player/leagues/league_service.h"
#include "engine/app/engine_callback_service.h"
#include "engine/app/routine_runner.h"
#include "protocol/leagues.h"
#include "schemas/protocol/account.pb.h"

namespace game {
namespace {

/// "3/50"
std::string DescribeSeasonRank(const Shared<League>& league) {
  if (!league) return "0/0";
  return fmt::format("{}/{}", TryGetPlayerRank(league->Message, Analytics::CachedPlayerID()).value_or(0),
                     league->Message.members_size());
}

ReportProperties DescribeProgress(const LocalPlayerData& player, const LeagueService& leagues) {
  const auto& campaign = player.OnGoingCampaign();
  return {{"coins", std::to_string(player.GetWealth().Gold)},
          {"gems", std::to_string(player.GetWealth().Gems)},
          {"highest-campaign", std::to_string(player.HighestEnteredCampaign())},
          {"current-campaign", std::to_string(campaign ? campaign->id() : -1)},
          {"current-difficulty", std::to_string(campaign ? campaign->difficulty() : -1)},
          {"current-siege", std::to_string(player.NextZozizInOnGoingCampaign())},
          {"elo", std::to_string(leagues.PlayerRating())},
          {"warzone", std::to_string(leagues.CurrentArena()->id())},
          {"season-rank", DescribeSeasonRank(leagues.CurrentLeague())}};
}

/// Adds nothing until the player's state is known.
void AddPlayerMetaData(ReportProperties* metaData, std::vector<std::string>* tags) {
  const Ref<NetworkManagerService> network = Services::Find<NetworkManagerService>();
  const Ref<PlayerDataService> player = Services::Find<PlayerDataService>();
  const Ref<LeagueService> leagues = Services::Find<LeagueService>();
  if (!network || !player || !leagues) return;
  if (!player->Data().Wallet() || !player->Data().CampaignProgress() || !leagues->CurrentArena()) return;

  const MainConnection& connection = network->Connection();
  if (connection.Status() == ConnectionStatus::eConnected) {
    metaData->merge(DescribeProgress(player->Data(), *leagues));
    tags->push_back("language_" + App::Current().GetTranslations().CurrentLanguage().Code);
  } else if (connection.Status() == ConnectionStatus::eDisconnected) {
    (*metaData)["server"] = connection.LastConnectionError().value_or(NetworkError()).Tag;
  }
}

void CallSupport(const std::function<void(ISupport&)>& call) {
  try {
    call(CurrentDevice().Support());
  } catch (const std::exception& error) {
    Log::Warning("[SupportService] {}", error.what());
    CurrentDevice().CrashReporter().RecordException("SupportService", error.what(), "");
  }
}

}  // namespace

SupportService::SupportService(EngineCallbackService& engineCallbacks)
    : calledBack_(CurrentDevice().Support().CalledBack) {
  calledBack_.Subscribe<&SupportService::OnCalledBack>(this);
  engineCallbacks.ApplicationPauseEvent.Subscribe(this, [this](bool isPaused) {
    if (isPaused) UpdateMetaData();
  });
  CurrentDevice().Support().Install();
  RequestNotificationCount();
}

void SupportService::Login() {
  CurrentDevice().Support().Login(Analytics::CachedPlayerID(), Analytics::CachedUserName());
  RoutineRunner::Run(UpdateMetaDataLater());
}

Routine SupportService::UpdateMetaDataLater() {
  co_await RealSeconds(5);
  UpdateMetaData();
}

void SupportService::UpdateMetaData() {
  CurrentDevice().Support().SetUser(Analytics::CachedPlayerID(), Analytics::CachedUserName());
  const std::tm localTime = fmt::localtime(static_cast<std::time_t>(ToEpochSeconds(Time().UtcNow())));
  ReportProperties metaData = {{"timestamp", fmt::format("{:%F %T}", localTime)}};
  std::vector<std::string> tags;
  AddPlayerMetaData(&metaData, &tags);
  tags.insert(tags.end(), AdditionalTags.begin(), AdditionalTags.end());
  tags.insert(tags.end(), serverTags_.begin(), serverTags_.end());

  std::string text;
  for (const auto& [key, value] : metaData) text += key + " : " + value + "\n";
  Log::Info("[SupportService] {}Tags: {}", text, fmt::join(tags, ","));
  CallSupport([&](ISupport& support) { support.AddInboxProperties(metaData); });
  CallSupport([&](ISupport& support) { support.UpdateMetaData(metaData, tags); });
}

void SupportService::RequestNotificationCount() {
  NotificationCountChanged.Raise(notificationCount_);
  CurrentDevice().Support().RequestNotificationCount();
}

// The text isn't logged, because it may be what the player wrote, and the log goes into crash reports.
void SupportService::OnCalledBack(SupportCallback callback, const std::string& text) {
  switch (callback) {
    case SupportCallback::SessionBegan:
      return OnSessionBegan();
    case SupportCallback::SessionEnded:
      return OnSessionEnded();
    case SupportCallback::ConversationStarted:
    case SupportCallback::UserReplied:
      askForNotifications_ = true;
      return Log::Info("[SupportService] The player has written to support");
    case SupportCallback::NotificationReceived:
    case SupportCallback::NotificationCount:
    case SupportCallback::InAppNotificationCount:
      return UpdateNotificationCount(text);
    case SupportCallback::SurveyCompleted:
      return Log::Info("[SupportService] The player has completed a survey");
    case SupportCallback::DisplayAttachment:
      return Log::Info("[SupportService] The player has opened an attachment");
  }
}

void SupportService::OnSessionBegan() {
  Log::Info("[SupportService] The session has begun");
  UpdateMetaData();
  MainConnection& connection = ServerConnection();
  connection.UnsubscribeAll(this);
  connection.Subscribe<&SupportService::OnTagsReceived>(msgtypes::SupportTagsCompiled, this);
  connection.SendMsg(msgtypes::SupportTagsRequest, dtos::account::StartSupportTagsRequest());
}

void SupportService::OnSessionEnded() {
  Log::Info("[SupportService] The session has ended");
  RequestNotificationCount();
  if (std::exchange(askForNotifications_, false)) Services::Get<NotificationService>().RegisterForNotifications();
}

void SupportService::OnTagsReceived(const dtos::account::SupportTags& tags) {
  serverTags_.assign(tags.tags().begin(), tags.tags().end());
  UpdateMetaData();
}

void SupportService::UpdateNotificationCount(const std::string& text) {
  const std::optional<int> count = ParseNumber<int>(text);
  if (!count || *count == notificationCount_) return;
  notificationCount_ = *count;
  NotificationCountChanged.Raise(*count);
}

}  // namespace game
