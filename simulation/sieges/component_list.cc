/*
 * Registers the component types of sieges, which are the objectives, the quantum gate and the
 * behaviours, with the component registry, so that one call covers them all.
 */
#include "simulation/component_list.h"

#include "simulation/entities/component_registry.h"
#include "simulation/sieges/objectives.h"
#include "simulation/sieges/quantum_gate_component.h"
#include "simulation/sieges/siege_behaviours.h"

namespace game {

void RegisterSiegeComponents() {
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
