/*
 * Turns an aim point into a predicted shot and hands it to the visualizers on a graphic. The order
 * of calls matters: Aim fills in the launch, SimulateFlight sends that launch through the physics
 * to add the flight time and the hit, and Show passes the shared trajectory to the visualizers
 * that FindVisualizers collected. After another Aim, the flight time and the hit are still those
 * of the previous simulation until SimulateFlight runs again.
 */
#include "client/battle/previews/shown_engine.h"

#include <stdexcept>

#include "client/battle/view/game_view.h"
#include "client/battle/view/game_view_extensions.h"
#include "client/battle/view/highlight.h"
#include "engine/math/scalars.h"
#include "engine/scene/scene_object.h"
#include "simulation/combat/zoziz_engine_component.h"
#include "simulation/entities/entity.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/faction_manager.h"
#include "simulation/match/game_model.h"

namespace game {

void ShownEngine::FindVisualizers(const SceneObject& graphic) {
  zozizEngineVisualizers_ = graphic.GetComponentsInChildren<IZozizEngineVisualizer>();
  trajectoryVisualizers_ = graphic.GetComponentsInChildren<ITrajectoryVisualizer>();
}

void ShownEngine::SetTrajectoriesActive(bool isActive) {
  for (const auto& visualizer : trajectoryVisualizers_) {
    if (visualizer) visualizer->Active = isActive;
  }
}

void ShownEngine::Aim(const ZozizEngineComponent& engine, const Fixed3& position, const Fixed3& target,
                      const IAimableInterpolator& group) {
  const auto [angle, distance] = ZozizEngineComponent::CaculateAngleAndDistance(position, target);
  const ZozizEngineComponent::Launch launch = engine.CalculateLaunchInfo(position, angle, distance);
  angle_ = angle;
  trajectory_.AimTarget = target;
  trajectory_.Position = launch.Position;
  trajectory_.Velocity = launch.Velocity;
  trajectory_.Gravity = engine.Gravity();

  // Power is the place of the distance within the group's range: 30 between 10 and 50 gives 0.5,
  // and distances outside are clamped. A range of zero gives 0 instead of a division by zero.
  const float range = group.MaxDistance() - group.MinDistance();
  power_ = range > 0 ? Clamp01((static_cast<float>(distance) - group.MinDistance()) / range) : 0;
}

void ShownEngine::SimulateFlight(GameModel& model, int32_t factionID) {
  const Faction* faction = model.FactionManager()->GetFaction(factionID);
  if (!faction) {
    throw std::logic_error("[AimGroupInterpolator] Unable to find faction with id: " + std::to_string(factionID));
  }
  const ZozizEngineComponent::Flight flight = ZozizEngineComponent::SimulateFlight(
      *model.PhysicsSystem(), *faction, trajectory_.Position, trajectory_.Velocity, trajectory_.Gravity);
  // A flight may end without a collider, which counts as a miss.
  const Entity* hit = flight.HitCollider ? flight.HitCollider->Owner() : nullptr;
  trajectory_.FlightTime = flight.Time;
  trajectory_.IsDamaging = hit && (IsUnit(hit) || IsQuantumGate(hit));
  // Overwritten by each simulation, so a former target doesn't stay marked once the shot moves off
  // it.
  hittingEntityUID_ = trajectory_.IsDamaging ? hit->UID() : "";
}

void ShownEngine::Show(const GameView& view, bool isSelected, int batterySize, bool fired, float reloadProgress) {
  // The simulation is ahead of the view, which may not know the entity yet.
  const GameViewItem* hit = isSelected ? view.GetViewItem(hittingEntityUID_) : nullptr;
  if (const Ref<SceneObject> graphic = hit ? GetEntitySceneObject(*hit) : nullptr) {
    HighlightExtensions::Highlight(*graphic, Highlight::Type::Negative, 1);
  }

  // These visualizers take degrees, though the angle is kept in radians.
  for (const auto& visualizer : zozizEngineVisualizers_) {
    if (visualizer)
      visualizer->UpdateVisuals({glm::degrees(static_cast<float>(angle_)), power_, fired, reloadProgress});
  }
  // The battery size is only known here, so GetTrajectory returns the previous one until Show has
  // run. Unselected engines update their visualizers too, which are told of the selection.
  trajectory_.BatterySize = batterySize;
  for (const auto& visualizer : trajectoryVisualizers_) {
    if (visualizer) visualizer->UpdateVisuals(trajectory_, isSelected);
  }
}

}  // namespace game
