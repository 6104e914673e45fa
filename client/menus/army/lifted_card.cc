#include "client/menus/army/lifted_card.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/toolkit/lists/drag_handler.h"
#include "engine/animation/tiny_tween.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/canvas.h"
#include "engine/core/clock.h"

namespace game {
namespace {

constexpr float FLIGHT_TIME = 0.16f;
/// The share of a difference that the pose makes up for in a second.
constexpr float EAGERNESS = 16;
/// Degrees for a speed of one canvas unit a second.
constexpr float LEAN_PER_SPEED = 0.012f;

}  // namespace

void LiftedCard::Describe(Fields& fields) {
  fields.Add("growth", growth_);
  fields.Add("lean", lean_);
}

void LiftedCard::OnCreated() {
  const Ref<DragHandler> handler = GetComponent<DragHandler>();
  handler->BeganDragging.Subscribe(this, [this](auto*) { OnLifted(); });
  handler->StoppedDragging.Subscribe(this, [this](auto*) { OnReleased(); });
}

void LiftedCard::OnLifted() {
  const Ref<DragHandler> handler = GetComponent<DragHandler>();
  lifted_ = handler->DragTarget();
  isCopy_ = handler->UseClone;
  isTaken_ = false;
  restingScale_ = lifted_->LocalScale();
  position_ = lifted_->Position();
  height_ = angle_ = 0;
}

void LiftedCard::OnLateFrame() {
  const float time = Time().UnscaledDeltaTime();
  if (!lifted_ || flight_.IsRunning() || time <= 0) return;
  const float moved = lifted_->Position().x - std::exchange(position_, lifted_->Position()).x;
  const float speed = moved / time / FindCanvas(*lifted_)->ScaleFactor();
  const float share = 1 - std::exp(-EAGERNESS * time);
  angle_ += (std::clamp(-speed * LEAN_PER_SPEED, -lean_, lean_) - angle_) * share;
  height_ += (1 - height_) * share;
  Pose(height_);
}

void LiftedCard::Pose(float height) {
  lifted_->SetLocalScale(restingScale_ * (1 + (growth_ - 1) * height));
  lifted_->SetLocalEulerAngles({0, 0, angle_ * height});
}

void LiftedCard::OnReleased() {
  if (!lifted_) return;
  if (!isCopy_) {  // it is back below its slot
    restingScale_ = lifted_->LocalScale();
    home_ = lifted_->AnchoredPosition();
  }
  if (!Owner().IsActive() || (isCopy_ && isTaken_)) return Land();
  flight_ = Start(FlyHome());
}

void LiftedCard::MoveToHome(Vector3 distance) {
  if (!isCopy_) lifted_->SetAnchoredPosition(home_);
  const Vector3 home = isCopy_ ? GetRectTransform(*this).Position() : lifted_->Position();
  lifted_->SetPosition(home + distance);
}

Routine LiftedCard::FlyHome() {
  MoveToHome(Vector3(0));
  const Vector3 distance = position_ - lifted_->Position();
  const float height = height_;
  Routine flight = TinyTween::Tween(
      FLIGHT_TIME,
      [this, distance, height](float progress) {
        if (!lifted_) return;
        MoveToHome(distance * (1 - progress));
        Pose(height * (1 - progress));
      },
      TinyTween::EaseOut);
  co_await flight;
  Land();
}

void LiftedCard::Land() {
  flight_.Stop();
  const Ref<RectTransform> landed = lifted_;
  if (!landed || GetComponent<DragHandler>()->IsDragging()) return;
  if (isCopy_) {
    landed->Owner().Destroy();
  } else {
    MoveToHome(Vector3(0));
    Pose(0);
  }
  lifted_ = nullptr;
}

}  // namespace game
