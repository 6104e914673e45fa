/*
 * Copies the chosen parts of another camera's pose and lens to the camera beside it in each late
 * frame. The position is set before the rotation, because looking at a target depends on where
 * this camera stands.
 */
#include "client/battle/scene/camera_matcher.h"

#include "engine/assets/codecs.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/screen.h"
#include "engine/scene/transform.h"

namespace game {

void CameraMatcher::Describe(Fields& fields) {
  fields.Add("cameraReference", cameraReference_);
  fields.Add("position", position_);
  fields.Add("rotation", rotation_);
  fields.Add("fieldOfView", fieldOfView_);
  fields.Add("clipPlanes", clipPlanes_);
  fields.Add("depth", depth_);
  fields.Add("multiplyFOVWithScreenRatio", multiplyFOVWithScreenRatio_);
  fields.Add("depthOffset", depthOffset_);
  fields.Add("mirror", mirror_);
  fields.Add("target", target_);
}

void CameraMatcher::OnLateFrame() {
  if (!cameraReference_) return;
  const Camera& reference = *cameraReference_;

  if (position_) GetTransform().SetPosition(Mirrored(reference.GetTransform().Position()));
  if (target_) {
    // A target takes precedence over the copied rotation. It is mirrored like the position, so
    // both ends of the line of sight are reflected.
    GetTransform().LookAt(Mirrored(target_->GetTransform().Position()));
  } else if (rotation_) {
    // In a mirror image, only the pitch changes sign: (30, 45, 0) becomes (-30, 45, 0).
    GetTransform().SetEulerAngles(reference.GetTransform().EulerAngles() * Vector3(mirror_ ? -1 : 1, 1, 1));
  }

  Camera& camera = *GetCamera();
  const float widening = multiplyFOVWithScreenRatio_ ? CurrentScreen().Aspect() : 1;
  if (fieldOfView_) camera.SetFieldOfView(reference.FieldOfView() * widening);
  if (clipPlanes_) camera.SetClipDistances(reference.NearClip(), reference.FarClip());
  if (depth_) camera.SetDepth(reference.Depth() + depthOffset_);
}

}  // namespace game
