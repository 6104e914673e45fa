#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "simulation/match/game_model.h"

namespace game {

/// Reports the events of a match as lines of text.
class BattleReport {
 public:
  using Writer = std::function<void(const std::string& line)>;

  /// Writes the armies at once.
  BattleReport(GameModel* match, Writer write);

 private:
  /// Handles one player's events.
  struct PlayerListener {
    BattleReport* Report;
    const PlayerFaction* Player;
    void OnEntityDeployed(const std::string& id, const Fixed3& point);
  };

  void OnFrameEnded(GameModel*, int32_t frame, const core::GameInputFrame* input);
  void OnEntityRemoved(IReadOnlyEntitySet*, Entity* entity);
  void OnGameEnded(GameModel*, const core::MatchResult& result);

  /// Writes a line that starts with the match time.
  void Tell(const std::string& event) const;
  std::string GetOwner(const Entity* entity) const;  // "Ember's", or "The"

  GameModel* match_;
  Writer write_;
  std::vector<std::unique_ptr<PlayerListener>> listeners_;
};

}  // namespace game
