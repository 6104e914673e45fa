/*
 * Replays a recorded battle against the current rules and game data, and shows that a record that
 * was cut, altered or made for other data is refused with a text that tells why. TryReplay is the
 * common path: it reads the record, builds the match from it, plays it and turns a thrown error
 * into text. The film of the menu is built and simulated directly instead, since there only the
 * aims of both sides count. The tests share one set of game data, which is read on first use.
 */
#include "master_data/battle.h"

#include <gmock/gmock.h>

#include <thread>

#include "base/files.h"
#include "simulation/combat/aim_group_component.h"
#include "simulation/entities/any_utils.h"
#include "simulation/match/player_faction.h"
#include "tests/project_folders.h"

namespace game {
namespace {

using testing::HasSubstr;

// A local static is initialised once even if two threads come here together: the second one waits
// until the data is complete. BattleThreads needs this when it runs alone.
const BattleData& Data() {
  static const BattleData data(ReadGameDataSources(SourceFolder() / "content"));
  return data;
}

std::string ReadPinnedBattle() { return ReadFile(SourceFolder() / "tests/master_data/recorded_battle.json"); }

/// The error that replaying the record throws, or an empty text.
std::string TryReplay(const std::string& text) {
  // Reading stands inside the try as well, so damage found there and a replay that goes astray
  // both come back as text. Exceptions that aren't a std::runtime_error pass through and fail the
  // test.
  try {
    const core::BattleRecord record = ReadRecord(text);
    RecordedMatch battle(Data(), record.battle().match());
    Replay(record, &battle);
    return "";
  } catch (const std::runtime_error& error) {
    return error.what();
  }
}

TEST(BattleTest, GoesAsItWasRecorded) {
  EXPECT_EQ(TryReplay(ReadPinnedBattle()), "") << "The rules or the game data have changed. If that is intended, "
                                                  "record the battle anew, from the project's root:\n"
                                                  "  tools/battle --save tests/master_data/recorded_battle.json";
}

TEST(BattleTest, RefusesRecordsThatWereDamagedOrDontFit) {
  const std::string text = ReadPinnedBattle();
  const core::BattleRecord record = ReadRecord(text);

  EXPECT_THAT(TryReplay(text.substr(0, text.size() / 2)), HasSubstr("a part of it is missing"));
  std::string damaged = text;
  // Both words have seven letters, so the text keeps its length and only its content is wrong. The
  // record must have raiders in it: without them find gives npos and replace throws
  // std::out_of_range.
  damaged.replace(damaged.find("raiders"), 7, "readers");
  EXPECT_EQ(TryReplay(damaged), "The record was damaged");

  // WriteRecord writes the altered records anew, so they get past the check for damage and fail
  // for the reason under test. Each change starts from a fresh copy of the intact record.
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

TEST(BattleTest, BothSidesAimTheirEnginesInTheFilmThatOpensTheGame) {
  dtos::validation::ValidateGame film;
  ProtoUtils::ParseJson(ReadFile(SourceFolder() / "content/assets/menus/campaign/introduction.json"), &film);
  film.mutable_match()->clear_version();
  const std::unique_ptr<GameModel> match = Data().Build(film.match());
  match->SimulateToEnd(film.match().input());
  for (const int32_t side : {0, 1}) {
    bool hasTarget = false;
    for (const Entity* entity : *match->GetPlayerFaction(side)) {
      const auto* engines = entity->TryGetComponent<AimGroupComponent>();
      // One engine with a target is enough for a side. Entities without the component give a null
      // pointer, which the && stops at.
      hasTarget |= engines && engines->DesiredTarget();
    }
    EXPECT_TRUE(hasTarget) << "Side " << side
                           << ": the ids of the siege engines have changed, so record the film anew, from the "
                              "project's root:\n  tools/build release --target picture_of_battle content\n"
                              "  build/release/client/app/picture_of_battle build/release/content arena_twin_gates "
                              "/tmp/film.png --seed 2 --level 5 --at 32 "
                              "--army berserker,pyromancer,shieldmen,raiders,wolves,trebuchet,bombard,ballista "
                              "--opponent warden,judge,crossbowmen,raiders,shieldmen,trebuchet,scorcher,sentry "
                              "--record content/assets/menus/campaign/introduction.json";
  }
}

TEST(BattleThreads, DontDisturbEachOther) {
  const std::string text = ReadPinnedBattle();
  std::thread other([&] { EXPECT_EQ(TryReplay(text), ""); });
  EXPECT_EQ(TryReplay(text), "");
  // The thread holds a reference to the text, so it has to end before the text does. Destroying a
  // thread that wasn't joined would also end the whole program.
  other.join();
}

}  // namespace
}  // namespace game
