#pragma once

#include <functional>
#include <memory>
#include <string>

#include "master_data/game_data.h"
#include "schemas/battles.pb.h"
#include "simulation/entities/entity_library.h"
#include "simulation/match/game_model.h"
#include "simulation/sieges/objective_library.h"

namespace game {

/// Game data, ready to build matches from.
class BattleData {
 public:
  /// It is an error if no match could be played with the data.
  explicit BattleData(GameData data);

  /// Differs with everything that a match depends on.
  const std::string& Version() const { return version_; }

  /// The match that the record tells of, before its first frame. The data has to outlive it.
  std::unique_ptr<GameModel> Build(const dtos::validation::MatchRecord& record) const;

 private:
  GameData data_;
  EntityLibrary blueprints_;
  ObjectiveLibrary objectives_;
  std::string version_;
};

/// A match that is recorded while it is played.
class RecordedMatch {
 public:
  /// What the players do in the next frame; none if they do nothing.
  using InputSource = std::function<const core::GameInputFrame*()>;

  /// Begins the match that the record tells of, without its input.
  RecordedMatch(const BattleData& data, dtos::validation::MatchRecord record);

  GameModel* Match() { return match_.get(); }

  /// Plays to the end. It is an error if the match has none.
  void Play(const InputSource& nextInput);

  /// Complete after the end.
  const core::BattleRecord& Record() const { return record_; }
  /// What all states of the match fold into.
  uint64_t Course() const { return course_.Value(); }

 private:
  core::BattleRecord record_;
  std::unique_ptr<GameModel> match_;
  Hash course_;
};

/// Plays a recorded battle again. It is an error if it goes or ends another way.
void Replay(const core::BattleRecord& record, RecordedMatch* battle);

// A record as a file. Reading one that was damaged is an error.

std::string WriteRecord(core::BattleRecord record);
core::BattleRecord ReadRecord(const std::string& text);

}  // namespace game
