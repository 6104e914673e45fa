#include "client/battle/scene/game_camera.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/battle/runner/game_facade.h"
#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/graphics/camera.h"
#include "engine/math/rotations.h"
#include "engine/math/scalars.h"
#include "engine/scene/transform.h"

namespace game {

namespace {

/// The rate at which a damping is the share of one frame.
constexpr float DAMPED_FRAMES_PER_SECOND = 60;

/// The share of the way that is covered in this frame, however long it took.
float GetDampedShare(float damping) {
  return 1 - std::pow(Clamp01(1 - damping), Time().UnscaledDeltaTime() * DAMPED_FRAMES_PER_SECOND);
}

float GetMiddleDegrees(const DeploymentArea& area) { return -glm::degrees(static_cast<float>(area.OffsetAngle)); }

}  // namespace

void GameCamera::Describe(Fields& fields) {
  fields.Add("mainCamera", mainCamera_);
  fields.Add("cameraAnchor", cameraAnchor_);
  fields.Add("zoomedOutPosition", zoomedOutPosition_);
  fields.Add("zoomedInPosition", zoomedInPosition_);
  fields.Add("zoomedOutFov", zoomedOutFov_);
  fields.Add("zoomedInFov", zoomedInFov_);
  fields.Add("rotationSensitivity", rotationSensitivity_);
  fields.Add("rotationDamping", rotationDamping_);
  fields.Add("lockDamping", lockDamping_);
  fields.Add("zoomSensitivity", zoomSensitivity_);
  fields.Add("zoomDamping", zoomDamping_);
}

void GameCamera::RegisterDataChannel(std::shared_ptr<DataChannel> dataChannel) {
  dataChannel_ = std::move(dataChannel);
  dataChannel_->Set(GAME_CAMERA, this);
}

void GameCamera::SetRotation(float horizontalDrag) {
  targetAngle_ = ToSignedAngleDegrees(targetAngle_ + rotationSensitivity_ * horizontalDrag);
  if (!gameFacade_) return;

  const DeploymentArea& area = gameFacade_->HumanPlayer().DeployArea();
  const float middle = GetMiddleDegrees(area);
  const float halfWidth = glm::degrees(static_cast<float>(area.MaxAngle)) / 2;
  const float toMiddle = DeltaAngle(targetAngle_, middle);
  if (std::abs(toMiddle) > halfWidth) targetAngle_ = middle - std::copysign(halfWidth, toMiddle);
}

void GameCamera::SetZoom(float verticalDrag) { targetZoom_ = Clamp01(targetZoom_ + zoomSensitivity_ * verticalDrag); }

void GameCamera::LockRotation(float angle, float threshold) {
  lockAngle_ = angle;
  lockThreshold_ = threshold;
}

void GameCamera::ReleaseLock() {
  lockZoom_.reset();
  lockAngle_.reset();
}

void GameCamera::OnFrame() {
  if (!gameFacade_) FindMatch();
  Turn();
  Zoom();
}

void GameCamera::FindMatch() {
  gameFacade_ = FindData(GAME);
  if (gameFacade_) angle_ = targetAngle_ = GetMiddleDegrees(gameFacade_->HumanPlayer().DeployArea());
}

void GameCamera::Turn() {
  if (lockAngle_ && std::abs(DeltaAngle(targetAngle_, *lockAngle_)) > lockThreshold_) {
    targetAngle_ = LerpAngle(targetAngle_, *lockAngle_, GetDampedShare(lockDamping_));
  }
  angle_ = LerpAngle(angle_, targetAngle_, GetDampedShare(rotationDamping_));
  const Vector3 angles = GetTransform().LocalEulerAngles();
  GetTransform().SetLocalEulerAngles({angles.x, angle_, angles.z});
}

void GameCamera::Zoom() {
  if (lockZoom_) targetZoom_ = Lerp(targetZoom_, *lockZoom_, GetDampedShare(lockDamping_));
  zoom_ += (targetZoom_ - zoom_) * GetDampedShare(zoomDamping_);

  const float zoom = Clamp01(zoom_);
  cameraAnchor_->SetLocalPosition(
      glm::mix(zoomedOutPosition_->LocalPosition(), zoomedInPosition_->LocalPosition(), zoom));
  cameraAnchor_->SetLocalRotation(Lerp(zoomedOutPosition_->LocalRotation(), zoomedInPosition_->LocalRotation(), zoom));
  mainCamera_->SetFieldOfView(Lerp(zoomedOutFov_, zoomedInFov_, zoom));
}

}  // namespace game
