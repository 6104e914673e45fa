#include "client/platform/analytics.h"

#include <fmt/format.h>

#include <deque>

#include "client/platform/current_device.h"

namespace game::Analytics {
namespace {

constexpr std::string_view PLAYER_ID = "SupportCachedPlayerID";
constexpr std::string_view USER_NAME = "SupportCachedUserName";

struct State {
  std::deque<std::string> RuntimeLogsBuffer;
  Signal<const std::string&> UserIdentified;
  Signal<const StoreProduct&> PurchaseLogged;
};

State& GetState() { return App::Current().Global<State>(); }
ICrashReporter& Reporter() { return CurrentDevice().CrashReporter(); }

}  // namespace

void Log(std::string_view message) {
  std::deque<std::string>& lines = GetState().RuntimeLogsBuffer;
  if (lines.size() == MAX_LOG_COUNT) lines.pop_front();
  lines.push_back(fmt::format("{}: {}", static_cast<float>(Time().RealTime()), message));
  Reporter().Log(lines.back());
}

std::vector<std::string> GetLogs() {
  const std::deque<std::string>& lines = GetState().RuntimeLogsBuffer;
  return {lines.begin(), lines.end()};
}

void SetUserIdentifier(const std::string& id) {
  Reporter().SetUserId(id);
  DeviceSettings().SetString(PLAYER_ID, id);
  UserIdentified().Raise(id);
}

void SetUserName(const std::string& name) {
  Reporter().SetUserName(name);
  DeviceSettings().SetString(USER_NAME, name);
}

std::string CachedPlayerID() { return DeviceSettings().GetString(PLAYER_ID); }

std::string CachedUserName() { return DeviceSettings().GetString(USER_NAME); }

void SetKeyValue(const std::string& key, const std::string& value) { Reporter().SetKeyValue(key, value); }

void StartLevel(const std::string& levelName, const ReportProperties& parameters) {
  Reporter().StartLevel(levelName, parameters);
}

void EndLevel(const std::string& levelName, double score, bool success, const ReportProperties& parameters) {
  Reporter().EndLevel(levelName, score, success, parameters);
}

void LogPurchase(const StoreProduct& product) {
  // The receipt proves the purchase, so nobody else gets it.
  StoreProduct described = product;
  described.Receipt.clear();
  described.TransactionId.clear();
  Reporter().LogPurchase(described);
  PurchaseLogged().Raise(described);
}

Signal<const std::string&>& UserIdentified() { return GetState().UserIdentified; }

Signal<const StoreProduct&>& PurchaseLogged() { return GetState().PurchaseLogged; }

}  // namespace game::Analytics
