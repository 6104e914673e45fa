#include "server/public_profile.h"

#include <algorithm>
#include <nlohmann/json.hpp>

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
  int32_t siegesWon = 0;
  for (const DifficultyProgress& difficulty : account.progress()) siegesWon += difficulty.siegeswon();
  // The profile's screen adds 3 to the units, and takes 1 from the campaigns. It leaves out campaign 0.
  const nlohmann::json profile = {
      {"name", account.name()},
      {"alliance", row->Text(1)},
      {"units_found", std::ranges::count_if(account.units(), isUnit) - 3},
      {"highest_campaign_unlocked", std::max(0, CountFinishedCampaigns(account, data.campaigns) - 1) + 1},
      {"campaign_unique_sieges_played", siegesWon}};
  return profile.dump();
}

}  // namespace game::server
