#include <gmock/gmock.h>

#include <fstream>
#include <thread>

#include "tests/tools/battles.h"

namespace game {
namespace {

using testing::HasSubstr;

const BattleData& Data() {
  static const BattleData data(ReadSources(CONTENT));
  return data;
}

core::BattleRecord Play(const char* map) {
  const core::BattlePlans plans = ReadPlans();
  const auto plan = std::ranges::find(plans.plans(), map, &core::BattlePlan::map);
  return PlayPlan(Data(), *plan);
}

/// What is wrong with replaying the record, or nothing.
std::string TryReplay(const std::string& text) {
  try {
    const core::BattleRecord record = ReadRecord(text);
    RecordedMatch battle(Data(), record.battle().match());
    Replay(record, &battle);
    return "";
  } catch (const std::runtime_error& error) {
    return error.what();
  }
}

// Any change of the rules shows here. If it is meant, or if the game data changed, record the battle anew:
//   ./play --save tests/tools/recorded_battle.json
TEST(BattleTest, GoesAsItWasRecorded) {
  std::ifstream file(CONTENT / "../tests/tools/recorded_battle.json");
  EXPECT_EQ(TryReplay({std::istreambuf_iterator(file), {}}), "");
}

TEST(BattleTest, RefusesRecordsThatWereDamagedOrDontFit) {
  const core::BattleRecord record = Play("grey_hold");
  const std::string text = WriteRecord(record);
  EXPECT_EQ(TryReplay(text), "");

  EXPECT_THAT(TryReplay(text.substr(0, text.size() / 2)), HasSubstr("a part of it is missing"));
  std::string damaged = text;
  damaged.replace(damaged.find("leapers"), 7, "loopers");
  EXPECT_EQ(TryReplay(damaged), "The record was damaged");

  core::BattleRecord other = record;
  other.mutable_battle()->mutable_match()->set_version("older");
  EXPECT_EQ(TryReplay(WriteRecord(other)), "The battle was recorded with other game data");
  other = record;
  other.mutable_battle()->mutable_match()->set_matchid(2);
  EXPECT_THAT(TryReplay(WriteRecord(other)), HasSubstr("goes another way"));
  other = record;
  other.mutable_battle()->mutable_clientresult()->set_winningfaction(7);
  EXPECT_EQ(TryReplay(WriteRecord(other)), "The battle ends another way than it was recorded");
  other = record;
  auto* players = other.mutable_battle()->mutable_match()->mutable_players();
  while (players->size() < 3) *players->Add() = players->Get(0);
  EXPECT_THAT(TryReplay(WriteRecord(other)), HasSubstr("doesn't fit the number of players, which is 3"));
}

TEST(BattleThreads, DontDisturbEachOther) {
  core::BattleRecord first;
  core::BattleRecord second;
  std::thread other([&] { first = Play("grey_hold"); });
  second = Play("grey_hold");
  other.join();
  EXPECT_TRUE(ProtoUtils::ToBytes(first) == ProtoUtils::ToBytes(second));
}

}  // namespace
}  // namespace game
