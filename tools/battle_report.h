#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "simulation/match/game_model.h"

namespace game {

/// Tells the course of a match, line by line.
class BattleReport {
 public:
  using Writer = std::function<void(const std::string& line)>;

  /// Begins with the armies.
  BattleReport(GameModel* match, Writer write);

 private:
  /// Hears what one player does.
  struct PlayerListener {
    BattleReport* Report;
    const PlayerFaction* Player;
    void OnEntityDeployed(const std::string& id, const Fixed3& point);
  };

  void OnFrameEnded(GameModel*, int32_t frame, const core::GameInputFrame* input);
  void OnEntityRemoved(IReadOnlyEntitySet*, Entity* entity);
  void OnGameEnded(GameModel*, const core::MatchResult& result);

  /// With the time of the match.
  void Tell(const std::string& event) const;
  std::string GetOwner(const Entity* entity) const;  // "Ember's", or "The"

  GameModel* match_;
  Writer write_;
  std::vector<std::unique_ptr<PlayerListener>> listeners_;
};

}  // namespace game
