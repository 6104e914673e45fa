#include "client/battle/bots/bot_player_controller.h"

#include <utility>

#include "client/battle/runner/game_controller.h"
#include "simulation/match/game_model.h"

namespace game {
namespace {

constexpr Fixed INITIAL_DELAY_FRAC = 2;
constexpr Fixed EASY_ACTION_INTERVAL = Fixed::Half;
constexpr Fixed HARD_ACTION_INTERVAL = Fixed::One / 1000;

}  // namespace

BotPlayerController::BotPlayerController(core::ZozizPlayer playerData, Fixed difficulty, bool usePowers,
                                         bool showsPreviews)
    : LocalPlayerController(std::move(playerData)),
      difficulty_(difficulty),
      usePowers_(usePowers),
      showsPreviews_(showsPreviews) {}

void BotPlayerController::StartGame(int32_t factionIdentifier, const DeploymentArea& deployArea,
                                    const IReadOnlyEntitySet& entityLookup, GameController& game) {
  LocalPlayerController::StartGame(factionIdentifier, deployArea, entityLookup, game);
  game_ = &game;
  context_ = BotContext{this, difficulty_, factionIdentifier, RNG(game.Seed()), showsPreviews_};
  timeForNextAction_ = ActionInterval() * INITIAL_DELAY_FRAC;
  behaviours_.push_back(std::make_unique<AimZozizEnginesBotBehaviour>(&*context_));
  if (usePowers_) behaviours_.push_back(std::make_unique<UsePowersBotBehaviour>(&*context_));
  behaviours_.push_back(std::make_unique<DeployUnitBotBehaviour>(&*context_));
  game.FrameSimulationFinished.Add<&BotPlayerController::OnSimulationFinished>(this);
}

void BotPlayerController::Dispose() {
  if (game_) game_->FrameSimulationFinished.Remove<&BotPlayerController::OnSimulationFinished>(this);
  game_ = nullptr;
}

Fixed BotPlayerController::ActionInterval() const {
  return Fixed::Lerp(EASY_ACTION_INTERVAL, HARD_ACTION_INTERVAL, difficulty_);
}

void BotPlayerController::OnSimulationFinished(GameModel& model, const ObjectStateBuffer&) {
  // The match runs on behind its result, but nobody takes the commands any more, and they would pile up.
  if (model.GameFinished()) return;
  const Fixed now = model.CurrentTime();
  if (!currentAction_ && now >= timeForNextAction_) {
    timeForNextAction_ = now;
    currentAction_ = GetAction(model);
  }
  if (!currentAction_) return;
  currentAction_->Execute(now - timeForNextAction_);
  if (currentAction_->IsRunning()) return;
  currentAction_.reset();
  const Fixed interval = ActionInterval();
  timeForNextAction_ = now + interval * RNGUtils::RandomBetween(context_->Random, interval, interval * 2);
}

std::unique_ptr<IBotAction> BotPlayerController::GetAction(const GameModel& model) {
  for (const auto& behaviour : behaviours_) {
    if (auto action = behaviour->Execute(model)) return action;
  }
  return nullptr;
}

}  // namespace game
