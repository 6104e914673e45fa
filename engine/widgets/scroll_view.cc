/*
 * Scrolls a content rectangle inside a viewport by finger, wheel, scrollbar or code. Each of these
 * goes through Move, which measures both axes afresh from the transforms, lets the caller change
 * them and writes the difference back as an anchored position. The offset itself is therefore not
 * stored; between events the view keeps the speed, the dragging pointer and its last position.
 * Refresh compares a new measurement with the one last shown, and then updates the bars and raises
 * ValueChanged.
 */
#include "engine/widgets/scroll_view.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/scope_exit.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/screen_points.h"
#include "engine/core/clock.h"
#include "engine/input/send_event.h"
#include "engine/widgets/tracks.h"

namespace game {
namespace {

// Speeds in the viewport's units a second.

/// A finger that lifts more slowly has put the content down.
constexpr float MIN_FLING_SPEED = 50;
constexpr float MAX_FLING_SPEED = 8000;
/// A touch on content that moves faster only stops it.
constexpr float MAX_TAPPABLE_SPEED = 80;

/// Smaller differences of length are rounding errors.
constexpr float SCROLL_TOLERANCE = 0.01f;

}  // namespace

void ScrollView::Describe(Fields& fields) {
  fields.Add("content", content_);
  fields.Add("viewport", viewport_);
  fields.Add("horizontal", scrolls_[HORIZONTAL]);
  fields.Add("vertical", scrolls_[VERTICAL]);
  fields.Add("inertia", hasInertia_);
  fields.Add("elastic", isElastic_);
  fields.Add("wheelStep", wheelStep_);
  fields.Add("horizontalBar", bars_[HORIZONTAL]);
  fields.Add("verticalBar", bars_[VERTICAL]);
  fields.Add("barVisibility", barVisibility_);
  fields.Add("onValueChanged", ValueChanged);
}

void ScrollView::OnEnabled() {
  // Layout can change the content's length without any scrolling, so the bars are also refreshed
  // after it.
  CanvasUpdater::Current().PostLayout.Subscribe<&ScrollView::Refresh>(this);
  for (const Axis axis : {HORIZONTAL, VERTICAL}) {
    if (bars_[axis]) bars_[axis]->ValueChanged.Subscribe(this, [this, axis](float value) { OnBarMoved(axis, value); });
  }
}

void ScrollView::OnDisabled() {
  CanvasUpdater::Current().PostLayout.Unsubscribe<&ScrollView::Refresh>(this);
  for (const Ref<Scrollbar>& bar : bars_) {
    if (bar) bar->ValueChanged.UnsubscribeAll(this);
  }
  draggingPointer_.reset();
  StopMovement();
}

void ScrollView::SetContent(RectTransform* content) {
  content_ = content;
  draggingPointer_.reset();
  StopMovement();
}

// Only local values are used, so it also works in a popup that is scaled to nothing.
std::optional<ScrollView::Geometry> ScrollView::Measure() const {
  if (!content_) return std::nullopt;
  Geometry geometry;
  Vector2 pivotPoint = content_->LocalPosition();
  for (const SceneObject* above = content_->Owner().Parent(); above != &Viewport().Owner(); above = above->Parent()) {
    if (!above) return std::nullopt;
    const Transform& transform = above->GetTransform();
    pivotPoint = Vector2(transform.LocalPosition()) + pivotPoint * Vector2(transform.LocalScale());
    // The content's own scale is left out here, because its anchored position is in its parent's
    // units. It only counts for the size below.
    geometry.Scale *= Vector2(transform.LocalScale());
  }

  const Rect view = Viewport().GetRect();
  // Content shorter than the viewport is treated as if it filled it, so its pivot decides where it
  // rests. With a view from 0 to 300 and a pivot of 1, the offset is 0 when the content's top is
  // at 300.
  const Vector2 size = glm::max(content_->Size() * Vector2(content_->LocalScale()) * geometry.Scale, view.Size());
  const Vector2 offset = view.Min() - (pivotPoint - size * content_->Pivot());
  for (const Axis axis : {HORIZONTAL, VERTICAL}) {
    const float range = size[axis] - view.Size()[axis];
    geometry.Along[axis] = {offset[axis], range > SCROLL_TOLERANCE ? range : 0, view.Size()[axis]};
  }
  return geometry;
}

// The change gets a copy of each axis, and only the difference of offsets is applied. A larger
// offset moves the content the other way: 30 more at a scale of 2 lowers the position by 15. An
// axis scaled to 0 is skipped, as it can't be divided by.
template <class Change>
void ScrollView::Move(const Change& change) {
  const std::optional<Geometry> geometry = Measure();
  if (!geometry) return;
  Vector2 position = content_->AnchoredPosition();
  for (const Axis axis : {HORIZONTAL, VERTICAL}) {
    ScrollAxis along = geometry->Along[axis];
    change(axis, along);
    const float way = along.Offset - geometry->Along[axis].Offset;
    if (std::abs(way) > SCROLL_TOLERANCE && geometry->Scale[axis] > 0) position[axis] -= way / geometry->Scale[axis];
  }
  if (position != content_->AnchoredPosition()) SetContentAnchoredPosition(position);
}

float ScrollView::NormalizedPosition(Axis axis) const {
  const std::optional<Geometry> geometry = Measure();
  return geometry ? geometry->Along[axis].NormalizedOffset() : 0;
}

void ScrollView::SetNormalizedPosition(Axis axis, float position) {
  if (!std::isfinite(position)) return;
  // Waiting layouts are done first, or the range would be that of the old content.
  if (CanvasUpdater& updater = CanvasUpdater::Current(); updater.HasMarkedLayouts()) updater.Update();
  Move([&](Axis moved, ScrollAxis& along) {
    // A position that is already reached returns before the speed is cleared, so setting it again
    // doesn't stop a fling.
    if (moved != axis || std::abs(position * along.Range - along.Offset) <= SCROLL_TOLERANCE) return;
    along.Offset = position * along.Range;
    speed_[axis] = 0;
  });
}

void ScrollView::SetNormalizedPosition(Vector2 position) {
  for (const Axis axis : {HORIZONTAL, VERTICAL}) SetNormalizedPosition(axis, position[axis]);
}

bool ScrollView::IsMoving() const { return IsDragging() || glm::length(speed_) > MAX_TAPPABLE_SPEED; }

void ScrollView::OnInitializePotentialDrag(PointerEventData& event) {
  if (!event.IsPrimary()) return;
  const auto isOnBar = [&](const Ref<Scrollbar>& bar) { return bar && event.IsOver(bar->Owner()); };
  // This has to be asked before StopMovement, as it depends on the speed.
  if (IsMoving() && std::ranges::none_of(bars_, isOnBar)) event.CanPress = false;
  StopMovement();
}

bool ScrollView::WantsDrag(const PointerEventData& event) const { return Scrolls(GetDragAxis(event)); }

void ScrollView::OnBeginDrag(PointerEventData& event) {
  if (!event.IsPrimary() || !IsActiveAndEnabled()) return;
  // While one finger drags, a second one is ignored.
  if (draggingPointer_.value_or(event.PointerId) != event.PointerId) return;
  draggingPointer_ = event.PointerId;
  fingerPosition_ = ScreenPointToLocalPoint(Viewport(), event.Position);
  StopMovement();
}

// It moves by steps, so the content may grow or be shifted during a drag.
void ScrollView::OnDrag(PointerEventData& event) {
  if (draggingPointer_ != event.PointerId) return;
  // The new position is stored even if there is none. Dragging then resumes from the next valid
  // point without a jump.
  const std::optional<Vector2> from =
      std::exchange(fingerPosition_, ScreenPointToLocalPoint(Viewport(), event.Position));
  if (!from || !fingerPosition_) return;
  const Vector2 step = *fingerPosition_ - *from;
  Move([&](Axis axis, ScrollAxis& along) {
    // The stretch is undone before the step is added, or it would be applied again to what is
    // already stretched. From offset 0 in a view of 300, a step of 10 beyond the end gives -5.4,
    // and PulledOffset turns that back into -10.
    if (Scrolls(axis)) along.PullTo(along.PulledOffset() - step[axis], isElastic_);
  });
}

void ScrollView::OnEndDrag(PointerEventData& event) {
  if (draggingPointer_ != event.PointerId && event.PointerId != PointerEventData::NO_POINTER) return;
  if (!std::exchange(draggingPointer_, std::nullopt) || !hasInertia_) return;

  constexpr float MOMENT = 0.02f;
  const std::optional<Vector2> now = ScreenPointToLocalPoint(Viewport(), event.Position);
  // Converting two screen points gives the speed in the viewport's units, whatever its scale.
  const std::optional<Vector2> before = ScreenPointToLocalPoint(Viewport(), event.Position - event.Velocity * MOMENT);
  if (!now || !before) return;
  const Vector2 speed = (*before - *now) / MOMENT * Vector2(Scrolls(HORIZONTAL), Scrolls(VERTICAL));
  // Both axes are scaled by one factor, so the limit keeps the direction: 16000 is halved to 8000.
  if (glm::length(speed) >= MIN_FLING_SPEED) speed_ = speed * std::min(1.0f, MAX_FLING_SPEED / glm::length(speed));
}

void ScrollView::OnScroll(PointerEventData& event) {
  Vector2 notches = event.ScrollDelta;
  const Axis wheelAxis = std::abs(notches.x) > std::abs(notches.y) ? HORIZONTAL : VERTICAL;
  if (!Scrolls(wheelAxis)) {
    if (SendEventUpwards(Owner().Parent(), &IScrollHandler::OnScroll, event)) return;
    // Most mice have only one wheel.
    if (wheelAxis == VERTICAL) notches.x = -notches.y;
  }
  if (IsDragging()) return;
  StopMovement();
  Move([&](Axis axis, ScrollAxis& along) {
    // Without elasticity, PullTo stops at the ends.
    if (Scrolls(axis)) along.PullTo(along.Offset + notches[axis] * wheelStep_, false);
  });
}

void ScrollView::OnLateFrame() {
  if (!IsDragging()) {
    Move([&](Axis axis, ScrollAxis& along) {
      if (Scrolls(axis)) {
        // Unscaled time keeps it moving when the game's time is slowed or stopped.
        along.Advance(Time().UnscaledDeltaTime(), &speed_[axis], isElastic_);
      } else {
        speed_[axis] = 0;
      }
    });
  }
  Refresh();
}

void ScrollView::Refresh() {
  const std::optional<Geometry> geometry = Measure();
  if (!geometry || shown_ == geometry->Along) return;
  // This is stored before any handler runs, so a nested Refresh returns at once unless something
  // has moved again.
  shown_ = geometry->Along;
  for (const Axis axis : {HORIZONTAL, VERTICAL}) ShowBar(axis, geometry->Along[axis]);
  if (IsAlive()) ValueChanged.Raise(NormalizedPosition());
}

void ScrollView::ShowBar(Axis axis, const ScrollAxis& along) {
  const Ref<Scrollbar>& bar = bars_[axis];
  if (bar && barVisibility_ == BarVisibility::AutoHide) bar->Owner().SetActive(Scrolls(axis) && along.Range > 0);
  if (!bar) return;
  // Setting the bar may raise its ValueChanged. The flag makes OnBarMoved ignore that, so the
  // content isn't moved by its own display.
  isShowingBars_ = true;
  const ScopeExit done([this] { isShowingBars_ = false; });
  // The handle shows the visible share and shrinks beyond an end: a view of 300 with a range of
  // 700 gives 0.3, and 0.24 when 60 beyond.
  bar->SetSize((along.ViewLength - std::abs(along.Overshoot())) / (along.ViewLength + along.Range));
  if (bar) bar->SetValue(along.NormalizedOffset());
}

void ScrollView::OnBarMoved(Axis axis, float value) {
  if (!isShowingBars_) SetNormalizedPosition(axis, value);
}

}  // namespace game
