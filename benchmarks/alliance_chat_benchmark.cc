// The alliance's home screen with all members and a full feed. All times are in milliseconds.
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <algorithm>

#include "benchmarks/content_client.h"
#include "client/connection/network_manager_service.h"
#include "client/flow/flow_scene_object.h"
#include "client/player/alliances/alliance_service.h"
#include "engine/scene/instantiate.h"

namespace game {
namespace {

// Publishes messages straight into the client's connection, without a server, to fill an alliance
// and its feed. It then times how long the home screen takes to open twice, and what a new line
// adds to a frame. The second screen stays open for the measurement of lines. The results are in
// the counters, as the benchmark's own time also contains the resting frames.
constexpr int MEMBERS = 30;

dtos::alliancemessaging::CommsFeedMsg MakeLine(int number) {
  dtos::alliancemessaging::CommsFeedMsg line;
  line.set_id(number);
  line.set_playerid(fmt::format("player{}", number % MEMBERS));
  line.set_utcepoch(ToEpochSeconds(Time().UtcNow()));
  line.mutable_chatdata()->set_msg(
      fmt::format("{}: to the walls! They come from the north, and have ladders.", number));
  return line;
}

/// The frame in which a line arrives, beyond a frame in which nothing happens. The aim is 2. With the argument 0,
/// nothing is drawn.
void NewLineInAFullChat(benchmark::State& state) {
  ContentClient client(state.range(0) != 0);
  AllianceInfo alliance;
  alliance.set_id("alliance");
  alliance.set_name("Keepers of the Ford");
  alliance.set_fullinfo(true);
  alliance.set_size(MEMBERS);
  alliance.set_location("EU");
  for (int i = 0; i < MEMBERS; ++i) {
    AllianceMember& member = *alliance.add_members();
    member.set_id(fmt::format("player{}", i));
    member.set_name(EncodePlayerName(fmt::format("Wilhelmina {}", i)));
    member.set_elo(1000 + i);
  }
  Services::Get<PlayerDataService>().Data().SetPlayerID("player0");
  ServerConnection().Publish(msgtypes::AllianceInfo, alliance);
  // The result is dropped. The call is here so that the service has been requested before the
  // lines are published.
  Services::Get<AllianceService>();
  int count = 0;
  // Counts on through the filling and the measurement, so no id comes twice.
  const auto addLine = [&] { ServerConnection().Publish(msgtypes::AllianceCommsMsg, MakeLine(++count)); };
  while (count < static_cast<int>(MAX_ALLIANCE_FEED_ENTRIES)) addLine();

  const auto measureFrame = [&] {
    const Stopwatch watch;
    client.Frame(1.0 / 60);
    return watch.Milliseconds();
  };
  Ref<SceneObject> screen;
  for (const char* opening : {"first_opening", "next_opening"}) {
    if (screen) screen->Destroy();
    // Takes the frame after the old screen's destruction out of the opening's time.
    measureFrame();
    const Stopwatch watch;
    screen = Instantiate(*App::Current().GetAssets().Load<SceneObject>("menus/alliance/home.yaml"));
    screen->GetComponent<FlowSceneObject>()->Initialize(std::make_shared<EventChannel>(),
                                                        std::make_shared<DataChannel>());
    client.Frame(1.0 / 60);
    state.counters[opening] = watch.Milliseconds();
    // Lets the screen settle for a second of game time. These times are not used.
    for (int i = 0; i < 60; ++i) measureFrame();
  }

  double resting = 0, added = 0, longest = 0;
  for (auto _ : state) {
    // Adds the mean of 20 frames, so that one iteration adds one resting frame to compare with.
    for (int i = 0; i < 20; ++i) resting += measureFrame() / 20;
    const Stopwatch watch;
    addLine();
    client.Frame(1.0 / 60);
    added += watch.Milliseconds();
    longest = std::max(longest, watch.Milliseconds());
  }
  const auto lines = static_cast<double>(state.iterations());
  state.counters["resting"] = resting / lines;
  state.counters["new_line"] = (added - resting) / lines;
  state.counters["longest"] = longest;
}
BENCHMARK(NewLineInAFullChat)->Arg(0)->Arg(1)->Iterations(30)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
