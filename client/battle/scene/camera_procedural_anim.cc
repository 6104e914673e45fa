#include "client/battle/scene/camera_procedural_anim.h"

#include <algorithm>

#include "client/battle/runner/game_facade.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/game_view_extensions.h"
#include "engine/assets/codecs.h"
#include "engine/graphics/camera.h"
#include "engine/math/world_ray.h"
#include "engine/scene/transform.h"
#include "simulation/sieges/quantum_gate_component.h"

namespace game {

Vector3 CameraProceduralAnim::GetLookAtPosition(const Transform& reference) {
  return WorldRay{reference.Position(), reference.Forward()}.IntersectPlane(Vector3(0), WORLD_UP).value_or(Vector3(0));
}

GameViewItem* CameraProceduralAnim::FindLastDestroyedGate(const GameFacade& game) {
  const std::vector<GameViewItem*> fallen = game.View().GetViewItems(
      [](const GameViewItem& item) { return item.TimeRemoved() && item.HasComponent<QuantumGateComponent>(); });
  return fallen.empty() ? nullptr : *std::ranges::max_element(fallen, {}, &GameViewItem::TimeRemoved);
}

void CameraProceduralAnim::Describe(Fields& fields) {
  fields.Add("path", path_);
  fields.Add("fov", fov_);
  fields.Add("cameraAnchor", cameraAnchor_);
  fields.Add("endPositionOffset", endPositionOffset_);
  fields.Add("duration", duration_);
  fields.Add("Play", &CameraProceduralAnim::Play);
  fields.Add("Stop", &CameraProceduralAnim::Stop);
}

void CameraProceduralAnim::Play() {
  const Ref<Camera> camera = Camera::Main();
  startPosition_ = cameraAnchor_->GetTransform().Position();
  startLookAtPosition_ = camera ? GetLookAtPosition(camera->GetTransform()) : Vector3(0);
  startFOV_ = camera ? camera->FieldOfView() : 0;

  // A match can end without a fallen gate. The camera then stays where it is, and doesn't dive into the ground.
  const Ref<GameFacade> game = FindData(GAME);
  const GameViewItem* gate = game ? FindLastDestroyedGate(*game) : nullptr;
  endLookAtPosition_ = gate ? GetEntityPosition(*gate) : startLookAtPosition_;
  endPosition_ = gate ? GetEntityRotation(*gate) * endPositionOffset_ : startPosition_;
  // The own gate is seen from behind. A flight to its front would lead right over it, and turn the world around.
  const Vector3 fromGate = (endPosition_ - endLookAtPosition_) * Vector3(1, 0, 1);
  if (glm::dot(fromGate, startPosition_ - endLookAtPosition_) < 0) endPosition_ -= fromGate * 2.0f;
  isPlaying_ = true;
}

void CameraProceduralAnim::OnLateFrame() {
  if (!isPlaying_ || !cameraAnchor_) return;
  elapsedTime_ = std::min(elapsedTime_ + Time().DeltaTime(), duration_);
  const float progress = duration_ > 0 ? elapsedTime_ / duration_ : 1;
  const float way = path_.Evaluate(progress);
  cameraAnchor_->GetTransform().SetPosition(glm::mix(startPosition_, endPosition_, way));

  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  camera->GetTransform().LookAt(glm::mix(startLookAtPosition_, endLookAtPosition_, way));
  camera->SetFieldOfView(startFOV_ * fov_.Evaluate(progress));
}

}  // namespace game
