/*
 * Exercises the helpers that turn single commands into a player's input, join several inputs into
 * one and file them by player and frame. Describe flattens an input into short strings, so one
 * matcher checks the order, kind, entity and progress of its commands together.
 */
#include "simulation/match/game_input.h"

#include <gmock/gmock.h>

#include "tests/simulation/match/duel.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::ThrowsMessage;

/// The commands in their order, such as "deploy king 0.5".
std::vector<std::string> Describe(const core::PlayerInputFrame& input) {
  // Indexed by the position of the command's type in GameCommand, so the order here has to follow
  // the alternatives there.
  static constexpr const char* NAMES[] = {"preview", "deploy",  "cancel",    "start",     "aim",
                                          "stop",    "forfeit", "debug win", "debug draw"};
  std::vector<std::string> commands;
  for (const google::protobuf::Any& packed : input.scommands()) {
    const std::optional<GameCommand> command = ReadCommand(packed);
    if (!command) {
      // A package that holds no command keeps its place as a question mark, so tests can see that
      // it was neither dropped nor moved.
      commands.push_back("?");
      continue;
    }
    const std::string* entity = EntityID(*command);
    commands.push_back(std::string(NAMES[command->index()]) + (entity ? " " + *entity : "") + " " +
                       FrameProgress(*command).ToString());
  }
  return commands;
}

TEST(GameInput, KeepsOnlyTheLastCommandOfAKindForAnEntity) {
  core::PlayerInputFrame input;
  for (const GameCommand& command : std::initializer_list<GameCommand>{
           About<core::DeployCommand>("king"), About<core::PreviewDeployCommand>("king"), core::ForfeitCommand(),
           About<core::DeployCommand>("archer"), About<core::DeployCommand>("king", 1), core::ForfeitCommand()}) {
    AddCommand(&input, command);
  }
  // The repeated deployment of the king removes the earlier one and goes to the end, behind the
  // archer. The preview of the king stays because it is another kind.
  EXPECT_THAT(Describe(input), ElementsAre("preview king 0", "forfeit 0", "deploy archer 0", "deploy king 1",  //
                                           "forfeit 0"));
}

TEST(GameInput, MergesFramesOneAfterTheOther) {
  EXPECT_EQ(Merge({}), std::nullopt);
  core::PlayerInputFrame first =
      InputOf<GameCommand>(1, {About<core::DeployCommand>("king", 0), About<core::DeployCommand>("archer", 1)});
  *first.add_scommands() = AnyUtils::Create(core::HealthComponent());
  const auto second =
      InputOf<GameCommand>(2, {About<core::DeployCommand>("king", Fixed::Half), core::ForfeitCommand()});
  EXPECT_THAT(Describe(*Merge({first})), ElementsAre("deploy king 0", "deploy archer 1", "?"));
  // Each of two frames gets half of the merged one. The archer's 1 becomes 1 / 2 = 0.5, and the
  // king's 0.5 in the second frame becomes (1 + 0.5) / 2 = 0.75, replacing his deployment from the
  // first.
  EXPECT_THAT(Describe(*Merge({first, second})),
              ElementsAre("deploy archer 0.5", "?", "deploy king 0.75", "forfeit 0.5"));
  EXPECT_EQ(Merge({second, first})->playernumber(), 2);
  EXPECT_THAT(Merge({core::PlayerInputFrame()})->scommands(), IsEmpty());
}

TEST(GameInput, TakesOneInputForEachPlayerAndFrame) {
  core::GameInputFrame frame;
  EXPECT_FALSE(HasInput(frame));
  Add(&frame, InputOf<GameCommand>(3, {}));
  // A registered player without commands does not count as input.
  EXPECT_FALSE(HasInput(frame));
  Add(&frame, InputOf<GameCommand>(0, {core::ForfeitCommand()}));
  EXPECT_TRUE(HasInput(frame));
  EXPECT_EQ(GetPlayerInput(frame, 3), &frame.players(0));
  EXPECT_EQ(GetPlayerInput(frame, 1), nullptr);
  // Registration goes by player number, so even an input without commands is refused the second
  // time.
  EXPECT_THAT([&] { Add(&frame, InputOf<GameCommand>(3, {})); },
              ThrowsMessage<std::runtime_error>(
                  "[GameInputFrame] This frame allready has input registered for this player (3)."));

  core::GameInput input;
  AddFrame(&input, 7, frame);
  EXPECT_EQ(GetFrame(input, 7)->players_size(), 2);
  EXPECT_EQ(GetFrame(input, 6), nullptr);
  EXPECT_THAT([&] { AddFrame(&input, 7, frame); },
              ThrowsMessage<std::runtime_error>("[GameInput] There is allready input registered for this frame: 7"));
}

}  // namespace
}  // namespace game
