/*
 * Draws a predicted shot in immediate mode, with each place and direction computed from its launch
 * values and a time. The base class turns away shots that can't be drawn, picks the starting width
 * by battery size and calls the subclass's Draw. The ballistic drawer lays a band and arrows along
 * the arc, the direct one sends arrows down a straight line, and both can end in a spinning tip.
 * Arrows and band use whichever pass was set last, so each part sets its pass before it draws.
 */
#include "client/battle/previews/trajectory_drawers.h"

#include <algorithm>
#include <cmath>

#include "client/battle/effects/meshes/mesh_generator.h"
#include "client/toolkit/fixed_conversions.h"
#include "engine/assets/codecs.h"
#include "engine/assets/fields.h"
#include "engine/core/clock.h"
#include "engine/effects/gl_utils.h"
#include "engine/effects/immediate_drawing.h"
#include "engine/graphics/material.h"
#include "engine/math/rotations.h"
#include "engine/math/vector_math.h"
#include "simulation/combat/trajectory_utils.h"

namespace game {

namespace {

Vector3 GetShotPosition(const Trajectory& shot, Fixed time) {
  return ToVector3(TrajectoryUtils::GetPositionAtTime(shot.Position, shot.Velocity, shot.Gravity, time));
}

// The velocity at that time must not be zero, since a zero vector can't be normalized.
Vector3 GetShotDirection(const Trajectory& shot, Fixed time) {
  return Normalized(ToVector3(TrajectoryUtils::GetVelocityAtTime(shot.Velocity, shot.Gravity, time)));
}

/// Returns whether there is a material for such a shot.
bool SetShotPass(const Trajectory& shot, const Ref<Material>& hitting, const Ref<Material>& missing) {
  // There is no fallback from one material to the other: if the one for this kind of shot is
  // missing, the caller leaves that part out.
  const Ref<Material>& material = shot.IsDamaging ? hitting : missing;
  if (material) ImmediateDrawing::Current().SetPass(*material);
  return static_cast<bool>(material);
}

void DrawStrip(Vector3 position, Vector3 forward, float progress, float lineWidth) {
  // The right vector is horizontal, so the band never banks. For a forward of (0, 0, 1) it is (-1,
  // 0, 0), and the normal is (0, -1, 0).
  const Vector3 right = Normalized(glm::cross(forward, WORLD_UP));
  const Vector3 normal = glm::cross(forward, right);
  ImmediateDrawing& drawing = ImmediateDrawing::Current();
  // Texture coordinates apply to the vertices added after them. The normal is therefore set once
  // for both edges, and the u coordinate again before the second.
  drawing.SetTexCoord(1, normal.x, normal.y, normal.z);
  drawing.SetTexCoord(0, 1, progress);
  drawing.AddVertex(position + right * lineWidth / 2.0f);
  drawing.SetTexCoord(0, 0, progress);
  drawing.AddVertex(position - right * lineWidth / 2.0f);
}

constexpr float ARROWHEAD_LENGTH = 2;

}  // namespace

void TrajectoryVisualization::DrawTrajectory(const Trajectory& trajectory, float startWidth, float endWidth,
                                             Color baseColor, Color tipColor) {
  const auto flightTime = static_cast<float>(trajectory.FlightTime);
  // A flight of 0.5 seconds is sampled every 0.02 seconds, one of 1.25 every 0.0725 and one of 2
  // every 0.125. The longest of these thus needs only 16 steps.
  const float step = Lerp(SHORT_LINE_DELTATIME, LONG_LINE_DELTATIME,
                          (flightTime - SHORT_LINE_TIME) / (LONG_LINE_TIME - SHORT_LINE_TIME));
  ImmediateDrawing& drawing = ImmediateDrawing::Current();
  drawing.Begin(ImmediateDrawing::Mode::TriangleStrip);
  // Needed when the flight time is 0: the loop doesn't run then, but the closing strip still wants
  // a direction.
  Vector3 direction = GetShotDirection(trajectory, 0);
  for (float time = 0; time < flightTime; time += step) {
    const float progress = time / flightTime;
    direction = GetShotDirection(trajectory, Fixed(time));
    // The band fades in over the first half second of flight, so at 0.25 seconds its alpha is
    // halved.
    drawing.SetColor(Lerp(baseColor, tipColor, progress) * Color{1, 1, 1, Clamp01(time / FADE_IN_TIME)});
    // Squaring the progress keeps the band near its starting width for longer: from 1 to 0, it is
    // still 0.75 wide halfway.
    DrawStrip(GetShotPosition(trajectory, Fixed(time)), direction, progress,
              Lerp(startWidth, endWidth, progress * progress));
  }
  // The samples stop short of the end, so this closes the band exactly there. It keeps the
  // direction and the colour of the last sample.
  DrawStrip(GetShotPosition(trajectory, trajectory.FlightTime), direction, 1, endWidth);
  drawing.End();
}

void BaseTrajectoryDrawer::Describe(Fields& fields) {
  fields.Add("alphaCurve", alphaCurve_);
  fields.Add("widthPerBatterySize", widthPerBatterySize_);
  fields.Add("arrowAspect", arrowAspect_);
  fields.Add("tipHittingMaterial", tipHittingMaterial_);
  fields.Add("tipMissingMaterial", tipMissingMaterial_);
  fields.Add("tipIndicatorRotateSpeed", tipIndicatorRotateSpeed_);
  fields.Add("tipScale", tipScale_);
}

void BaseTrajectoryDrawer::DrawTrajectory(double startAimTime, const Trajectory& trajectory) const {
  if (trajectory.BatterySize < 1 || trajectory.Velocity == Fixed3::Zero) return;
  // A battery larger than the list takes its last width: with three entries, five engines use the
  // third. An empty list gives 0.
  const size_t entry = std::min(static_cast<size_t>(trajectory.BatterySize), widthPerBatterySize_.size());
  Draw(startAimTime, trajectory, entry > 0 ? widthPerBatterySize_[entry - 1] : 0);
}

void BaseTrajectoryDrawer::DrawArrow(Vector3 position, Vector3 direction, float width, float progress,
                                     float alpha) const {
  // This normal is the upward one of the flight path, so the quad faces up while its own up axis
  // points back along the flight. With an aspect of 2, an arrow 1 wide is 0.5 long.
  const Vector3 normal = glm::cross(glm::cross(direction, WORLD_UP), direction);
  GLUtils::DrawQuad(position, LookRotation(normal, -direction), {width, width / arrowAspect_},
                    {1, 1, 1, alpha * alphaCurve_.Evaluate(progress)});
}

void BaseTrajectoryDrawer::DrawTrajectoryTip(const Trajectory& trajectory, float scale, float alpha) const {
  if (!SetShotPass(trajectory, tipHittingMaterial_, tipMissingMaterial_)) return;
  const Vector3 direction = GetShotDirection(trajectory, trajectory.FlightTime);
  // Wrapped to one turn before it becomes a float, which keeps it precise however long the clock
  // has run. At 5 degrees a second, 80 seconds give 40 degrees.
  const auto spin = static_cast<float>(std::fmod(Time().RealTime() * tipIndicatorRotateSpeed_, 360));
  const float size = tipScale_ * scale;
  // Set back by the scaled arrowhead length, so that the mesh point at z = 2 lands on the end of
  // the flight: at size 1.5, the frame moves back by 3 and the scaled point reaches 3 forward.
  const ImmediateDrawing::MatrixScope frame(
      GetShotPosition(trajectory, trajectory.FlightTime) - direction * ARROWHEAD_LENGTH * size,
      glm::angleAxis(glm::radians(spin), direction) * LookRotation(direction), Vector3(size));
  if (hitIndicatorMesh_.Positions.empty()) {
    hitIndicatorMesh_ = MeshGenerator::GenerateDipyramid({0, 0, 0.75f}, {0, 0, ARROWHEAD_LENGTH}, 4);
  }
  // As a batch, so that the opacity goes into its vertices and the shared material stays as it is.
  ImmediateDrawing& drawing = ImmediateDrawing::Current();
  drawing.Begin(ImmediateDrawing::Mode::Triangles);
  drawing.SetColor({1, 1, 1, alpha});
  for (const uint32_t index : hitIndicatorMesh_.Indices) drawing.AddVertex(hitIndicatorMesh_.Positions[index]);
  drawing.End();
}

void BallisticTrajectoryDrawer::Arrow::Describe(Fields& fields) {
  fields.Add("curve", Curve);
  fields.Add("alpha", Alpha);
}

void BallisticTrajectoryDrawer::Describe(Fields& fields) {
  BaseTrajectoryDrawer::Describe(fields);
  fields.Add("trajectoryHittingMaterial", trajectoryHittingMaterial_);
  fields.Add("trajectoryMissingMaterial", trajectoryMissingMaterial_);
  fields.Add("trajectoryBaseColor", trajectoryBaseColor_);
  fields.Add("trajectoryTipColor", trajectoryTipColor_);
  fields.Add("arrowHittingMaterial", arrowHittingMaterial_);
  fields.Add("arrowMissingMaterial", arrowMissingMaterial_);
  fields.Add("arrows", arrows_);
  fields.Add("endWidth", endWidth_);
  fields.Add("arrowSpeed", arrowSpeed_);
}

void BallisticTrajectoryDrawer::Draw(double startAimTime, const Trajectory& trajectory, float startWidth) const {
  if (SetShotPass(trajectory, trajectoryHittingMaterial_, trajectoryMissingMaterial_)) {
    TrajectoryVisualization::DrawTrajectory(trajectory, startWidth, endWidth_, trajectoryBaseColor_,
                                            trajectoryTipColor_);
  }
  if (SetShotPass(trajectory, arrowHittingMaterial_, arrowMissingMaterial_)) {
    // Counted from the selection, so the arrows begin their cycle when the group is selected. At
    // speed 0.8, two seconds give 1.6, which is 0.6 into the second cycle.
    const auto cycle = static_cast<float>(std::fmod((Time().RealTime() - startAimTime) * arrowSpeed_, 1));
    for (const Arrow& arrow : arrows_) {
      // Progress is a share of the flight time, not of the distance: 0.5 in a flight of 3 seconds
      // puts the arrow where the shot is after 1.5.
      const float progress = arrow.Curve.Evaluate(cycle);
      const Fixed time = trajectory.FlightTime * Fixed(progress);
      DrawArrow(GetShotPosition(trajectory, time), GetShotDirection(trajectory, time),
                Lerp(startWidth, endWidth_, progress), progress, arrow.Alpha);
    }
  }
  // It shrinks away for a shot that only hits the ground.
  DrawTrajectoryTip(trajectory, Clamp01(GetShotPosition(trajectory, trajectory.FlightTime).y), 1);
}

void DirectTrajectoryDrawer::Describe(Fields& fields) {
  BaseTrajectoryDrawer::Describe(fields);
  fields.Add("arrowMaterial", arrowMaterial_);
  fields.Add("arrowMaterialHitting", arrowMaterialHitting_);
  fields.Add("drawDistance", drawDistance_);
  fields.Add("arrowsPerMeter", arrowsPerMeter_);
  fields.Add("arrowSpeed", arrowSpeed_);
  fields.Add("arrowEndWidth", arrowEndWidth_);
  fields.Add("distPastAimPointForFadeOut", distPastAimPointForFadeOut_);
}

void DirectTrajectoryDrawer::Draw(double, const Trajectory& trajectory, float startWidth) const {
  // The fade below is measured from the aim point, so nothing is drawn without one.
  if (!trajectory.AimTarget) return;
  const Vector3 start = ToVector3(trajectory.Position);
  const Vector3 way = GetShotPosition(trajectory, trajectory.FlightTime) - start;
  // Measured along the ground, without the height difference.
  const float hitDistance = std::hypot(way.x, way.z);
  // The lines of several engines would cross behind the aim point, so they fade out there.
  const float aimDistance =
      trajectory.BatterySize == 1 ? hitDistance : glm::distance(ToVector3(*trajectory.AimTarget), start);
  // Arrows are opaque up to the nearer of the hit and the aim point. With a hit at 25, an aim
  // point at 18 and a fade of 10, an arrow at 23 has an opacity of 0.5, and one at 28 is gone.
  const float travelDistance = std::min(hitDistance, aimDistance);
  const auto fadeOut = [&](float overshoot) { return 1 - Clamp01(overshoot / distPastAimPointForFadeOut_); };

  if (SetShotPass(trajectory, arrowMaterialHitting_, arrowMaterial_)) {
    const Vector3 direction = GetShotDirection(trajectory, 0);
    // Dividing by the draw distance turns metres a second into cycles: at 1 metre a second, an
    // arrow needs 30 seconds for 30 metres and then starts again at the engine.
    const auto phase = static_cast<float>(std::fmod(Time().RealTime() * arrowSpeed_ / drawDistance_, 1));
    // Rounded up, then spread evenly: 30 metres at 0.25 arrows a metre make 7.5, so 8 arrows stand
    // 3.75 metres apart.
    const auto count = static_cast<int>(std::ceil(drawDistance_ * arrowsPerMeter_));
    for (int i = 0; i < count; ++i) {
      const float progress = std::fmod(phase + static_cast<float>(i) / static_cast<float>(count), 1.0f);
      const float distance = progress * drawDistance_;
      // The arrows follow the launch direction without gravity.
      DrawArrow(start + direction * distance, direction, Lerp(startWidth, arrowEndWidth_, distance / travelDistance),
                progress, fadeOut(distance - travelDistance));
    }
  }
  // The tip is left out when the hit lies beyond the stream. For a single engine both distances
  // are equal, so its tip stays opaque; with the hit at 25 and the aim at 18, it fades to 0.3.
  if (hitDistance < drawDistance_) DrawTrajectoryTip(trajectory, 1, fadeOut(hitDistance - aimDistance));
}

}  // namespace game
