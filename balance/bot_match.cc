#include "balance/bot_match.h"

#include <deque>
#include <stdexcept>

#include "client/battle/bots/bot_player_controller.h"
#include "client/battle/runner/game_controller.h"
#include "master_data/campaigns.h"
#include "simulation/match/game_input.h"
#include "simulation/match/player_faction.h"
#include "simulation/sieges/zoziz.h"

namespace game {
namespace {

void FillSides(const BattleData& data, const std::string& battleId, int32_t seed, std::vector<GeneratedBot>* bots) {
  const core::ZozizData* battle = GetZozizData(data.Data().campaigns, battleId);
  const core::Zoziz* map = battle ? GetZoziz(data.Data().sieges, GetZozizID(*battle)) : nullptr;
  if (!map) throw std::invalid_argument("There is no battle or no map for '" + battleId + "'");
  std::vector<core::ZozizPlayer> joined;
  for (const GeneratedBot& bot : *bots) joined.push_back(bot.Player);
  for (GeneratedBot& bot : BotGeneration::GenerateBots(seed, GetMinimumPlayerCount(*map), data.Blueprints(), joined,
                                                       data.Data().game.botsettings())) {
    bots->push_back(std::move(bot));
  }
}

}  // namespace

BotMatchResult PlayBotMatch(const BattleData& data, const std::string& battleId, int32_t seed,
                            std::vector<GeneratedBot> bots) {
  FillSides(data, battleId, seed, &bots);
  dtos::validation::MatchRecord record;
  record.set_matchid(seed);
  record.set_zozizdataid(battleId);
  std::deque<BotPlayerController> players;
  for (GeneratedBot& bot : bots) {
    bot.Player.set_playerid(std::to_string(players.size()));  // sides go by the order of the ids
    *record.add_players() = bot.Player;
    players.emplace_back(bot.Player, bot.Difficulty, bot.UsePowers);
  }

  GameController game(data.Build(record), {.HasThread = false, .TakesSnapshots = false});
  game.ExecuteOnModel([&](GameModel& model) {
    int32_t side = 0;
    for (BotPlayerController& player : players) {
      player.StartGame(side, model.GetPlayerFaction(side)->DeployArea, model.EntityLibrary(), game);
      ++side;
    }
  });
  while (!game.GameResult()) {
    if (game.CurrentTime() >= GameModel::MAX_DURATION) throw std::runtime_error("'" + battleId + "' has no end");
    core::GameInputFrame input;
    for (BotPlayerController& player : players) Add(&input, player.FlushInputs());
    game.StartSimulateFrame(&input);
    game.FinishFrame();
  }
  for (BotPlayerController& player : players) player.Dispose();
  return {game.GameResult()->winningfaction(), static_cast<double>(game.CurrentTime())};
}

}  // namespace game
