/*
 * Runs whole matches built from a Duel and checks what they promise to their surroundings: the
 * order of services, the numbering of players and frames, when a match ends, and that equal input
 * leads to equal states. Tests change the Duel's fields before calling Build, then advance the
 * match with SimulateFrame, Play or SimulateToEnd. StateHash stands in for comparing complete
 * states.
 */
#include "simulation/match/game_model.h"

#include <gmock/gmock.h>

#include "tests/simulation/match/duel.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::ThrowsMessage;

// Global because the match creates and calls the guests itself. It has to be cleared before each
// observed step, or entries from the step before would break the expected order.
std::vector<std::string> modelTrace;

/// Requests every service of the match, and logs the order in which it receives them.
class Guest final : public TestComponent<Guest>,
                    public IConfigObserver,
                    public IEntityLibraryObserver,
                    public IFactionManagerInteractor,
                    public IInitializable,
                    public INavigationInteractor,
                    public IPhysicsInteractor,
                    public IRandomizer,
                    public IRecordable,
                    public ISceneObserver,
                    public ISpawner,
                    public IZozizSettingsObserver {
 public:
  void SetSceneEntities(IReadOnlyEntitySet*) override { modelTrace.push_back("scene"); }
  void SetEntityLibrary(IReadOnlyEntitySet*) override { modelTrace.push_back("library"); }
  void SetSpawner(SpawnMethod*) override { modelTrace.push_back("spawner"); }
  void SetConfig(GameConfig*) override { modelTrace.push_back("config"); }
  void SetZozizSettings(const game::ZozizSettings*) override { modelTrace.push_back("settings"); }
  void Initialize() override { modelTrace.push_back("start"); }
  void SetRandom(RNG*) override { modelTrace.push_back("random"); }
  void RegisterNavigationSystem(NavigationSystem*) override { modelTrace.push_back("navigation"); }
  void RegisterPhysicsSystem(game::PhysicsSystem*) override { modelTrace.push_back("physics"); }
  // Logged as well, so that an update during the handing out of services would show up as an
  // unexpected entry.
  void Update() override { modelTrace.push_back("update"); }
  void RegisterFactionManager(IFactionManager*) override { modelTrace.push_back("factions"); }
};

TEST(GameModel, ServesEverybodyInTheOrderInWhichItWasBuilt) {
  RegisterTestComponent<Guest>();
  Duel duel;
  const auto match = duel.Build();
  const auto expectOrder = [] {
    EXPECT_THAT(modelTrace, ElementsAre("scene", "library", "spawner", "config", "settings", "start", "random",
                                        "navigation", "physics", "factions"));
  };
  modelTrace.clear();
  // Here the component is added while the entity is being spawned; below, one is added to an
  // entity that already stands in the scene. Both ways must give it the same services in the same
  // order.
  Entity* guest = match->Scene()->SpawnEmpty([](Entity* entity) { entity->AddComponent<Guest>(); });
  expectOrder();
  modelTrace.clear();
  guest->AddComponent<Guest>();
  expectOrder();
}

TEST(GameModel, NumbersPlayersByTheirIdsAndFramesFromZero) {
  struct Watcher {
    void OnFrameStarted(GameModel*, int32_t frame, const core::GameInputFrame*) { frames.push_back(frame); }
    void OnFrameEnded(GameModel*, int32_t frame, const core::GameInputFrame*) { frames.push_back(frame); }
    std::vector<int32_t> frames;
  } watcher;
  Duel duel;
  // Numbers follow the byte order of the ids and not the order of this list. Capitals come before
  // small letters, so Z is 0, a is 1 and b is 2.
  duel.Players = {Duel::Player("b", {}), Duel::Player("Z", {}), Duel::Player("a", {})};
  const auto match = duel.Build();
  EXPECT_EQ(match->GetPlayerNumber("Z"), 0);
  EXPECT_EQ(match->GetPlayerNumber("a"), 1);
  EXPECT_EQ(match->GetPlayerFaction(2)->PlayerData.playerid(), "b");
  EXPECT_THAT([&] { match->GetPlayerNumber("c"); },
              ThrowsMessage<std::runtime_error>("[GameModel] Player with id (c) is not taking part in this game."));

  // Equal ids would leave the numbering ambiguous, so building the match has to fail.
  duel.Players.push_back(Duel::Player("b", {}));
  EXPECT_THAT([&] { duel.Build(); }, ThrowsMessage<std::runtime_error>("[GameModel] Two players have the id (b)."));

  EXPECT_EQ(match->CurrentTime(), 0);
  match->FrameStarted.Add<&Watcher::OnFrameStarted>(&watcher);
  match->FrameEnded.Add<&Watcher::OnFrameEnded>(&watcher);
  match->SimulateFrame();
  // FrameStarted is raised before the counter moves on, so it reports -1 for the first frame, and
  // FrameEnded then reports 0. The clock has advanced by one frame of 0.25 seconds.
  EXPECT_THAT(watcher.frames, ElementsAre(-1, 0));
  EXPECT_EQ(match->CurrentTime(), Fixed(0.25));

  match->Dispose();
  EXPECT_FALSE(match->FrameStarted.IsEmpty());
  EXPECT_TRUE(match->FrameEnded.IsEmpty());
}

TEST(GameModel, KnowsTheOriginalsOfWhatStandsOnTheMap) {
  Duel duel;
  const auto match = duel.Build();
  // Entity 0 already stands in the scene of a newly built match. Its original must be found in the
  // match's own library, beside blueprints such as the archer, and must be frozen.
  const Entity* original = match->EntityLibrary().Get(GetOriginalEntityUID(match->ActiveEntities()->Get("0")));
  ASSERT_NE(original, nullptr);
  EXPECT_TRUE(IsQuantumGate(original));
  EXPECT_TRUE(original->IsFrozen());
  EXPECT_NE(match->EntityLibrary().Get("archer"), nullptr);
}

TEST(GameModel, EndsWhenOneSideIsLeft) {
  // No winner means that the match goes on, while -1 means that it ended without one. The winners
  // are declared in the listed order, after the losers have forfeited.
  struct Case {
    std::string name;
    int32_t players;
    std::vector<int32_t> losers;
    std::vector<int32_t> winners;
    std::optional<int32_t> winner;
  };
  // One remaining player wins only if there were others to begin with: alone, a player just plays
  // on. In the last case player 1 wins, although it forfeited before and player 2 declared its win
  // first.
  for (const Case& each : {Case{"goes on", 2, {}, {}, std::nullopt}, Case{"one left", 2, {0}, {}, 1},
                           Case{"nobody left", 2, {0, 1}, {}, -1}, Case{"two of three left", 3, {1}, {}, std::nullopt},
                           Case{"last of three", 3, {0, 2}, {}, 1}, Case{"alone and lost", 1, {0}, {}, -1},
                           Case{"alone", 1, {}, {}, std::nullopt}, Case{"first winner", 3, {1}, {2, 1}, 1}}) {
    SCOPED_TRACE(each.name);
    Duel duel;
    // Without entities on the map and with an objective entity that has no components, nothing but
    // the forfeits and declared wins can decide the match.
    duel.Map.clear_entitydata();
    duel.Objectives = StoredEntity("none");
    duel.Players.clear();
    for (int32_t i = 0; i < each.players; ++i) {
      duel.Players.push_back(Duel::Player(std::to_string(i), {}));
      duel.Players.back().set_isdebuguser(true);
    }
    const auto match = duel.Build();
    for (const int32_t player : each.losers) match->GetPlayerFaction(player)->Forfeit();
    for (const int32_t player : each.winners) match->GetPlayerFaction(player)->DebugWin();
    match->SimulateFrame();
    // The second frame must not replace the result, which is why its frame is still expected to be
    // 0 below.
    match->SimulateFrame();
    ASSERT_EQ(match->GameResult() != nullptr, each.winner.has_value());
    EXPECT_EQ(match->GameFinished(), each.winner.has_value());
    if (!each.winner) continue;
    EXPECT_EQ(match->GameResult()->frame(), 0);
    EXPECT_EQ(match->GameResult()->winningfaction(), *each.winner);
    // Losers are listed in the result too, so its size equals the number of players.
    EXPECT_EQ(match->GameResult()->objectiveresults_size(), each.players);
  }
}

TEST(GameModel, TellsItsResultOnce) {
  struct Watcher {
    void OnGameEnded(GameModel* match, const core::MatchResult& result) {
      ends.push_back(result.frame());
      // Listeners are told before the match counts as finished.
      EXPECT_FALSE(match->GameFinished());
    }
    std::vector<int32_t> ends;
  } watcher;
  Duel duel;
  const auto match = duel.Build();
  match->GameEnded.Add<&Watcher::OnGameEnded>(&watcher);
  match->SimulateFrame();
  match->GetPlayerFaction(0)->Forfeit();
  for (int i = 0; i < 3; ++i) match->SimulateFrame();
  // The forfeit comes after frame 0, so frame 1 ends the match. The two frames that follow must
  // not raise the event again.
  EXPECT_THAT(watcher.ends, ElementsAre(1));
}

/// Input in which two armies fight until one player forfeits.
core::GameInput Campaign() {
  core::GameInput input;
  const auto add = [&](int32_t frame, std::initializer_list<core::PlayerInputFrame> players) {
    core::GameInputFrame all;
    for (const core::PlayerInputFrame& player : players) Add(&all, player);
    AddFrame(&input, frame, all);
  };
  // Previews and deploys a unit at the same point within one frame. Player 0 starts at z -26 and
  // player 1 opposite at 26, so their armies meet.
  const auto deploy = [](int32_t player, const char* unit, int32_t x, Fixed progress) {
    return InputOf<GameCommand>(player, {At<core::PreviewDeployCommand>(unit, {x, 0, player == 0 ? -26 : 26}),
                                         At<core::DeployCommand>(unit, {x, 0, player == 0 ? -26 : 26}, progress)});
  };
  add(2, {deploy(0, "catapult", 4, Fixed::Half), deploy(1, "archer", -3, 0)});
  add(20, {deploy(0, "king", 0, 1)});
  add(60, {deploy(1, "swordsman", 5, Fixed(0.125)), deploy(0, "swordsman", -4, Fixed(0.25))});
  // Packs the whole aiming sequence into one frame, next to a power and a unit deployed in the
  // frame before, to cover commands that follow each other without a pause.
  add(61, {InputOf<GameCommand>(0, {At<core::DeployCommand>("rain", {2, 0, 12}), About<core::StartAimCommand>("10"),
                                    At<core::AimCommand>("10", {0, 0, 2}), About<core::StopAimCommand>("10", 1)})});
  add(100, {deploy(1, "king", 2, 0), deploy(0, "archer", 0, 0)});
  // Ends the match for certain, so the loop that waits for a result cannot run forever.
  add(400, {InputOf<GameCommand>(1, {core::ForfeitCommand()})});
  return input;
}

TEST(GameModel, PlaysARecordToTheSameResultEverywhere) {
  Duel duel;
  const core::GameInput record = Campaign();
  const auto match = duel.Build(7);
  FixedHash hash;
  while (!match->GameResult()) {
    // CurrentFrame is the last frame completed, -1 at first, so the input for the coming one is
    // found at the next number. Frames without recorded input pass null.
    match->SimulateFrame(GetFrame(record, match->CurrentFrame() + 1));
    // Adds the state after each frame and not just the final one, so that a deviation that later
    // evens out is noticed too. The cast keeps the bits of the hash, as FixedHash is fed with
    // Fixed values here.
    hash.Add(Fixed::FromRaw(static_cast<int64_t>(match->StateHash())));
  }
  EXPECT_EQ(match->GameResult()->frame(), 400);
  EXPECT_EQ(match->GameResult()->winningfaction(), 0);
  // This number pins the whole course of the match. A change to the rules, the Duel's data, the
  // campaign or the arithmetic can alter it, and it then has to be replaced deliberately. A
  // difference between platforms means that they no longer compute the same match.
  EXPECT_EQ(hash.Value(), 1553081409087707789U);

  const auto replay = duel.Build(7);
  // The replay goes through SimulateToEnd instead of the loop above, so both ways of running a
  // record are held to the same bytes.
  EXPECT_EQ(ProtoUtils::ToBytes(replay->SimulateToEnd(record)), ProtoUtils::ToBytes(*match->GameResult()));
  EXPECT_EQ(replay->StateHash(), match->StateHash());
  const auto other = duel.Build(8);
  other->SimulateToEnd(record);
  // The same record with another number passed to Build has to end in another state, which shows
  // that the hash reacts to it.
  EXPECT_NE(other->StateHash(), match->StateHash());
}

TEST(GameModel, SurvivesWhateverPlayersSend) {
  struct Watcher {
    void OnInvalidCommand(int32_t, const google::protobuf::Any&) { ++reports; }
    int reports = 0;
  };
  // Fills the package by hand, which allows types and contents that PackCommand would not produce.
  const auto packed = [](const std::string& type, const std::string& bytes) {
    google::protobuf::Any any;
    any.set_type_url(type);
    any.set_value(bytes);
    return any;
  };
  const auto command = [](const GameCommand& each) { return PackCommand(each); };
  // Positions up to the ends of Fixed's range. As a target for a preview, a power or an aim they
  // have to be reported and dropped.
  const Fixed3 far(46340, 0, 46340), wrapped(65536, 0, 0), endless(Fixed::MinValue, Fixed::MaxValue, Fixed::MinValue);
  // The reports are the expected number of InvalidCommand events. Zero marks commands that are
  // readable but have no effect here, such as aiming an engine that belongs to the other player.
  struct Case {
    std::string name;
    int32_t player;
    google::protobuf::Any packed;
    int reports;
  };
  const std::string prefix = "type.googleapis.com/game.core.";
  Duel duel;
  // Makes the case "no look" possible, in which a unit of the army cannot be previewed. It relies
  // on the swordsman being the first blueprint and the graphic being his last component.
  duel.Blueprints.mutable_sentities(0)->mutable_scomponents()->RemoveLast();  // the swordsman's preview graphic
  for (const Case& each : {
           // The cases go from packages that cannot be read, through senders without the right to
           // a command, to targets that do not fit. In "too long" the id alone has the maximum
           // size, so the command around it exceeds the limit.
           Case{"nothing", 0, {}, 1},
           Case{"no command", 0, AnyUtils::Create(core::HealthComponent()), 1},
           Case{"unknown", 0, packed(prefix + "Cheat", ""), 1},
           Case{"no type", 0, packed("game.core.ForfeitCommand", ""), 1},
           Case{"damaged", 0, packed(prefix + "ForfeitCommand", "\x0A\x7F"), 1},
           Case{"no text", 0, packed(prefix + "DeployCommand", "\x12\x01\xFF"), 1},
           Case{"too long", 0, command(About<core::CancelPreviewCommand>(std::string(MAX_COMMAND_SIZE, 'x'))), 1},
           Case{"nobody's", 2, command(core::ForfeitCommand()), 1},
           Case{"neutral", -1, command(At<core::DeployCommand>("archer", {0, 0, 0})), 1},
           Case{"nobody's aim", -1, command(At<core::AimCommand>("10", {0, 0, 0})), 0},
           Case{"cheating win", 0, command(core::DebugWinCommand()), 1},
           Case{"cheating draw", 0, command(core::DebugDrawCommand()), 1},
           Case{"not in the army", 0, command(At<core::DeployCommand>("gate", {0, 0, 0})), 0},
           Case{"no look", 0, command(At<core::PreviewDeployCommand>("swordsman", {0, 0, -26})), 1},
           Case{"no preview", 0, command(About<core::CancelPreviewCommand>("archer")), 0},
           Case{"far preview", 0, command(At<core::PreviewDeployCommand>("archer", far)), 1},
           Case{"endless preview", 0, command(At<core::PreviewDeployCommand>("rain", endless)), 1},
           Case{"far power", 0, command(At<core::DeployCommand>("rain", far)), 1},
           Case{"wrapped power", 0, command(At<core::DeployCommand>("rain", wrapped)), 1},
           Case{"far aim", 0, command(At<core::AimCommand>("10", wrapped)), 1},
           Case{"aim of no engine", 0, command(At<core::AimCommand>("0", {0, 0, 0})), 0},
           Case{"other's engine", 1, command(At<core::AimCommand>("10", {0, 0, 0})), 0},
       }) {
    SCOPED_TRACE(each.name);
    // Two equal matches, of which one receives the hostile command. If their states agree at the
    // end, the command left no trace.
    const auto match = duel.Build(), undisturbed = duel.Build();
    Watcher watcher;
    match->InputProcessor()->InvalidCommand.Add<&Watcher::OnInvalidCommand>(&watcher);
    core::GameInputFrame attack;
    // Gives player 0 an engine, the entity 10 that the aim cases refer to. Other spawns before it
    // could shift that id.
    Add(&attack, InputOf<GameCommand>(0, {At<core::DeployCommand>("catapult", {4, 0, -26})}));
    for (GameModel* both : {match.get(), undisturbed.get()}) {
      both->SimulateFrame(&attack);
      Play(both, 3);
    }
    core::GameInputFrame hostile;
    // Builds the input directly instead of through Add and AddCommand, so that the package reaches
    // the match exactly as listed, even for player numbers that nobody has.
    hostile.add_players()->set_playernumber(each.player);
    *hostile.mutable_players(0)->add_scommands() = each.packed;
    match->SimulateFrame(&hostile);
    // The other match has to simulate the same number of frames, or the hashes would differ for
    // that reason alone.
    undisturbed->SimulateFrame();
    EXPECT_EQ(watcher.reports, each.reports);
    // Plays on for a while before comparing, so that delayed effects of the command would show as
    // well.
    for (GameModel* both : {match.get(), undisturbed.get()}) Play(both, 6);
    EXPECT_EQ(match->StateHash(), undisturbed->StateHash());
  }
}

TEST(GameModel, GivesUpOnARecordWithoutAResult) {
  Duel duel;
  // An empty record holds no forfeit, so the time limit is what stops this match.
  EXPECT_THAT([&] { duel.Build()->SimulateToEnd({}, {}, 20); },
              ThrowsMessage<std::runtime_error>("[GameModel] The match has no result after 20 seconds."));
  // The second argument is asked whether to cancel, and this one agrees at once.
  EXPECT_THROW(duel.Build()->SimulateToEnd({}, [] { return true; }), MatchCanceledError);
  *duel.Rules.mutable_sframeduration() = ToStored(0);
  // With frames of no duration the clock would stand still and the time limit would never be
  // reached, so this has to fail instead of looping.
  EXPECT_THROW(duel.Build()->SimulateToEnd({}), std::runtime_error);
}

}  // namespace
}  // namespace game
