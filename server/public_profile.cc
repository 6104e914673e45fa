#include "server/public_profile.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "protocol/player_statistics.h"
#include "schemas/server/account.pb.h"
#include "server/story_progress.h"
#include "simulation/entities/any_utils.h"

namespace game::server {

std::optional<std::string> GetProfileOwner(std::string_view path) {
  constexpr std::string_view EXTENSION = ".json";
  if (!path.starts_with(PROFILES_PATH) || !path.ends_with(EXTENSION)) return std::nullopt;
  path.remove_prefix(PROFILES_PATH.size());
  if (!path.starts_with('/') || path.size() <= EXTENSION.size()) return std::nullopt;
  return std::string(path.substr(1, path.size() - 1 - EXTENSION.size()));
}

std::optional<std::string> MakePublicProfile(Database& database, const GameData& data, const std::string& playerId) {
  const auto row = database.Find(
      "SELECT data, alliance FROM accounts JOIN players ON players.id = accounts.id WHERE accounts.id = ?", {playerId});
  if (!row) return std::nullopt;
  Account account;
  ProtoUtils::Parse(row->Text(0), &account);
  const auto isUnit = [](const auto& owned) { return owned.category() != dtos::inventory::CATALYST; };
  PlayerStatistics statistics{.Units = std::ranges::count_if(account.units(), isUnit),
                              .Campaigns = std::max(0, CountFinishedCampaigns(account, data.campaigns) - 1)};
  for (const DifficultyProgress& difficulty : account.progress()) statistics.Sieges += difficulty.siegeswon();
  nlohmann::json profile = ToProfileNumbers(statistics);
  profile["name"] = account.name();
  profile["alliance"] = row->Text(1);
  return profile.dump();
}

}  // namespace game::server
