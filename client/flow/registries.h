#pragma once

#include "client/flow/flow_behaviours.h"
#include "engine/app/services.h"
#include "engine/assets/class_registry.h"

namespace game {

/// Where a library of the client announces what it has.
struct Registries {
  ClassRegistry& Classes;       // Classes.Register<UnitCard>();
  ServiceFactories& Factories;  // Factories.Add<LeagueService>([] { return MakeOwned<LeagueService>(); });
  FlowBehaviours& Flow;         // Flow.Add<SkipHistoryFlowBehaviour>();
};

}  // namespace game
