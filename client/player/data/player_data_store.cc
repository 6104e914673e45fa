#include "client/player/data/player_data_store.h"

#include <fmt/format.h>

#include <optional>
#include <stdexcept>

#include "base/log.h"
#include "engine/app/app.h"
#include "schemas/client/local_player_data.pb.h"
#include "simulation/entities/any_utils.h"

namespace game {
namespace {

constexpr std::string_view STOREDSETTINGS_KEY = "LocalPlayerData-{0}";

/// Where a document that can't be used is kept, for support to look at.
std::string DamagedDocumentKey(const std::string& key) { return key + ".damaged"; }

void SetDocumentAside(SettingsStore& settings, const std::string& key) {
  settings.SetString(DamagedDocumentKey(key), settings.GetString(key));
  settings.Delete(key);
}

client::LocalPlayerData MakeDefaultPlayerData() {
  client::LocalPlayerData data;
  data.set_playerid(std::string(DEFAULT_PLAYER_ID));
  return data;
}

std::optional<client::LocalPlayerData> LoadDataSet(SettingsStore& settings, const std::string& key) {
  const std::string json = settings.GetString(key);
  if (json.empty()) return std::nullopt;
  try {
    client::LocalPlayerData data;
    ProtoUtils::ParseJson(json, &data);
    return data;
  } catch (const std::runtime_error& error) {
    // The parser quotes the text around a mistake.
    const bool mayHoldToken = json.find("AuthToken") != std::string::npos;
    Log::Error("[PlayerDataService] Unable to load player data from StoredSettings\n{}",
               mayHoldToken ? "The document is invalid." : error.what());
    SetDocumentAside(settings, key);
    return std::nullopt;
  }
}

}  // namespace

std::string StoredSettingsKey(std::string_view server) { return fmt::format(STOREDSETTINGS_KEY, server); }

client::LocalPlayerData LoadPlayerData(std::string_view server) {
  Device& device = App::Current().GetDevice();
  const std::string key = StoredSettingsKey(server);
  client::LocalPlayerData data = LoadDataSet(device.Settings(), key).value_or(MakeDefaultPlayerData());
  if (data.authtoken().empty()) data.set_authtoken(device.Credentials().Get(key));
  const bool isTokenLost = data.authtoken().empty() && data.playerid() != DEFAULT_PLAYER_ID &&
                           device.Credentials().Origin() != StoreOrigin::Unreadable;
  if (!isTokenLost) return data;

  // Only a new account lets the player reach the two ways back to the old one: the platform account and a link code.
  // It must not inherit the old one's state, and support needs the old id.
  Log::Warning("[PlayerDataService] The token of player {} is lost, so a new account is needed.", data.playerid());
  SetDocumentAside(device.Settings(), key);
  return MakeDefaultPlayerData();
}

void SavePlayerData(std::string_view server, client::LocalPlayerData data) {
  Device& device = App::Current().GetDevice();
  const std::string key = StoredSettingsKey(server);
  // The token goes first, because the account depends on it alone. If it can't be written, the old document stays: it
  // may hold the only copy.
  if (!data.authtoken().empty() && !device.Credentials().Set(key, data.authtoken())) return;
  data.clear_authtoken();
  device.Settings().SetString(key, ProtoUtils::ToJson(data));
  device.Settings().Save();
}

void DeletePlayerData(std::string_view server) {
  Device& device = App::Current().GetDevice();
  const std::string key = StoredSettingsKey(server);
  device.Settings().Delete(key);
  device.Settings().Delete(DamagedDocumentKey(key));
  device.Settings().Save();
  device.Credentials().Delete(key);
}

void SetPlayerDataAside(std::string_view server) {
  Device& device = App::Current().GetDevice();
  const std::string key = StoredSettingsKey(server);
  int number = 1;
  while (device.Credentials().Has(fmt::format("{}.aside-{}", key, number))) ++number;
  device.Credentials().Set(fmt::format("{}.aside-{}", key, number), device.Credentials().Get(key));
  device.Credentials().Delete(key);
  SetDocumentAside(device.Settings(), key);
  device.Settings().Save();
}

bool CanStoreToken() {
  ProtectedStorage& credentials = App::Current().GetDevice().Credentials();
  const std::string trial = "Trial";
  const bool isStored = credentials.Set(trial, "stored");
  return credentials.Delete(trial) && isStored;
}

}  // namespace game
