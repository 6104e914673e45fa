#include "client/developer/unused/trace_engine_events.h"

#include "base/log.h"
#include "engine/core/clock.h"
#include "engine/scene/scene_object.h"

namespace game {

void TraceEngineEvents::OnCreated() {
  Trace("created");
  Start(TraceRoutine());
  Owner().KeepAcrossScenes();
}

void TraceEngineEvents::Trace(std::string_view event) { Log::Info("{} {}", event, Time().FrameCount()); }

Routine TraceEngineEvents::TraceRoutine() {
  while (true) {
    co_await NextFrame();
    Trace("routine");
    co_await EndOfFrame();
    Trace("end_of_frame");
  }
}

}  // namespace game
