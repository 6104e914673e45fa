/*
 * Eases the shown flight time towards that of each trajectory it is handed, and draws the result
 * after rendering while the engine is selected.
 */
#include "client/battle/previews/trajectory_visualizer.h"

#include "client/battle/previews/trajectory_drawers.h"
#include "engine/assets/codecs.h"
#include "engine/assets/fields.h"
#include "engine/core/clock.h"

namespace game {

void TrajectoryVisualizer::Describe(Fields& fields) { fields.Add("trajectoryDrawer", trajectoryDrawer_); }

void TrajectoryVisualizer::OnCreated() { trajectory_.FlightTime = 0; }

void TrajectoryVisualizer::UpdateVisuals(const Trajectory& trajectory, bool isSelected) {
  // Must run before the trajectory is overwritten below, as it starts from the time shown so far.
  // A frame of 0.02 s gives a factor of 0.02 * 15 = 0.3.
  const Fixed flightTime = Fixed::Lerp(trajectory_.FlightTime, Fixed::Max(trajectory.FlightTime, 0),
                                       Fixed(Time().UnscaledDeltaTime() * FLIGHT_TIME_EASE_SPEED));
  trajectory_ = trajectory;
  trajectory_.FlightTime = flightTime;
  isSelected_ = isSelected;
  if (!isSelected) startAimTime_ = Time().RealTime();
}

void TrajectoryVisualizer::OnPostRender() {
  if (Active && trajectoryDrawer_ && isSelected_) trajectoryDrawer_->DrawTrajectory(startAimTime_, trajectory_);
}

}  // namespace game
