/*
 * Sends hand-built input frames to a two-player match and checks what its input processor accepts,
 * drops and reports. The fixture builds the match from a duel and hooks a handler into
 * InvalidCommand that logs the player number of each report. Tests run frames through Send, then
 * look at the factions, the log, the scene or the accepted input of the latest frame.
 */
#include "simulation/match/player_input_processor.h"

#include <gmock/gmock.h>

#include <string>
#include <vector>

#include "simulation/entities/entity_extensions.h"
#include "tests/simulation/match/duel.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class PlayerInputProcessorTest : public testing::Test {
 protected:
  static constexpr int32_t LIMIT = PlayerInputProcessor::MAX_COMMANDS_PER_FRAME;

  PlayerInputProcessorTest() {
    match->InputProcessor()->InvalidCommand.Add<&PlayerInputProcessorTest::OnInvalidCommand>(this);
  }
  void OnInvalidCommand(int32_t player, const google::protobuf::Any&) { reported.push_back(player); }

  /// Commands that are valid and do nothing.
  static core::PlayerInputFrame Idle(int32_t player, int32_t count) {
    return InputOf(player, std::vector(static_cast<size_t>(count), About<core::StopAimCommand>("nothing")));
  }
  static core::PlayerInputFrame Preview(int32_t player, const char* unit, int32_t x = 0) {
    return InputOf<GameCommand>(player, {At<core::PreviewDeployCommand>(unit, {x, 0, -30})});
  }
  /// Simulates a frame. Unlike `Add`, this lets a player come twice, as a forged record may.
  void Send(const std::vector<core::PlayerInputFrame>& players) {
    core::GameInputFrame input;
    for (const core::PlayerInputFrame& player : players) *input.add_players() = player;
    match->SimulateFrame(&input);
  }
  int32_t CountAccepted() const {
    const core::GameInputFrame accepted = match->InputProcessor()->AcceptedInput();
    int32_t count = 0;
    for (const core::PlayerInputFrame& player : accepted.players()) count += player.scommands_size();
    return count;
  }

  Duel duel;
  std::unique_ptr<GameModel> match = duel.Build();
  std::vector<int32_t> reported;
};

TEST_F(PlayerInputProcessorTest, LimitsTheCommandsOfEachPlayerInAFrame) {
  // All entries of player 0 count together: LIMIT - 1 idle commands and the archer fill the limit,
  // so the king and the 1000 behind it are dropped. The overrun is reported once, not per command,
  // and player 1 has its own limit.
  Send({Idle(0, LIMIT - 1), Preview(0, "archer"), Preview(0, "king"), Idle(0, 1000), Preview(1, "king")});
  EXPECT_TRUE(match->GetPlayerFaction(0)->HasPreview("archer"));
  EXPECT_FALSE(match->GetPlayerFaction(0)->HasPreview("king"));
  EXPECT_TRUE(match->GetPlayerFaction(1)->HasPreview("king"));
  EXPECT_THAT(reported, ElementsAre(0));

  Send({Preview(0, "king")});
  EXPECT_TRUE(match->GetPlayerFaction(0)->HasPreview("king"));
}

TEST_F(PlayerInputProcessorTest, CountsAllWhoAreNoPlayerAsOne) {
  std::vector<core::PlayerInputFrame> strangers;
  for (int32_t number = 2; number < 1000; ++number) strangers.push_back(Preview(number, "king"));
  strangers.push_back(Preview(1, "king"));
  Send(strangers);
  // The 998 strangers share one limit: LIMIT of their commands are reported one by one, and going
  // over adds a single report.
  EXPECT_EQ(reported.size(), LIMIT + 1);
  EXPECT_TRUE(match->GetPlayerFaction(1)->HasPreview("king"));
}

TEST_F(PlayerInputProcessorTest, SlowsALastingFloodDown) {
  int32_t accepted = 0;
  for (int32_t frame = 0; frame < 200; ++frame) {
    Send({Idle(0, LIMIT)});
    accepted += CountAccepted();
  }
  // The reserve is spent once; beyond it, only the sustained share per frame gets through.
  EXPECT_EQ(accepted, PlayerInputProcessor::COMMAND_RESERVE +
                          PlayerInputProcessor::SUSTAINED_COMMANDS_PER_FRAME * match->CurrentFrame());

  // The flood of player 0 costs player 1 nothing, and even with the reserve spent, a single
  // command of player 0 still passes.
  Send({Idle(1, LIMIT), InputOf<GameCommand>(0, {core::ForfeitCommand()})});
  EXPECT_EQ(CountAccepted(), LIMIT + 1);
  EXPECT_TRUE(match->GetPlayerFaction(0)->Lost());
}

TEST_F(PlayerInputProcessorTest, KeepsPreviewsFromPilingUp) {
  std::vector<GameCommand> flicker;
  while (flicker.size() < LIMIT) {
    flicker.push_back(At<core::PreviewDeployCommand>("archer", {0, 0, -30}));
    flicker.push_back(About<core::CancelPreviewCommand>("archer"));
  }
  // Asking for an id uses it up, so the king's preview gets the number behind it. The difference
  // taken below is the number of entities made since, this preview included.
  const int32_t firstId = std::stoi(match->Scene()->GetEntityID()) + 1;
  Send({Preview(0, "king")});
  for (int32_t frame = 0; frame < 200; ++frame) Send({InputOf(0, flicker)});
  EXPECT_EQ(std::stoi(match->Scene()->GetEntityID()) - firstId, PlayerFaction::MAX_PREVIEWS_PER_MATCH);

  // The player can still move a preview and deploy, and the opponent notices nothing.
  reported.clear();
  // The king's preview moves from x = 0 to 5 under its old id, so this works although no further
  // preview may be made.
  Send({Preview(0, "king", 5), Preview(1, "king")});
  EXPECT_GT(GetPosition(match->Scene()->Get(std::to_string(firstId))).X, 4);
  Send({InputOf<GameCommand>(0, {At<core::DeployCommand>("archer", {0, 0, -30})})});
  EXPECT_FALSE(match->GetPlayerFaction(0)->CanDeployUnit(match->CurrentTime()));
  EXPECT_THAT(reported, IsEmpty());
}

TEST_F(PlayerInputProcessorTest, AcceptedInputIsSmallAndReplaysTheSame) {
  core::PlayerInputFrame garbage = InputOf<GameCommand>(0, {About<core::DeployCommand>(std::string(100'000, 'x'))});
  garbage.add_scommands()->set_type_url(std::string(100'000, 'x'));
  *garbage.add_scommands() = PackCommand(About<core::DeployCommand>("x"));
  garbage.mutable_scommands(2)->mutable_value()->assign("\x12\x01\xFF");  // an id that isn't UTF-8

  const auto replay = duel.Build();
  testing::internal::CaptureStderr();
  for (int32_t frame = 0; frame < 20; ++frame) {
    // For player 0 this is command 3 + (LIMIT + 6 - frame) + 1, since the garbage counts too:
    // LIMIT + 1 in frame 9, exactly LIMIT in frame 10.
    const auto deploy = InputOf<GameCommand>(0, {At<core::DeployCommand>("archer", {frame, 0, -30}, Fixed::Half)});
    // The deployment is over the limit until frame 10.
    Send({garbage, Preview(1, "king", frame), Idle(7, 5), Idle(0, LIMIT + 6 - frame), deploy,
          Preview(0, "rain", frame)});
    EXPECT_EQ(match->GetPlayerFaction(0)->CanDeployUnit(0), frame < 10);
    const core::GameInputFrame accepted = match->InputProcessor()->AcceptedInput();
    EXPECT_LT(accepted.ByteSizeLong(), LIMIT * MAX_COMMAND_SIZE);
    // The replay sees only accepted input, so equal hashes show that whatever was left out had not
    // changed the match.
    replay->SimulateFrame(&accepted);
    EXPECT_EQ(replay->StateHash(), match->StateHash());
  }
  EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
  match->SimulateFrame();
  EXPECT_EQ(CountAccepted(), 0);
}

}  // namespace
}  // namespace game
