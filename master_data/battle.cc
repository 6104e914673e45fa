/*
 * Builds a match from a record and the game data, plays it while writing down what happens, and
 * checks a replay against such a record. BattleData refuses records that don't fit its data.
 * RecordedMatch then simulates frame by frame, storing the accepted input, a running hash of the
 * state and the result. Replay feeds the stored input to a fresh match and compares hashes and
 * result. WriteRecord and ReadRecord turn the record into JSON and back, with a checksum over its
 * content.
 */
#include "master_data/battle.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "master_data/campaigns.h"
#include "simulation/match/game_input.h"
#include "simulation/sieges/zoziz.h"

namespace game {
namespace {

std::string GetVersion(const GameData& data) {
  Hash hash;
  // The order of the documents is part of the hash, so changing it changes the version, and
  // records with the old one are refused.
  for (const google::protobuf::Message* document : std::initializer_list<const google::protobuf::Message*>{
           &data.game, &data.entities, &data.sieges, &data.objectives, &data.campaigns}) {
    hash.Add(ProtoUtils::ToBytes(*document));
  }
  return fmt::format("{:016x}", hash.Value());
}

uint64_t GetChecksum(core::BattleRecord record) {
  // A checksum can't cover itself. The record is a copy, so the caller's keeps its own.
  record.clear_checksum();
  Hash hash;
  hash.Add(ProtoUtils::ToBytes(record));
  return hash.Value();
}

}  // namespace

BattleData::BattleData(GameData data)
    : data_(std::move(data)), blueprints_(data_.entities), objectives_(data_.objectives), version_(GetVersion(data_)) {}

std::unique_ptr<GameModel> BattleData::Build(const dtos::validation::MatchRecord& record) const {
  // A record without a version is accepted with any data.
  if (!record.version().empty() && record.version() != version_) {
    throw std::runtime_error("The battle was recorded with other game data");
  }
  const core::ZozizData* battle = GetZozizData(data_.campaigns, record.zozizdataid());
  if (!battle) throw std::runtime_error(fmt::format("There is no battle '{}'", record.zozizdataid()));
  const std::string& map = GetZozizID(*battle, record.zozizvariationid());
  const core::Zoziz* siege = GetZoziz(data_.sieges, map);
  if (!siege) throw std::runtime_error(fmt::format("There is no map '{}'", map));
  // Two players may also meet on a map that has only one side.
  const int32_t sides = GetMinimumPlayerCount(*siege);
  // With 1 side, 1 or 2 players fit. With 2 sides it takes exactly 2, and with 3 exactly 3.
  if (record.players_size() < sides || record.players_size() > std::max(sides, 2)) {
    throw std::runtime_error(
        fmt::format("The map '{}' doesn't fit the number of players, which is {}: its number of sides is {}", map,
                    record.players_size(), sides));
  }
  return std::make_unique<GameModel>(record.matchid(), *siege, &objectives_.GetObjectiveSet(battle->sobjectiveid()),
                                     std::vector(record.players().begin(), record.players().end()), blueprints_,
                                     GameConfig(data_.game));
}

RecordedMatch::RecordedMatch(const BattleData& data, dtos::validation::MatchRecord record)
    : match_(data.Build(record)) {
  // Build has already compared the record's own version by now, so overwriting it hides no
  // mismatch.
  record.set_version(data.Version());
  // Play writes the input anew. Left in place, the old frames would be there twice.
  record.mutable_input()->Clear();
  *record_.mutable_battle()->mutable_match() = std::move(record);
}

void RecordedMatch::Play(const InputSource& nextInput) {
  // Frames of 0.05 seconds give 20. At least 1 is needed, as it divides the frame number below.
  const int32_t framesPerSecond = std::max(1, Fixed::RoundToInt(1 / match_->FrameDuration()));
  auto* match = record_.mutable_battle()->mutable_match();
  while (!match_->GameResult()) {
    if (match_->CurrentTime() >= GameModel::MAX_DURATION) throw std::runtime_error("The battle has no end");
    match_->SimulateFrame(nextInput());
    // What the match accepted is recorded, not what the source offered. Frames without input are
    // left out.
    const core::GameInputFrame input = match_->InputProcessor()->AcceptedInput();
    if (HasInput(input)) AddFrame(match->mutable_input(), match_->CurrentFrame(), input);
    course_.Fold(match_->StateHash());
    // The hash takes in every frame but is stored once a second. The last frame adds an entry too,
    // so a difference in an unfinished second is also noticed.
    if (match_->CurrentFrame() % framesPerSecond == 0 || match_->GameResult()) record_.add_course(course_.Value());
  }
  *record_.mutable_battle()->mutable_clientresult() = *match_->GameResult();
}

void Replay(const core::BattleRecord& record, RecordedMatch* battle) {
  const core::GameInput& input = record.battle().match().input();
  // Play asks for input before it simulates, but stores it under the frame number reached
  // afterwards, hence the 1.
  battle->Play([&] { return GetFrame(input, battle->Match()->CurrentFrame() + 1); });
  const auto [was, is] = std::ranges::mismatch(record.course(), battle->Record().course());
  // The comparison stops at the first difference or where the shorter course ends, so both must be
  // at their end. If the first 12 entries agree and the next doesn't, the message says 12.
  if (was != record.course().end() || is != battle->Record().course().end()) {
    throw std::runtime_error(fmt::format("The battle goes another way than it was recorded, from second {} on",
                                         was - record.course().begin()));
  }
  if (ProtoUtils::ToBytes(record.battle().clientresult()) !=
      ProtoUtils::ToBytes(battle->Record().battle().clientresult())) {
    throw std::runtime_error("The battle ends another way than it was recorded");
  }
}

std::string WriteRecord(core::BattleRecord record) {
  record.set_checksum(GetChecksum(record));
  return ProtoUtils::ToJson(record);
}

core::BattleRecord ReadRecord(const std::string& text) {
  core::BattleRecord record;
  try {
    ProtoUtils::ParseJson(text, &record);
  } catch (const std::runtime_error&) {
    throw std::runtime_error("This is no record of a battle, or a part of it is missing");
  }
  // Computed from the parsed record and not from the text, so different spacing in the JSON does
  // no harm.
  if (record.checksum() != GetChecksum(record)) throw std::runtime_error("The record was damaged");
  return record;
}

}  // namespace game
