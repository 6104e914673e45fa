// How a bot decides what to do next. The order of the random draws decides how a match goes.
#pragma once

#include <memory>

#include "client/battle/bots/bot_actions.h"

namespace game {

class Entity;
class GameModel;
class PlayerFaction;

/// What the behaviours of one bot share.
struct BotContext {
  ICommandRecorder* Recorder;
  Fixed Difficulty;  // from 0, the easiest, to 1
  int32_t FactionIdentifier;
  RNG Random;
  bool ShowsPreviews = true;  // the ghosts of the units that it is about to deploy
};

class IBotBehaviour {
 public:
  virtual ~IBotBehaviour() = default;

  /// Null if the behaviour doesn't want to act now.
  virtual std::unique_ptr<IBotAction> Execute(const GameModel& model) = 0;
};

/// Turns siege engines that hit nothing towards the nearest opponent.
class AimZozizEnginesBotBehaviour final : public IBotBehaviour {
 public:
  explicit AimZozizEnginesBotBehaviour(BotContext* bot) : bot_(bot) {}

  std::unique_ptr<IBotAction> Execute(const GameModel& model) override;

 private:
  BotContext* bot_;
  Fixed lastAimTime_;
};

/// Casts each power as soon as it is ready, on a hero if there is one.
class UsePowersBotBehaviour final : public IBotBehaviour {
 public:
  explicit UsePowersBotBehaviour(BotContext* bot);

  std::unique_ptr<IBotAction> Execute(const GameModel& model) override;

 private:
  const Entity* GetTarget(const PlayerFaction& faction, const Entity& power);
  Fixed DrawWeight(const Entity* candidate);

  BotContext* bot_;
  Fixed initialDeployTime_;
};

/// Deploys a random unit, and then waits; the easier the bot, the longer.
class DeployUnitBotBehaviour final : public IBotBehaviour {
 public:
  explicit DeployUnitBotBehaviour(BotContext* bot) : bot_(bot) {}

  std::unique_ptr<IBotAction> Execute(const GameModel& model) override;

 private:
  const Entity* DrawUnit(const PlayerFaction& faction, const GameModel& model);
  const Entity* DrawTarget(const PlayerFaction& faction);
  Fixed3 GetDeployPoint(const DeploymentArea& area, const Entity* unit, const Entity* target);
  /// `distFrac` goes from the outer edge to the inner one, and `angleFrac` from the middle to a random side.
  Fixed3 GetDeployPoint(const DeploymentArea& area, Fixed distFrac, Fixed angleFrac);

  BotContext* bot_;
  Fixed nextDeployTime_;
};

}  // namespace game
