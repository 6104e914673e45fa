#include "balance/bot_match.h"

#include <algorithm>
#include <deque>
#include <stdexcept>

#include "client/battle/bots/bot_player_controller.h"
#include "client/battle/runner/game_controller.h"
#include "master_data/campaigns.h"
#include "simulation/match/game_input.h"
#include "simulation/match/player_faction.h"
#include "simulation/math/stored_fixed.h"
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
                                                       data.Data().game.botsettings(),
                                                       IsPvp(data.Data().campaigns, battleId).has_value())) {
    bots->push_back(std::move(bot));
  }
}

}  // namespace

double GetSeconds(const BattleData& data, const core::MatchResult& result) {
  return (result.frame() + 1) * static_cast<double>(ToFixed(data.Data().game.sframeduration()));
}

BotMatchResult PlayBotMatch(const BattleData& data, const std::string& battleId, int32_t seed,
                            std::vector<GeneratedBot> bots) {
  FillSides(data, battleId, seed, &bots);
  int32_t side = 0;
  for (GeneratedBot& bot : bots) bot.Player.set_playerid(std::to_string(side++));
  const core::MatchResult result = RecordBotMatch(data, battleId, seed, std::move(bots)).clientresult();
  return {result.winningfaction(), GetSeconds(data, result)};
}

dtos::validation::ValidateGame RecordBotMatch(const BattleData& data, const std::string& battleId, int32_t seed,
                                              std::vector<GeneratedBot> bots,
                                              const std::function<void(GameModel&)>& watch) {
  FillSides(data, battleId, seed, &bots);
  std::ranges::sort(bots, {}, [](const GeneratedBot& bot) { return bot.Player.playerid(); });  // as their sides are
  dtos::validation::ValidateGame played;
  dtos::validation::MatchRecord& record = *played.mutable_match();
  record.set_matchid(seed);
  record.set_zozizdataid(battleId);
  std::deque<BotPlayerController> players;
  for (const GeneratedBot& bot : bots) {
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
    game.ExecuteOnModel([&](GameModel& model) {
      const core::GameInputFrame accepted = model.InputProcessor()->AcceptedInput();
      if (HasInput(accepted)) AddFrame(record.mutable_input(), model.CurrentFrame(), accepted);
      if (watch) watch(model);
    });
  }
  for (BotPlayerController& player : players) player.Dispose();
  *played.mutable_clientresult() = *game.GameResult();
  return played;
}

}  // namespace game
