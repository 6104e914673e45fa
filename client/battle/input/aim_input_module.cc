/*
 * Turns a drag into aim commands for the selected item. The press sends a start and a first aim
 * point, moves send further points, and the release validates the point, sends it and stops the
 * aim. Between press and release the handlers get their target from `FollowSelection`, since the
 * selection can change during the drag. They share one aim point, which keeps its last value when
 * no new one can be found.
 */
#include "client/battle/input/aim_input_module.h"

#include <algorithm>
#include <utility>

#include "base/log.h"
#include "client/battle/previews/aimable.h"
#include "client/battle/runner/game_facade.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/game_view_extensions.h"
#include "client/toolkit/fixed_conversions.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/screen_utils.h"
#include "engine/math/vector_math.h"
#include "engine/scene/transform.h"
#include "simulation/match/preview_components.h"
#include "simulation/math/stored_fixed.h"

namespace game {

namespace {

// Accepts null, and counts an item that can't be aimed as not aiming.
bool HasOpenAim(const GameViewItem* item) {
  const auto* aimable = item ? item->TryGetInterpolator<IAimableInterpolator>() : nullptr;
  return aimable && aimable->Aiming();
}

}  // namespace

AimInputModule::AimInputModule(GameFacade& game) : game_(&game) {}

// Removes one entry at most, and ignores a validator that isn't registered.
void AimInputModule::UnregisterAimValidator(const Ref<IAimValidator>& validator) {
  const auto found = std::find(aimValidators_.begin(), aimValidators_.end(), validator);
  if (found != aimValidators_.end()) aimValidators_.erase(found);
}

template <class Command>
void AimInputModule::SendCommand(GameViewItem& target, Command command) {
  // Commands of all kinds pass through here, so each gets its target and time in one place. A
  // preview handles its command itself; otherwise it is recorded for the human player.
  command.set_sentity(target.ID);
  *command.mutable_stime() = ToStored(game_->CurrentFrameProgress());
  if (target.HasComponent<PreviewInfoComponent>()) {
    target.PreviewCommand(command);
  } else {
    game_->HumanPlayer().RecordCommand(command);
  }
}

void AimInputModule::SendAim(GameViewItem& target) {
  core::AimCommand command;
  *command.mutable_starget() = ToStored(aimPoint_);
  SendCommand(target, std::move(command));
}

void AimInputModule::StartDragInput(PointerEventData& event) {
  // The mouse's other buttons always turn the camera.
  if (isAiming_ || !IsMatchRunning(game_) || !event.IsPrimary()) return;
  GameViewItem* selected = game_->View().SelectedItem();
  if (!selected || !selected->TryGetInterpolator<IAimableInterpolator>() || !GetGroundPoint(event.PressPosition))
    return;
  // The aim point lies beyond the finger, so it can miss the ground even where the press itself
  // hits it. The event stays unused in that case.
  if (!GetAimTargetPosition(*selected, event.PressPosition)) return;

  SetAiming(true);
  target_ = selected;
  MoveAimPoint(*selected, event.PressPosition);
  SendCommand(*selected, core::StartAimCommand());
  SendAim(*selected);
  event.Use();
}

void AimInputModule::UpdateDragInput(PointerEventData& event) {
  GameViewItem* target = FollowSelection();
  // Without a hit the last aim point stands and nothing is sent.
  if (!target || !event.Hit) return;
  MoveAimPoint(*target, event.Position);
  SendAim(*target);
}

void AimInputModule::OnFrame() {
  const Ref<Camera> camera = Camera::Main();
  // Explosions shake the camera without turning it, and the aim would tremble with them.
  if (!isAiming_ || !camera || camera->GetTransform().Rotation() == cameraRotation_) return;
  GameViewItem* target = FollowSelection();
  if (!target) return;
  const Fixed3 shown = aimPoint_;
  MoveAimPoint(*target, finger_);
  // Compares the point after clamping, so a camera turn that leaves it in place sends no command.
  if (aimPoint_ != shown) SendAim(*target);
}

void AimInputModule::StopDragInput(PointerEventData& event) {
  if (!isAiming_) return Log::Error("[AimInputModule] Not aiming, allready received a StopInput?");
  // A cancelled drag skips the validators and keeps the item selected.
  if (event.IsCancelled) return Dispose();

  GameViewItem* target = FollowSelection();
  // The blockers come off before the target is checked. Otherwise a target that vanished during
  // the drag would leave the selection locked.
  SetAiming(false);
  if (!target) return;
  MoveAimPoint(*target, event.Position);
  // After a rejection the group stays selected and holds its fire, so that the player can drag again.
  if (!ValidateAim(GetEntityPosition(*target), &aimPoint_)) return;
  // The validators may have moved the aim point, so it is sent once more before the stop.
  SendAim(*target);
  SendCommand(*target, core::StopAimCommand());
  game_->View().DeselectItem(true);
}

void AimInputModule::Dispose() {
  // Without this check, a call outside a drag could send a stop for an aim that was never started.
  if (!isAiming_) return;
  if (GameViewItem* target = FollowSelection()) SendCommand(*target, core::StopAimCommand());
  SetAiming(false);
}

GameViewItem* AimInputModule::FollowSelection() {
  if (!IsMatchRunning(game_)) return nullptr;
  GameViewItem* selected = game_->View().SelectedItem();
  // The usual case, in which the selection hasn't changed. Otherwise the old target's open aim is
  // stopped, and the new selection is taken over only if the old target is gone and the new one is
  // already aiming. If not, the drag runs on without a target, and later calls try again.
  if (selected == target_.Get()) return selected;

  // A new preview has taken the selection. Without this command, the group would hold its fire for ever.
  if (HasOpenAim(target_.Get())) SendCommand(*target_, core::StopAimCommand());
  // A preview that is deployed during the drag hands its open aim to the real group.
  target_ = !target_ && HasOpenAim(selected) ? selected : nullptr;
  return target_.Get();
}

void AimInputModule::SetAiming(bool isAiming) {
  isAiming_ = isAiming;
  if (!IsMatchRunning(game_)) return;
  // The tap of another finger must not take the group away.
  GameView& view = game_->View();
  // The module itself is the key for both blockers, so the same object must register and
  // unregister them.
  if (isAiming) {
    view.RegisterSelectBlocker(this);
    view.RegisterDeselectBlocker(this);
  } else {
    view.UnregisterSelectBlocker(this);
    view.UnregisterDeselectBlocker(this);
  }
}

void AimInputModule::MoveAimPoint(const GameViewItem& target, Vector2 screenPoint) {
  finger_ = screenPoint;
  if (const Ref<Camera> camera = Camera::Main()) cameraRotation_ = camera->GetTransform().Rotation();
  // The finger and the rotation are stored even if no point is found, so `OnFrame` doesn't try
  // again until the camera turns.
  aimPoint_ = GetAimTargetPosition(target, screenPoint).value_or(aimPoint_);
}

std::optional<Fixed3> AimInputModule::GetAimTargetPosition(const GameViewItem& target, Vector2 screenPoint) const {
  const Ref<Camera> camera = Camera::Main();
  const auto* aimable = target.TryGetInterpolator<IAimableInterpolator>();
  if (!camera) Log::Error("[AimInputModule] Unable to sample, invalid state");
  if (!aimable) Log::Error("[AimInputModule] Unable to sample, target: '{0}' has no 'IAimableInterpolator'", target.ID);
  if (!camera || !aimable) return std::nullopt;

  const Vector3 center = aimable->Center();
  const Vector2 away = screenPoint - Vector2(camera->WorldToScreenPoint(center, true));
  // A finger right on the centre gives no direction, and normalizing a zero vector would yield
  // NaN, so a fixed one is used.
  const Vector2 direction = IsNearlyZero(away) ? Vector2(0, 1) : glm::normalize(away);
  const std::optional<Vector3> ground =
      GetGroundPoint(screenPoint + direction * ScreenUtils::CentimeterToPixels(AIM_INFRONT_DISTANCE));
  if (!ground) return std::nullopt;

  // The same precaution on the ground: a zero offset couldn't be stretched to the minimum
  // distance.
  const Vector3 offset = IsNearlyZero(*ground - center) ? WORLD_FORWARD : *ground - center;
  // Clamps the distance from the centre and keeps the direction. With limits of 10 and 40, a point
  // 55 away is pulled in to 40, and one 4 away is pushed out to 10.
  return ToFixed3(center + ClampMagnitude(offset, aimable->MinDistance(), aimable->MaxDistance()));
}

// Stops at the first rejection. Each validator sees the point as the one before it left it,
// expired ones are skipped, and an empty list accepts. The copy keeps the loop valid if a
// validator registers or unregisters another.
bool AimInputModule::ValidateAim(Vector3 origin, Fixed3* aimPoint) const {
  return std::ranges::all_of(std::vector(aimValidators_), [&](const Ref<IAimValidator>& validator) {
    return !validator || validator->ValidateAim(origin, aimPoint);
  });
}

}  // namespace game
