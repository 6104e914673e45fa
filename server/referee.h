#pragma once

#include <chrono>
#include <memory>
#include <optional>
#include <span>
#include <stop_token>
#include <string>
#include <utility>
#include <vector>

#include "master_data/battle.h"
#include "schemas/server/account.pb.h"
#include "server/ranked_match.h"

namespace game::server {

/// What the player claims about themselves must be what their seat allows. Throws `Refusal` otherwise.
void CheckPlayer(const core::ZozizPlayer& claimed, const Seat& seat);
/// The player as their account has them, without a session.
Seat MakeSeat(const Account& account, bool isRanked);

/// The players who joined, followed by the bots that every client generates for the battle's remaining sides.
std::vector<core::ZozizPlayer> AddBots(const BattleData& data, const std::string& battleId,
                                       const std::string& variation, int32_t seed,
                                       std::vector<core::ZozizPlayer> joined);

/// The number that the player has in inputs and results.
int32_t GetPlayerNumber(std::span<const core::ZozizPlayer> players, const std::string& playerId);
int32_t GetPlayerNumber(const dtos::validation::MatchRecord& match, const std::string& playerId);

std::chrono::milliseconds GetDuration(const core::MatchResult& result, const core::GameConfig& config);

/// A bot's commands come from its opponent's device and can't be checked, except that no bot ends a match.
bool IsAllowedForBots(const google::protobuf::Any& command);

/// Finds out how matches really ended, by simulating them. That is slow, and safe on any thread. All methods throw
/// `Refusal` for a record that the player can't have played, and `MatchCanceledError` after a stop request.
class Referee {
 public:
  Referee(const BattleData& data, std::stop_token stop) : data_(data), stop_(std::move(stop)) {}

  /// For a siege that the player played alone. Whether they had unlocked it is not checked here.
  core::MatchResult JudgeSiege(dtos::validation::MatchRecord record, const Account& account) const;

  /// Simulates the input that the relay has sent. Until the match is closed, the end must lie within those frames;
  /// afterwards it goes on without input.
  RankedResult JudgeRankedMatch(const RankedMatch& match) const;
  /// The record must have the players and the input of the judged match.
  static void CheckRankedRecord(const dtos::validation::MatchRecord& record, const RankedResult& judged);

 private:
  const BattleData& data_;
  std::stop_token stop_;
};

}  // namespace game::server
