// Keeps the stored half of the player's data on the device, apart for each game server: the account token in protected
// storage, and the rest as JSON in the settings.
#pragma once

#include <string>
#include <string_view>

namespace game::client {
class LocalPlayerData;
}

namespace game {

/// The player's id until a server has given one.
inline constexpr std::string_view DEFAULT_PLAYER_ID = "Player1";

/// The name of both entries.
std::string StoredSettingsKey(std::string_view server);

/// A document that is missing or can't be read gives the default state, but the token is kept, and with it the account.
/// A document whose token is lost is set aside, and gives the default state too.
client::LocalPlayerData LoadPlayerData(std::string_view server);
/// Writes to the disk only what has changed. An empty token doesn't replace a stored one.
void SavePlayerData(std::string_view server, client::LocalPlayerData data);
/// Forgets the account.
void DeletePlayerData(std::string_view server);
/// Keeps the account, its token included, but under another name. The next one starts anew.
void SetPlayerDataAside(std::string_view server);
/// Whether the token of a new account would outlive this run. It wouldn't if protected storage can't be read, which may
/// hold the token of an older account.
bool CanStoreToken();

}  // namespace game
