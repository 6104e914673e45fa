// The testers' log: a frame in which the wheel turns over 10,000 lines, and what it costs to keep a line with its
// stack.
#include <benchmark/benchmark.h>

#include "benchmarks/content_client.h"
#include "client/developer/log/debug_log_line.h"
#include "client/developer/log/debug_screen_utils_log.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/hit_test.h"
#include "engine/input/input.h"

namespace game {
namespace {

// It is the length of the scrolled log and also the iteration count of KeepLogLine, so both
// benchmarks log 10,000 lines.
constexpr int LOG_LINES = 10'000;

void ScrollLog(benchmark::State& state) {
  ContentClient client(false);
  DebugScreenUtilsLog log;
  for (int i = 0; i < LOG_LINES; ++i) Log::Info("[Benchmark] Line {} of a log that is read by testers", i);
  const Ref<SceneObject> screen = SceneObject::Create<RectTransform>("Screen");
  screen->AddComponent<Canvas>();
  screen->AddComponent<GraphicRaycaster>();
  log.Activate(*screen);
  client.Frame(1.0 / 60);
  // The wheel events carry only a delta, so the pointer is placed once at (640, 300) before they
  // start.
  Input::Current().Post(TouchEvent{MOUSE_FINGER, TouchPhase::Moved, {640, 300}});
  for (auto _ : state) {
    Input::Current().Post(WheelEvent{{0, -3}});
    client.Frame(1.0 / 60);
  }
  state.counters["objects"] = static_cast<double>(screen->GetComponentsInChildren<DebugLogLine>().size());
}
// Each frame scrolls on from where the last one stopped, so the fixed count makes every run cover
// the same stretch of the log.
BENCHMARK(ScrollLog)->Iterations(1'500)->Unit(benchmark::kMicrosecond);

// The log is never activated on a screen here, so the time excludes showing the lines.
void KeepLogLine(benchmark::State& state) {
  ContentClient client(false);
  DebugScreenUtilsLog log;
  for (auto _ : state) Log::Info("[Benchmark] A line");
}
BENCHMARK(KeepLogLine)->Iterations(LOG_LINES)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game
