#include "simulation/component_list.h"

#include "simulation/entities/blueprint_components.h"
#include "simulation/entities/component_registry.h"
#include "simulation/match/faction_member_component.h"
#include "simulation/physics/transform_component.h"
#include "simulation/sieges/objectives.h"
#include "simulation/sieges/quantum_gate_component.h"
#include "simulation/sieges/siege_behaviours.h"
#include "simulation/units/level_component.h"

namespace game {

void RegisterComponents() {
  RegisterComponent<InstanceComponent>();
  RegisterComponent<CloneComponent>();

  RegisterComponent<TransformComponent>();

  RegisterComponent<LevelComponent>();
  RegisterComponent<UpgradableComponent>();

  RegisterComponent<FactionMemberComponent>();

  RegisterComponent<ObjectiveDestroyGates>();
  RegisterComponent<ObjectiveInactivity>();
  RegisterComponent<ObjectiveOutOfUnits>();
  RegisterComponent<ObjectiveTime>();
  RegisterComponent<OverrideCritMultiplierBehaviour>();
  RegisterComponent<QuantumGateComponent>();
  RegisterComponent<QuantumRushBehaviour>();
  RegisterComponent<RandomGateSpawnBehaviour>();
}

}  // namespace game
