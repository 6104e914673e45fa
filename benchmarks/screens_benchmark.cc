// How smoothly the screens open, for a player of the whole game who has just started it. All times are in milliseconds.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "benchmarks/content_client.h"
#include "engine/graphics/rendering.h"
#include "server/alliances.h"
#include "server/inventory.h"
#include "simulation/entities/entity_extensions.h"
#include "tests/client/menus/game_user.h"

namespace game {
namespace {

/// Owns all units, is in an alliance and in the middle of a campaign, and has been in the main menu for a while.
class Veteran {
 public:
  Veteran() : client_(game_.AddClient(WithBootScene())) {
    Begin();
    const std::string id = client_.Get<PlayerDataService>().PlayerID();
    game_.Server.Game().EditAccount(id, [&](server::Account& account) {
      const BattleData& data = game_.Server.Data();
      for (size_t position = 0; const Entity* unit = data.Blueprints().Next(&position);) {
        if (GetDeployAmount(unit) > 0) server::AddCopies(account, *unit, 1);
      }
      for (const int campaign : {0, 1}) {
        auto& progress = *account.add_progress();
        progress.set_campaign(campaign);
        progress.set_siegeswon(2);
        progress.set_nextsiege(2);
      }
      server::GiveStartingArmies(account, data);
      server::AddCurrency(account, {.Gold = 10'000, .Gems = 1000});
      account.set_rating(500);
      GameUser::TakeDailyReward(account);
    });
    server::Alliances alliances(game_.Server.Disk(), game_.Server.Now());
    dtos::alliance::AllianceCreate wish;
    wish.set_name("Keepers of the Ford");
    alliances.AddMember(alliances.Create(wish), id, dtos::alliance::LEADER);

    client_.Quit();
    client_.Start();
    Begin();
    PlayerDataService& data = client_.Get<PlayerDataService>();
    data.Data().Stored().set_newestseasonshown(std::numeric_limits<int32_t>::max() - 1);
    data.SetOnGoingCampaign(1, 0);
    data.MarkStoryRead("Campaign1");
    player_->Wait(10);  // in the menu, which prepares what may come next
  }

  ScriptedPlayer& Player() { return *player_; }

  std::vector<double> Frames;

 private:
  void Begin() {
    player_.emplace(PlayerOf(game_, client_, MakeStep()));
    Rendering::Current().SetSkipsFrames(false);
    WaitForMainMenu(*player_);
    player_->SetFrameTime(1.0 / 30);
  }
  ScriptedPlayer::Step MakeStep() {
    return [this](double seconds) {
      game_.Server.Step(std::chrono::round<UtcTime::duration>(std::chrono::duration<double>(seconds)));
      const Stopwatch watch;
      client_.Use().Frames(1, seconds);
      Graphics& graphics = Graphics::Current();
      if (graphics.IsDrawing()) graphics.ReadPixels(graphics.ScreenTarget());  // waits for the driver
      Frames.push_back(watch.Milliseconds());
    };
  }

  OnlineGame game_;
  OnlineClient& client_;
  std::optional<ScriptedPlayer> player_;
};

/// The longest frame while a screen opens from the main menu for the first time, and again. The aim is 33 without a
/// graphics card, with the GLIBC_TUNABLES of `play`. `wait` is the time from the tap until the screen can be seen, at
/// 60 frames a second.
void OpenScreen(benchmark::State& state, const char* button, const char* part) {
  Veteran veteran;
  for (auto _ : state) {
    for (const std::string name : {"first", "again"}) {
      veteran.Player().WaitUntilUsable(button);
      veteran.Frames.clear();
      veteran.Player().Tap(button);
      veteran.Player().WaitFor(part);
      double wait = 0;
      for (const double frame : veteran.Frames) wait += std::max(frame, 1000.0 / 60);
      state.counters["wait_" + name] = wait;
      veteran.Player().Wait(2);
      state.counters[name] = std::ranges::max(veteran.Frames);
      veteran.Player().PressBack();
      veteran.Player().Wait(1);
    }
  }
}
BENCHMARK_CAPTURE(OpenScreen, army, "MainMenu/Army", "Library")->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenScreen, arena, "MainMenu/Versus", "Arenas")->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenScreen, alliance, "MainMenu/Alliance", "Content")->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenScreen, map, "MainMenu/Campaign", "Siege/Attack")->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenScreen, keys, "MainMenu/Keys", "Content")->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenScreen, store, "MainMenu/Store", "Content")->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenScreen, settings, "MainMenu/Settings", "Content")->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
