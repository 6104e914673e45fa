/*
 * Draws two bands on the ground while a unit is previewed: the zone for deployment and the blocked
 * part opposite. The frame update picks up the camera and the game from the data channel once they
 * are there, and subscribes to the game's commands. Commands set a target progress, the frame
 * update moves the actual progress towards it, and the drawing takes size and alpha from that.
 * Once a deployment has started the bands go after a delay, unless another preview command stops
 * the timer.
 */
#include "client/battle/previews/deployment_area_visualization.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <variant>

#include "client/battle/runner/game_facade.h"
#include "client/battle/scene/game_camera.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/state_interpolators.h"
#include "client/flow/data_channel.h"
#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/effects/gl_utils.h"
#include "engine/effects/immediate_drawing.h"
#include "engine/graphics/material.h"
#include "engine/math/scalars.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_set.h"

namespace game {

namespace {

/// The angles are in degrees, and count like the camera's.
void DrawZoneBand(Material& material, float minRadius, float maxRadius, float minAngle, float maxAngle, Color color) {
  // The shader values are proportions of the band's depth. For radii 10 and 20 and a quarter
  // circle, the top aspect is 20 * 1.57 / 10 = 3.14 and the bottom one 1.57. A band without depth
  // is skipped, as it would divide by zero.
  const float depth = maxRadius - minRadius;
  if (depth <= 0) return;
  const float arc = glm::radians(std::abs(maxAngle - minAngle));
  material.Values().SetFloat("_CornerSize", DeploymentAreaVisualization::EDGE_THICKNESS / depth);
  material.Values().SetFloat("_TopAspect", maxRadius * arc / depth);
  material.Values().SetFloat("_BottomAspect", minRadius * arc / depth);
  ImmediateDrawing::Current().SetPass(material);
  GLUtils::DrawArcBand(WORLD_UP * 0.1f, WORLD_UP, -WORLD_FORWARD, minRadius, minAngle, maxAngle, maxRadius, minAngle,
                       maxAngle, color, 2.5f, 4);
}

}  // namespace

void DeploymentAreaVisualization::Describe(Fields& fields) {
  fields.Add("deploymentAreaMaterial", deploymentAreaMaterial_);
  fields.Add("blockedAreaMaterial", blockedAreaMaterial_);
  fields.Add("deploymentAreaColor", deploymentAreaColor_);
  fields.Add("blockedAreaColor", blockedAreaColor_);
}

// `DrawZoneBand` writes each band's proportions into its material, so both work on copies and the
// loaded assets keep their values. Both materials must be set.
void DeploymentAreaVisualization::OnCreated() {
  deploymentAreaCopy_ = deploymentAreaMaterial_->Copy();
  blockedAreaCopy_ = blockedAreaMaterial_->Copy();
}

void DeploymentAreaVisualization::OnFrame() {
  if (dataChannel_ && !gameCamera_) gameCamera_ = dataChannel_->Get(GAME_CAMERA);
  if (dataChannel_ && !gameFacade_) {
    gameFacade_ = dataChannel_->Get(GAME);
    // Reached only when the facade has just been found, so that the handler isn't subscribed again
    // in each frame.
    if (gameFacade_) gameFacade_->View().CommandReceived.Subscribe<&DeploymentAreaVisualization::OnCommand>(this);
  }
  animProgress_ = MoveTowards(animProgress_, targetProgress_, Time().UnscaledDeltaTime() * FADE_IN_SPEED);
}

// Cancelling fades the bands at once. A preview command counts only if its blueprint is a unit and
// the view already has an item for it.
void DeploymentAreaVisualization::OnCommand(const GameCommand& command) {
  if (std::holds_alternative<core::CancelPreviewCommand>(command)) targetProgress_ = 0;
  const auto* shown = std::get_if<core::PreviewDeployCommand>(&command);
  const Entity* blueprint = shown ? gameFacade_->Entities().Get(shown->sentity()) : nullptr;
  if (!blueprint || !IsUnit(blueprint)) return;
  if (GameViewItem* preview = gameFacade_->View().GetViewItem(shown->sentity())) OnPreview(*preview);
}

void DeploymentAreaVisualization::OnPreview(GameViewItem& preview) {
  targetProgress_ = 1;
  animateOut_.Stop();
  // Further commands for the same preview have renewed the target and stopped the timer by now;
  // going on would subscribe to it a second time.
  if (preview_.Get() == &preview) return;
  preview_ = &preview;
  // The card is released before its command is given, which may have to wait for the cooldown.
  preview.GetInterpolator<PreviewInfoInterpolator>()
      .DeployStarted.Subscribe<&DeploymentAreaVisualization::OnPreviewFinished>(this);
}

// Stops the earlier timer first, so that no more than one runs.
void DeploymentAreaVisualization::OnPreviewFinished() {
  animateOut_.Stop();
  if (Owner().IsActive()) animateOut_ = Start(AnimateOut());
}

Routine DeploymentAreaVisualization::AnimateOut() {
  co_await Seconds(0.5);
  targetProgress_ = 0;
}

void DeploymentAreaVisualization::OnPostRender() {
  if (!gameFacade_ || !gameCamera_ || animProgress_ < 0.01f) return;
  const DeploymentArea& area = gameFacade_->HumanPlayer().DeployArea();
  const auto degrees = [](Fixed radians) { return glm::degrees(static_cast<float>(radians)); };
  const auto minRadius = static_cast<float>(area.MinRadius);
  const auto maxRadius = static_cast<float>(area.MaxRadius);
  const Color fade{1, 1, 1, animProgress_};

  const float center = gameCamera_->Angle();
  // The zone opens from a thin strip at its outer edge, inwards and to both sides of the camera's
  // angle. With a half angle of 60 degrees, progress 0.5 shows 30 on each side.
  const float halfWidth = degrees(area.HalfAngle) * animProgress_;
  DrawZoneBand(*deploymentAreaCopy_, Lerp(maxRadius - MIN_AREA_THICKNESS, minRadius, animProgress_), maxRadius,
               center - halfWidth, center + halfWidth, deploymentAreaColor_ * fade);

  // If the angles add up to 290 degrees, 70 are blocked; with no offset the band lies between 145
  // and 215. At 360 or more nothing is blocked. This band only fades and doesn't grow.
  const float blockedSpan = 360 - degrees(area.MaxAngle + area.Angle);
  if (blockedSpan <= 0) return;
  const float opposite = degrees(Fixed::Pi - area.OffsetAngle);
  DrawZoneBand(*blockedAreaCopy_, minRadius, maxRadius, opposite + blockedSpan / 2, opposite - blockedSpan / 2,
               blockedAreaColor_ * fade);
}

}  // namespace game
