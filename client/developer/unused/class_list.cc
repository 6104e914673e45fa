#include "client/developer/unused/class_list.h"

#include "client/developer/unused/trace_engine_events.h"
#include "engine/assets/class_registry.h"

namespace game {

void RegisterUnusedDeveloperTools(ClassRegistry& classes) { classes.Register<TraceEngineEvents>(); }

}  // namespace game
