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
  /// Throws `DataError` if the blueprints have errors.
  explicit BattleData(GameData data);

  const GameData& Data() const { return data_; }
  const EntityLibrary& Blueprints() const { return blueprints_; }
  const ObjectiveLibrary& Objectives() const { return objectives_; }
  /// A hash of all documents that a match depends on.
  const std::string& Version() const { return version_; }

  /// Builds the match that the record describes, before its first frame. Throws if the record doesn't fit the data.
  /// This object must outlive the match.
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
  /// Returns the players' input for the next frame, or null if there is none.
  using InputSource = std::function<const core::GameInputFrame*()>;

  /// Builds the match that the record describes. The record's input is dropped.
  RecordedMatch(const BattleData& data, dtos::validation::MatchRecord record);

  GameModel* Match() { return match_.get(); }

  /// Plays to the end. Throws if the match hasn't ended after `GameModel::MAX_DURATION`.
  void Play(const InputSource& nextInput);

  /// Complete once `Play` has returned.
  const core::BattleRecord& Record() const { return record_; }
  /// A hash over the states of all frames so far.
  uint64_t Course() const { return course_.Value(); }

 private:
  core::BattleRecord record_;
  std::unique_ptr<GameModel> match_;
  Hash course_;
};

/// Replays a recorded battle. Throws if its course or its result differs from the record.
void Replay(const core::BattleRecord& record, RecordedMatch* battle);

// A record as JSON with a checksum. Reading a damaged one throws.

std::string WriteRecord(core::BattleRecord record);
core::BattleRecord ReadRecord(const std::string& text);

}  // namespace game
