/*
 * Carries a card from the press to a deployment or back to its place. `OnBeginDrag` claims one
 * pointer, `OnDrag` moves the card and starts or cancels the preview, and `OnFrame` keeps the
 * preview under the aim. Whatever ends the drag goes through `FinishDrag`. `pointerID_` is set
 * while a drag runs, and `isDeploying_` while a preview is on the field. `Initialize` has to come
 * first, since a drag needs the sender and the entity.
 */
#include "client/battle/hud/cards/card_deployer.h"

#include "client/battle/hud/cards/hud_command_sender.h"
#include "client/battle/scene/game_camera.h"
#include "client/toolkit/fixed_conversions.h"
#include "client/toolkit/lists/drag_group.h"
#include "client/toolkit/tooltips/tooltip.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/screen_points.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/screen_utils.h"
#include "engine/input/input.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

namespace {

/// A unit that is held within this part of the screen's width from an edge turns the camera.
constexpr float TURNING_EDGE = 0.15f;
constexpr float TURNING_SPEED = 0.4f;

bool IsOnScreen(Vector2 point) {
  return point.x >= 0 && point.y >= 0 && point.x <= static_cast<float>(ScreenUtils::Width()) &&
         point.y <= static_cast<float>(ScreenUtils::Height());
}

}  // namespace

void CardDeployer::Describe(Fields& fields) { fields.Add("direction", DeployDirection); }

void CardDeployer::Initialize(Shared<Entity> entity, Ref<HudCommandSender> commandSender, bool endDragOnCancel,
                              ValidateDeploy placementValidator, Ref<RectTransform> cancelDeployRT) {
  entity_ = std::move(entity);
  commandSender_ = std::move(commandSender);
  shouldEndDragOnCancel_ = endDragOnCancel;
  placementValidator_ = std::move(placementValidator);
  cancelDeploymentRT_ = std::move(cancelDeployRT);
}

void CardDeployer::OnBeginDrag(PointerEventData& event) {
  if (pointerID_ || !event.IsPrimary() || !commandSender_ || !commandSender_->AcceptsInput()) return;
  group_ = GetComponentInParents<DragGroup>();
  // Set before the group is asked, so that it remains after a refusal and `OnDrag` can try again.
  earlyPointer_ = event.PointerId;
  if (group_ && !group_->RegisterDrag(this)) return;
  earlyPointer_.reset();

  const RectTransform& card = GetRectTransform(*this);
  const Rect rect = card.GetRect();
  // The grip is centred across the card and 70% up its height. For a rectangle with y from -100 to
  // 100 at scale 1, that is y = -100 + 140 = 40, so the offset is (0, -40) and the card's bottom
  // edge lies 140 below the finger.
  centerOffset_ = -Vector2(rect.Center().x, rect.y + rect.height * RELEASE_CARD_FRAC) * Vector2(card.WorldScale());
  // From the press, or the card would lag behind a fast finger by all of its first move.
  pivotOffset_ = Vector2(card.Position()) - GetCanvasPosition(event.PressPosition);
  startPosition_ = card.AnchoredPosition();
  pointerID_ = event.PointerId;
  BeginDrag.Raise(*this);
}

void CardDeployer::OnDrag(PointerEventData& event) {
  // If the group takes the drag now, this same event goes on to move the card.
  if (earlyPointer_ == event.PointerId && group_ && !group_->Blocked) OnBeginDrag(event);
  if (pointerID_ != event.PointerId) return;
  if (!commandSender_->AcceptsInput()) return FinishDrag(false);
  // This comes before the area tests, because those with a discard rectangle look at
  // `screenPoint_`.
  screenPoint_ = OffsetScreenpoint(event.Position);
  MoveCard(event.Position, pivotOffset_);

  // Coming back cancels the preview and shows the card again. Unless the drag ends with it, the
  // same finger can take the card out once more.
  if (isDeploying_ && !IsOutsideCancelDeployArea()) {
    CancelDeploy();
    if (shouldEndDragOnCancel_) FinishDrag(false);
  } else if (IsInDeployArea()) {
    // The new grip can put the card back into its area, where the next move would cancel the preview.
    MoveCard(event.Position, centerOffset_);
    if (IsInDeployArea()) pivotOffset_ = centerOffset_;
    // `OnFrame` moves a preview that is there already. It comes later in the frame, when the camera has turned too.
    if (!isDeploying_) PreviewAtAimPoint();
  }
}

void CardDeployer::OnEndDrag(PointerEventData& event) {
  if (earlyPointer_ == event.PointerId) earlyPointer_.reset();
  // An event without a pointer ends the drag too. It doesn't match `pointerID_`, so the card goes
  // back.
  if (pointerID_ != event.PointerId && event.PointerId != PointerEventData::NO_POINTER) return;
  FinishDrag(pointerID_ == event.PointerId && !event.IsCancelled && IsOnScreen(event.Position));
}

void CardDeployer::OnFrame() {
  if (!pointerID_) return;
  const Touch* touch = Input::Current().FindTouch(*pointerID_);
  // The touch can be gone without an `OnEndDrag`, and the sender can stop taking input while the
  // finger rests.
  if (!touch || !commandSender_->AcceptsInput()) return FinishDrag(false);
  if (!isDeploying_) return;

  // Only a unit turns the camera. A power can be aimed near the edges without that.
  if (!IsPower(entity_.get())) UpdateCameraRotation(touch->Position);
  // The ground can move under a finger that rests.
  screenPoint_ = OffsetScreenpoint(touch->Position);
  // `OnDrag` may have made the preview in this frame already.
  if (previewFrame_ != Time().FrameCount()) PreviewAtAimPoint();
}

bool CardDeployer::IsInDeployArea() const {
  // A unit goes onto the field when its card leaves its place, a power when its aim leaves the
  // discard rectangle.
  return IsPower(entity_.get()) ? IsOutsideCancelDeployArea() : IsOutsideCardArea();
}

bool CardDeployer::IsOutsideCancelDeployArea() const {
  return cancelDeploymentRT_ ? !ContainsScreenPoint(*cancelDeploymentRT_, screenPoint_) : IsOutsideCardArea();
}

bool CardDeployer::IsOutsideCardArea() const {
  const RectTransform& card = GetRectTransform(*this);
  const Vector2 moved = card.AnchoredPosition() - startPosition_;
  // The card must move by more than half its size in its direction. One that is 200 high and goes
  // up counts as outside beyond 100, and sideways movement doesn't matter.
  const Vector2 limit = card.Size() * 0.5f;
  switch (DeployDirection) {
    case Direction::Up:
      return moved.y > limit.y;
    case Direction::Down:
      return moved.y < -limit.y;
    case Direction::Left:
      return moved.x < -limit.x;
    case Direction::Right:
      return moved.x > limit.x;
  }
  return false;
}

Vector2 CardDeployer::GetCanvasPosition(Vector2 screenPoint) const {
  const Ref<Canvas> canvas = FindCanvas(*this);
  if (!canvas) return Vector2(0);
  const Transform& space = canvas->GetTransform();
  return space.TransformPoint(Vector3(ScreenPointToLocalPoint(space, screenPoint).value_or(Vector2(0)), 0));
}

Vector2 CardDeployer::OffsetScreenpoint(Vector2 screenPoint) const {
  // Measured in centimetres, so the gap looks the same on any pixel density. At 100 pixels per
  // centimetre the aim is 60 pixels higher.
  if (IsPower(entity_.get())) screenPoint.y += ScreenUtils::CentimeterToPixels(AIM_INFRONT_DISTANCE);
  return screenPoint;
}

// Empty if the ray misses the ground plane at height 0, or if the sender finds no spawn point
// there.
std::optional<Fixed3> CardDeployer::GetWorldPosition(Vector2 screenPoint) const {
  const WorldRay ray = commandSender_->Rig()->Camera()->ScreenPointToRay(screenPoint, true);
  const std::optional<Vector3> ground = ray.IntersectPlane(Vector3(0), WORLD_UP);
  return ground ? commandSender_->GetSpawnPoint(ToFixed3(*ground), *entity_) : std::nullopt;
}

void CardDeployer::UpdateCameraRotation(Vector2 finger) {
  const float across = finger.x / static_cast<float>(ScreenUtils::Width());
  // Unscaled time keeps the turning speed independent of the game's speed. On a screen 1000 wide,
  // a finger left of 150 turns one way and one right of 850 the other.
  const float drag = Time().UnscaledDeltaTime() * TURNING_SPEED;
  if (across < TURNING_EDGE) commandSender_->Rig()->SetRotation(drag);
  if (across > 1 - TURNING_EDGE) commandSender_->Rig()->SetRotation(-drag);
}

void CardDeployer::PreviewAtAimPoint() {
  // Over the sky, the preview stays where it was last.
  if (const std::optional<Fixed3> point = GetWorldPosition(screenPoint_)) TryDeploy(*point, true);
}

void CardDeployer::TryDeploy(const Fixed3& worldPosition, bool hideCard) {
  HideCard(hideCard);
  previewPoint_ = worldPosition;
  previewFrame_ = Time().FrameCount();
  isDeploying_ = true;
  commandSender_->PreviewDeploy(*entity_, worldPosition);
  Tooltip::CloseOpenTooltips(true);
}

bool CardDeployer::Deploy() {
  // A finger that lifts over the sky deploys at the last previewed point.
  Fixed3 point = GetWorldPosition(screenPoint_).value_or(previewPoint_);
  if (!placementValidator_(&point)) return false;
  // The validator may have moved the point, so the preview is brought there before the deployment
  // completes.
  TryDeploy(point, false);
  // If the validator refuses, the flag is still set and `FinishDrag` cancels the preview. If the
  // sender refuses after this line, `FinishDrag` only returns the card.
  isDeploying_ = false;
  return commandSender_->CompleteDeploy(*this, point);
}

void CardDeployer::CancelDeploy() {
  HideCard(false);
  isDeploying_ = false;
  if (commandSender_) commandSender_->CancelDeploy(*entity_);
}

void CardDeployer::FinishDrag(bool mayDeploy) {
  // Clearing the pointer first makes a second call do nothing, for example when a listener
  // disables the card during `EndDrag`.
  if (!std::exchange(pointerID_, std::nullopt)) return;
  if (group_) group_->ReleaseDrag(this);
  // Listeners still see `IsDeploying` as it was during the drag, and the card where the finger
  // left it.
  EndDrag.Raise(*this);
  GetRectTransform(*this).SetAnchoredPosition(startPosition_);

  if (isDeploying_ && mayDeploy && commandSender_->AcceptsInput() && Deploy()) return;
  if (isDeploying_) CancelDeploy();
  if (commandSender_) commandSender_->ReturnDeploy(*entity_);
  CancelDrag.Raise(*this);
}

void CardDeployer::MoveCard(Vector2 finger, Vector2 offset) {
  GetTransform().SetPosition(Vector3(GetCanvasPosition(finger) + offset, 0));
}

void CardDeployer::HideCard(bool hide) {
  // Without a `CanvasGroup` the card stays visible during the preview.
  if (const Ref<CanvasGroup> group = GetComponent<CanvasGroup>()) group->SetAlpha(hide ? 0 : 1);
}

}  // namespace game
