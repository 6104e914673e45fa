// The rules that client and server must apply in the same way.
#include <gmock/gmock.h>

#include "base/log.h"
#include "protocol/frames.h"
#include "protocol/player_names.h"
#include "protocol/relayed_match.h"
#include "simulation/match/game_input.h"

namespace game {
namespace {

TEST(FramesTest, PayloadsComeOutWholeHoweverTheStreamIsSplit) {
  const std::vector<std::string> payloads = {std::string(300, 'a'), "b", "cc"};
  std::string stream;
  for (const std::string& payload : payloads) stream += MakeFrame(payload);
  EXPECT_EQ(stream.substr(0, 5), std::string("\0\0\x01\x2C"
                                             "a",
                                             5));
  for (const size_t pieceSize : {1u, 3u, 305u, 1000u}) {
    FrameReader reader;
    std::vector<std::string> read;
    for (size_t start = 0; start < stream.size(); start += pieceSize) {
      reader.Append(stream.substr(start, pieceSize));
      while (const std::optional<std::string> payload = reader.Next(300)) read.push_back(*payload);
    }
    EXPECT_EQ(read, payloads) << pieceSize;
    EXPECT_EQ(reader.Buffered(), 0);
  }
  FrameReader reader;
  reader.Append(stream.substr(0, 4));
  EXPECT_THROW(reader.Next(299), FrameError);
}

TEST(PlayerNamesTest, ChecksLengthThenChangesThenWords) {
  using Failed = dtos::account::ChangeNameFailed;
  core::GameConfig config;
  config.set_namelengthmin(3);
  config.set_namelengthmax(16);
  config.set_namechangesmax(1);
  struct Case {
    const char* Name;
    int32_t Changes;
    std::optional<Failed::Reason> Reason;
  };
  const Case cases[] = {
      {"Ann", 0, std::nullopt},
      {"ÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄÄ", 0, std::nullopt},
      {"😀😀😀😀😀😀😀😀a", 0, Failed::WRONGLENGHT},  // two code units each
      {"An", 1, Failed::WRONGLENGHT},
      {"shit", 1, Failed::ENOUGHTIMES},
      {"S h\u00A0I t", 0, Failed::PROFANITY},
      {"Accumulate", 0, std::nullopt},
      {"accumulate cum", 0, Failed::PROFANITY},
      {"An\nn", 0, Failed::UNKNOWN},
      {"   ", 0, Failed::UNKNOWN},
      {"\u200B\u200B\u200B", 0, Failed::UNKNOWN},  // each of these looks empty
      {"\u3164\u3164\u3164", 0, Failed::UNKNOWN},
      {"\u200D\u200D\u200D", 0, Failed::UNKNOWN},
      {"\u2800\u2800\u2800", 0, Failed::UNKNOWN},
      {"Ann\u202Enib", 0, Failed::UNKNOWN},  // reads "Annbin"
      {"s\u200Dhit", 0, Failed::PROFANITY},
      {"I \u2764\uFE0F Ann", 0, std::nullopt},
  };
  for (const Case& each : cases) EXPECT_EQ(CheckNameChange(each.Name, each.Changes, config), each.Reason) << each.Name;
}

TEST(PlayerNamesTest, TellsInnocentNamesFromTheWordsInsideThem) {
  for (const char* name :
       {"Assassin", "Cassandra", "Brass Cutlass", "Peacock", "Essex", "Scunthorpe", "Dickens", "Therapist", "Janus",
        "Grape Shot", "Canal Guard", "Night Raccoon", "Spicy Titan", "Jonas Stark", "Lukas Schmidt", "Wassermann",
        "Wise Men", "Texas Sharks", "Belagerungsexperten"}) {
    EXPECT_FALSE(ProfanityCheck(name)) << name;
  }
  for (const char* name : {"Ansporn", "Kassandra", "Rittersporn", "Fagott", "Assoziation", "Quasselt", "Dickkopf",
                           "Marias Sturm", "Vegas Star"}) {
    EXPECT_FALSE(ProfanityCheck(name)) << name;
  }
  for (const char* name : {"Assassin ass", "Peacock cock", "5h!t", "Sieg Heil", "d1ld0", "dasshole", "Jackass",
                           "Hard Ass", "What An Ass", "Trans Porn"}) {
    EXPECT_TRUE(ProfanityCheck(name)) << name;
  }
}

TEST(RelayedMatchTest, TheSeedIsTheAbsoluteHashOfTheId) {
  EXPECT_EQ(GetMatchSeed("abc"), 96354);
  EXPECT_EQ(GetMatchSeed("abcdef"), 1424385949);
  EXPECT_EQ(GetMatchSeed("polygenelubricants"), std::numeric_limits<int32_t>::min());
}

TEST(RelayedMatchTest, MergesEachPlayersInputsAndSkipsWhatDoesntBelong) {
  dtos::multiplayer::MultiplayerFrame frame;
  const auto add = [&](int32_t player, int32_t sentFor, const char* unit) {
    core::DeployCommand command;
    command.set_sentity(unit);
    core::MultiplayerInput input;
    input.set_frame(sentFor);
    input.mutable_input()->set_playernumber(player);
    AddCommand(input.mutable_input(), command);
    frame.add_input(input.SerializeAsString());
  };
  add(1, 9, "later");
  add(1, 8, "earlier");
  add(1, 8, "duplicate");
  frame.add_input("\xFF");
  add(2, 8, "stranger");
  add(0, 9, "only");

  int errors = 0;
  const LogRedirect count([&](LogType, const std::string&) { ++errors; });
  const core::GameInputFrame input = ReadRelayedFrame(frame, 2);
  std::vector<std::tuple<int32_t, std::string, Fixed>> commands;
  for (const core::PlayerInputFrame& player : input.players()) {
    for (const auto& packed : player.scommands()) {
      const GameCommand command = ReadCommand(packed).value();
      commands.emplace_back(player.playernumber(), *EntityID(command), FrameProgress(command));
    }
  }
  EXPECT_THAT(commands, testing::ElementsAre(std::tuple(0, "only", Fixed::Zero), std::tuple(1, "earlier", Fixed::Zero),
                                             std::tuple(1, "later", Fixed::Half)));
  EXPECT_EQ(errors, 3);
}

}  // namespace
}  // namespace game
