/*
 * Swaps the showcase model under its object and moves a camera to frame it. DisplayModel clears
 * the former model, works out the camera's target from the sizes in GachaModelComponent and starts
 * the load, so the camera may be on its way before the model is there. OnEnabled has to come
 * first: it records the resting pose from which the framing is computed and to which Clear
 * returns. The methods that play something do nothing until the load has set model_, just before
 * Loaded is raised.
 */
#include "client/units/unit_inspect_model_display.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/content/resource_manager_service.h"
#include "client/toolkit/fixed_conversions.h"
#include "client/units/gacha_sounds.h"
#include "engine/animation/clip_player.h"
#include "engine/assets/codecs.h"
#include "engine/core/guard.h"
#include "engine/graphics/camera.h"
#include "engine/math/rotations.h"
#include "engine/scene/hierarchy.h"
#include "engine/scene/instantiate.h"
#include "simulation/entities/entity.h"
#include "simulation/units/name_components.h"

namespace game {
namespace {

// How near the camera comes to its target before it stops.
constexpr float POSITION_LERP_THRESHOLD_SQR = 0.1f;
// In degrees, as is the one for the field of view.
constexpr float ROTATION_LERP_THRESHOLD = 0.5f;
constexpr float FOV_LERP_THRESHOLD = 0.4f;

constexpr double DISCOVER_VOICE_DELAY = 0.8;
constexpr float FADE_IN = 0.1f;
// The fade begins this many seconds before the clip's end, so that both end together.
constexpr float FADE_OUT = 0.25f;

// A quaternion and its negative are the same rotation, hence the abs. The min keeps a rounding
// error above 1 from making acos return NaN. A dot product of 0.5 gives 120 degrees.
float GetDegreesBetween(Quaternion a, Quaternion b) {
  return glm::degrees(2 * std::acos(std::min(std::abs(glm::dot(a, b)), 1.0f)));
}

}  // namespace

void UnitInspectModelDisplay::Describe(Fields& fields) {
  fields.Add("modelCamera", modelCamera_);
  fields.Add("modelHeightPctToTarget", modelHeightPctToTarget_);
  fields.Add("framePadding", framePadding_);
  fields.Add("minUnitHeight", minUnitHeight_);
  fields.Add("useCameraLerp", useCameraLerp_);
  fields.Add("cameraLerpSpeed", cameraLerpSpeed_);
}

// ---- The camera

void UnitInspectModelDisplay::OnEnabled() {
  const Transform& camera = modelCamera_->GetTransform();
  restingPose_ = {camera.Position(), camera.Rotation(), modelCamera_->FieldOfView()};
}

void UnitInspectModelDisplay::SetUpCamera(const GachaModelComponent& model, Vector3 cameraOffset) {
  // Extents are half sizes. With extents of (1, 1.5, 1) and a minimum height of 4, the model
  // counts as 4 high, and without an offset 4 is also its largest dimension.
  const Vector3 size = 2.0f * ToVector3(model.ModelExtents());
  const float height = std::max(size.y, minUnitHeight_);
  const float largest = std::max({size.x, height, size.z}) + 2 * static_cast<float>(model.ModelExtentsOffset());
  const float aim = modelHeightPctToTarget_ + static_cast<float>(model.CameraHeightOffset());
  const Vector3 toModel = GetTransform().Position() + height * aim * WORLD_UP - restingPose_.Position;

  targetPose_.Position = restingPose_.Position + cameraOffset * largest;
  // The direction is taken from the resting position even if the camera is moved aside. Turning it
  // towards the model from the new place would bring the model back to the middle.
  targetPose_.Rotation = LookRotation(toModel);
  // The angle at which the padded size just fits at that distance. A largest dimension of 4 with a
  // padding of 1, seen from 10 away, gives 2 * atan(2.5 / 10), about 28 degrees.
  targetPose_.FieldOfView = glm::degrees(2 * std::atan2((largest + framePadding_) / 2, glm::length(toModel)));
  PlaceCamera(useCameraLerp_ ? restingPose_ : targetPose_);
  isLerping_ = useCameraLerp_;
}

void UnitInspectModelDisplay::PlaceCamera(const CameraPose& pose) {
  modelCamera_->GetTransform().SetPosition(pose.Position);
  modelCamera_->GetTransform().SetRotation(pose.Rotation);
  modelCamera_->SetFieldOfView(pose.FieldOfView);
}

void UnitInspectModelDisplay::OnFrame() {
  if (isLerping_) EaseCamera();
}

// Goes a fraction of the remaining way in each frame, so it slows down and would hardly ever
// arrive exactly; the thresholds end it. At a speed of 0.75, a frame of 0.02 s covers 1.5%. The
// clamp keeps a long frame from overshooting.
void UnitInspectModelDisplay::EaseCamera() {
  const float t = std::clamp(cameraLerpSpeed_ * Time().DeltaTime(), 0.0f, 1.0f);
  const Transform& camera = modelCamera_->GetTransform();
  const Quaternion rotation = camera.Rotation();
  // Flips the target's sign if needed, so that the blend takes the shorter way round.
  const float side = glm::dot(rotation, targetPose_.Rotation) < 0 ? -1.0f : 1.0f;
  const CameraPose pose{
      glm::mix(camera.Position(), targetPose_.Position, t),
      glm::normalize(rotation * (1 - t) + targetPose_.Rotation * (side * t)),
      glm::mix(modelCamera_->FieldOfView(), targetPose_.FieldOfView, t),
  };
  PlaceCamera(pose);
  const Vector3 way = targetPose_.Position - pose.Position;
  // Goes on until position, rotation and field of view are all near enough.
  isLerping_ = glm::dot(way, way) >= POSITION_LERP_THRESHOLD_SQR ||
               GetDegreesBetween(pose.Rotation, targetPose_.Rotation) >= ROTATION_LERP_THRESHOLD ||
               std::abs(pose.FieldOfView - targetPose_.FieldOfView) >= FOV_LERP_THRESHOLD;
}

// ---- The model

void UnitInspectModelDisplay::DisplayModel(const ModelDisplayData& data) {
  const auto* model = data.Entity ? data.Entity->TryGetComponent<GachaModelComponent>() : nullptr;
  // Returns before Clear, so a unit without a model leaves the former one in place. The id is set
  // only after a load, so asking again for a model that is still loading starts over.
  if (!model || model->Model().empty() || model->Model() == loadedModelId_) return;
  Clear();
  SetUpCamera(*model, data.CameraOffset);
  loading_ = Start(LoadAndDisplayModel(model->Model()));
}

void UnitInspectModelDisplay::Clear() {
  // The camera is on its way to a model that is still loading.
  if (model_ || loading_.IsRunning()) {
    PlaceCamera(restingPose_);
    isLerping_ = false;
  }
  // Stopped before the model goes, because the routines work on its parts. A load stopped here
  // doesn't raise Loaded.
  for (RoutineHandle* routine : {&loading_, &animation_, &voice_}) routine->Stop();
  if (model_) model_->Destroy();
  model_ = nullptr;
  loadedModelId_.clear();
}

Routine UnitInspectModelDisplay::LoadAndDisplayModel(std::string modelId) {
  ResourceManagerService::Request<Ref<SceneObject>> request;
  Guard(this, "LoadAndDisplayModel",
        [&] { request = Services::Get<ResourceManagerService>().LoadAsset<SceneObject>(modelId, true); });
  while (request && !request->IsFinished()) co_await NextFrame();
  if (request && request->GetAsset()) {
    model_ = Instantiate(*request->GetAsset(), &Owner());
    Reset(model_->GetTransform());
    // Set together with the model, so that after a failed load the same unit can be tried again.
    loadedModelId_ = modelId;
  }
  Loaded.Raise();
}

// ---- What it plays

void UnitInspectModelDisplay::PlayDiscoverAnimation() {
  if (!model_) return;
  if (const auto voice = model_->GetComponentInChildren<GachaVoicePlayer>()) voice_ = Start(SpeakLater(voice));
  PlayAnimation();
}

void UnitInspectModelDisplay::PlayUpgradeAnimation() {
  if (!model_) return;
  if (const auto voice = model_->GetComponentInChildren<GachaVoicePlayer>()) voice->PlayUpgradeVoice();
  PlayAnimation();
}

Routine UnitInspectModelDisplay::SpeakLater(Ref<GachaVoicePlayer> voice) {
  co_await Seconds(DISCOVER_VOICE_DELAY);
  // The model may have been destroyed during the delay.
  if (voice) voice->PlayDiscoverVoice();
}

void UnitInspectModelDisplay::PlayAnimation() {
  const Ref<ClipPlayer> player = model_->GetComponentInChildren<ClipPlayer>();
  if (!player) return;
  const ClipState* byDefault = player->DefaultState();
  for (const ClipState& state : player->States()) {
    if (&state == byDefault) continue;
    // Two of these routines at once would both set the weights and times of the player's clips.
    animation_.Stop();
    animation_ = Start(PlayClipOnce(player, state.Name()));
    return;
  }
}

Routine UnitInspectModelDisplay::PlayClipOnce(Ref<ClipPlayer> player, std::string clip) {
  ClipState* state = player->FindState(clip);
  // Holds the last pose, so that the clip doesn't start again while it fades out.
  state->Wrap = WrapMode::ClampForever;
  state->Layer = 2;
  state->SetNormalizedTime(0);
  player->Blend(clip, 1, FADE_IN);
  while (player && state->Time() < state->Length() - FADE_OUT) co_await NextFrame();
  if (!player) co_return;
  // The default clip then comes back from its beginning instead of from somewhere in its middle.
  for (ClipState& other : player->States()) {
    if (&other != state) other.SetNormalizedTime(0);
  }
  player->Blend(clip, 0, FADE_OUT);
}

}  // namespace game
