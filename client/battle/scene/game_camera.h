// The battle's camera rig. It turns about the middle of the field, and zooms between two poses.
//
//     GameCamera:
//       mainCamera: Camera
//       cameraAnchor: Anchor             # is moved between the two markers, which are its siblings
//       zoomedOutPosition: ZoomedOut
//       zoomedInPosition: ZoomedIn
//       zoomedOutFov: 60
//       zoomedInFov: 60
//       rotationSensitivity: 1           # degrees for a drag of 1
//       zoomSensitivity: 1
//       rotationDamping: 1               # the share of the way that is covered in 1/60 s; 1 follows at once
//       zoomDamping: 1
//       lockDamping: 0.1
#pragma once

#include <memory>
#include <optional>

#include "client/flow/data_channel.h"
#include "client/flow/screen_parts.h"
#include "engine/scene/scene_component.h"

namespace game {

class Camera;
class GameFacade;

class GameCamera final : public SceneComponent, public IDataInteractor {
 public:
  void Describe(Fields& fields) override;
  /// Publishes the rig under `GAME_CAMERA`.
  void RegisterDataChannel(std::shared_ptr<DataChannel> dataChannel) override;

  const Ref<game::Camera>& Camera() const { return mainCamera_; }
  /// The rig's yaw in degrees, clockwise as seen from above. The angles of a `DeploymentArea` go the other way round.
  float Angle() const { return angle_; }

  /// Turns further, but not beyond the local player's deployment area.
  void SetRotation(float horizontalDrag);
  /// Zooms further: 0 is far away, and 1 is close.
  void SetZoom(float verticalDrag);
  void ZoomOut() { targetZoom_ = 0; }

  // A lock pulls the rig back for as long as it holds.
  void LockZoom(float zoom) { lockZoom_ = zoom; }
  void LockRotation(float angle, float threshold);
  void ReleaseLock();

 private:
  void OnFrame() override;
  void FindMatch();
  void Turn();
  void Zoom();

  Ref<game::Camera> mainCamera_;
  Ref<Transform> cameraAnchor_;
  Ref<Transform> zoomedOutPosition_;
  Ref<Transform> zoomedInPosition_;
  float zoomedOutFov_ = 60;
  float zoomedInFov_ = 60;
  float rotationSensitivity_ = 1;
  float rotationDamping_ = 1;
  float lockDamping_ = 0.1f;
  float zoomSensitivity_ = 1;
  float zoomDamping_ = 1;

  std::optional<float> lockZoom_;
  std::optional<float> lockAngle_;
  float lockThreshold_ = 0;
  float angle_ = 0;
  float targetAngle_ = 0;
  float zoom_ = 0;
  float targetZoom_ = 0;
  Ref<GameFacade> gameFacade_;
};

inline constexpr DataKey<Ref<GameCamera>> GAME_CAMERA{"GameCamera"};

}  // namespace game
