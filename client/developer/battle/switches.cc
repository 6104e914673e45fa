#include "client/developer/battle/switches.h"

#include <fmt/format.h>

#include "base/log.h"
#include "client/battle/runner/game_facade.h"
#include "client/battle/scene/game_camera.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/screen.h"
#include "engine/graphics/screen_utils.h"
#include "engine/input/input.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"
#include "simulation/abilities/cooldown_modifiers.h"
#include "simulation/match/game_model.h"
#include "simulation/match/player_faction.h"

namespace game {
namespace {

constexpr float MOVEMENT_DAMPING = 0.002f / 1000;
constexpr float ROTATION_DAMPING = 0.002f / 1000;

/// In one frame, for a finger that is that many pixels away from where it landed.
Vector2 GetSpeed(Vector2 offset) { return offset * Vector2(ScreenUtils::OrigWidth(), ScreenUtils::OrigHeight()); }

/// It has no state, and stays valid when a match outlives the menu.
const StaticCooldownMultiplier SHORT_COOLDOWN(Fixed::One / 100);

PlayerFaction* GetLocalFaction(GameModel& model, const GameFacade& game) {
  return model.GetPlayerFaction(game.HumanPlayer().FactionIdentifier());
}

}  // namespace

std::string DebugScreenGameFreeFlightCamera::ElementName() const {
  return fmt::format("Free Flight Camera: {}", OnOrOff(IsActivated()));
}

void DebugScreenGameFreeFlightCamera::Activate(SceneObject&) {
  if (IsActivated()) return DeActivate();
  Screen& screen = CurrentScreen();
  previousScreen_ = {screen.TargetFrameRate(), Vector2(screen.Size()) / Vector2(screen.NativeSize())};
  screen.SetTargetFrameRate(0);
  screen.SetResolution(screen.NativeSize());
}

void DebugScreenGameFreeFlightCamera::DeActivate() {
  if (!previousScreen_) return;
  Screen& screen = CurrentScreen();
  screen.SetTargetFrameRate(previousScreen_->FrameRate);
  screen.SetResolution(PixelSize(glm::round(Vector2(screen.NativeSize()) * previousScreen_->Scale)));
  previousScreen_.reset();
  movingFinger_.reset();
  turningFinger_.reset();
  ReturnCamera();
}

void DebugScreenGameFreeFlightCamera::Update() {
  if (!IsActivated()) return;
  if (!mainCamera_) {
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    TakeCamera(*camera);
  }
  ReadFingers();
  Fly();
}

void DebugScreenGameFreeFlightCamera::TakeCamera(Camera& camera) {
  mainCamera_ = &camera;
  const Transform& transform = camera.GetTransform();
  previousPose_ = {transform.LocalPosition(), transform.LocalRotation()};
  pose_ = {transform.Position(), transform.Rotation()};
  stoppedRig_.clear();
  const Ref<GameCamera> rig = camera.GetComponentInParents<GameCamera>();
  if (!rig) return;
  for (SceneObject* object = camera.Owner().Parent(); object; object = object->Parent()) {
    for (const Ref<SceneComponent>& part : object->GetComponents<SceneComponent>()) {
      if (!part->IsEnabled() || dynamic_cast<Transform*>(part.Get())) continue;
      part->SetEnabled(false);
      stoppedRig_.push_back(part);
    }
    if (object == &rig->Owner()) break;
  }
}

void DebugScreenGameFreeFlightCamera::ReturnCamera() {
  for (const Ref<SceneComponent>& part : stoppedRig_) {
    if (part) part->SetEnabled(true);
  }
  stoppedRig_.clear();
  if (mainCamera_) {
    mainCamera_->GetTransform().SetLocalPosition(previousPose_.Position);
    mainCamera_->GetTransform().SetLocalRotation(previousPose_.Rotation);
  }
  mainCamera_ = nullptr;
}

void DebugScreenGameFreeFlightCamera::ReadFingers() {
  const float middle = static_cast<float>(ScreenUtils::Width()) / 2;
  const auto isLifted = [](const std::optional<Finger>& finger) {
    const Touch* touch = finger ? Input::Current().FindTouch(finger->Id) : nullptr;
    return !touch || touch->IsLifted();
  };
  if (isLifted(movingFinger_)) movingFinger_.reset();
  if (isLifted(turningFinger_)) turningFinger_.reset();
  for (const Touch& touch : Input::Current().Touches()) {
    if (touch.Phase != TouchPhase::Began) continue;
    std::optional<Finger>& finger = touch.Position.x < middle ? movingFinger_ : turningFinger_;
    if (!finger) finger = {touch.FingerId, touch.Position};
  }
}

void DebugScreenGameFreeFlightCamera::Fly() {
  const auto getSpeed = [](const Finger& finger) {
    return GetSpeed(Input::Current().FindTouch(finger.Id)->Position - finger.Start);
  };
  if (movingFinger_) {
    const Vector2 speed = getSpeed(*movingFinger_) * MOVEMENT_DAMPING;
    pose_.Position += pose_.Rotation * Vector3(speed.x, 0, speed.y);
  }
  if (turningFinger_) {
    const Vector2 speed = getSpeed(*turningFinger_) * ROTATION_DAMPING;
    pose_.Rotation = glm::angleAxis(glm::radians(speed.x), WORLD_UP) * pose_.Rotation *
                     glm::angleAxis(glm::radians(-speed.y), WORLD_RIGHT);
  }
  // Also without fingers, since the end of a battle moves the rig.
  mainCamera_->GetTransform().SetPosition(pose_.Position);
  mainCamera_->GetTransform().SetRotation(pose_.Rotation);
}

std::string DebugScreenGameNoDeploymentTime::ElementName() const {
  return fmt::format("Deployment time: {}", OnOrOff(!isActive_));
}

void DebugScreenGameNoDeploymentTime::DeActivate() {
  isActive_ = false;
  Update();
}

void DebugScreenGameNoDeploymentTime::Update() {
  const auto findGame = [this]() -> Ref<GameFacade> {
    const Ref<GameFacade> game = dataChannel_->Get(GAME);
    return isActive_ && game && game->IsLocal() ? game : nullptr;
  };
  const Ref<GameFacade> game = findGame();
  if (game == changedGame_) return;
  if (changedGame_ && changedGame_->Controller().Running()) {
    changedGame_->ChangeSimulation([this](GameModel& model) {
      GetLocalFaction(model, *changedGame_)->UnRegisterCooldownModifier(&SHORT_COOLDOWN);
    });
    Log::Info("[DebugScreenGameNoDeploymentTime] Deactivating cooldown multiplier");
  }
  changedGame_ = game;
  if (!game) return;
  game->ChangeSimulation(
      [&](GameModel& model) { GetLocalFaction(model, *game)->RegisterCooldownModifier(&SHORT_COOLDOWN); });
  Log::Info("[DebugScreenGameNoDeploymentTime] Activating cooldown multiplier");
}

}  // namespace game
