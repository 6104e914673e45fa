#include "client/toolkit/lists/pooled_scroll_rect.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/layout.h"
#include "engine/canvas/screen_points.h"
#include "engine/core/clock.h"
#include "engine/scene/scene_object.h"

namespace game {

namespace {

/// Items without any height would never fill the viewport.
constexpr size_t MAX_LIVE_ITEMS = 256;
/// An item has to be this far out of view to be removed, so that rounding can't make it come and go in every frame.
constexpr float REMOVAL_MARGIN = 0.1f;

}  // namespace

void PooledScrollRect::Clear() {
  maxIndex_.reset();
  while (!virtualItems_.empty()) {
    const VirtualListItem item = virtualItems_.front();
    virtualItems_.pop_front();
    Recycle(item);
  }
  PointerEventData release;
  OnEndDrag(release);
}

void PooledScrollRect::ForceToBottom(int lastIndex) {
  Clear();
  StopMovement();
  if (!IsReady()) return;
  CanvasUpdater::Current().Update();
  if (lastIndex >= 0 && AddChild(ChildPosition::Last, lastIndex)) {
    MoveContentUp(Viewport().GetRect().y - BottomOf(virtualItems_.back()));
  }
  Fill(0);
  // This allows for the content's padding, and for a list that is too short to fill the viewport.
  SetNormalizedPosition(VERTICAL, virtualItems_.empty() || virtualItems_.back().Index < lastIndex ? 1 : 0);
  Fill(0);
}

// The scroll view takes the ends of the content for the ends of the list, and resists there. So the next items are
// added before each movement.

void PooledScrollRect::OnDrag(PointerEventData& event) {
  const float pixelsPerUnit =
      glm::distance(LocalPointToScreenPoint(Viewport(), {0, 0}), LocalPointToScreenPoint(Viewport(), {0, 1}));
  if (pixelsPerUnit > 0) Fill(event.Delta.y / pixelsPerUnit);
  ScrollView::OnDrag(event);
}

void PooledScrollRect::OnScroll(PointerEventData& event) {
  Fill(std::copysign(Viewport().Size().y, -event.ScrollDelta.y));
  ScrollView::OnScroll(event);
}

void PooledScrollRect::OnLateFrame() {
  Fill(Velocity().y * Time().UnscaledDeltaTime());
  ScrollView::OnLateFrame();
  Fill(0);
  RemoveHiddenItems();
}

float PooledScrollRect::TopOf(const VirtualListItem& item) const {
  // Only local values are used, so it also works in a popup that is scaled to nothing.
  float top = item.Rect->GetRect().Max().y;
  for (const SceneObject* at = &item.Rect->Owner(); at && at != &Viewport().Owner(); at = at->Parent()) {
    top += at->GetTransform().LocalPosition().y;
  }
  return top;
}

void PooledScrollRect::Fill(float comingMove) {
  if (!IsReady()) return;
  const float reach = Viewport().Size().y;
  for (const ChildPosition end : {ChildPosition::Last, ChildPosition::First}) {
    const float margin = std::min(std::max(end == ChildPosition::Last ? comingMove : -comingMove, 0.0f), reach);
    while (CanAddChildAt(end, margin) && AddChild(end, GetNextIndex(end))) {
    }
  }
}

void PooledScrollRect::RemoveHiddenItems() {
  for (const ChildPosition end : {ChildPosition::First, ChildPosition::Last}) {
    while (IsReady() && CanRemoveChildAt(end)) RemoveChild(end);
  }
}

int PooledScrollRect::GetNextIndex(ChildPosition position) const {
  if (virtualItems_.empty()) return 0;
  return position == ChildPosition::Last ? virtualItems_.back().Index + 1 : virtualItems_.front().Index - 1;
}

bool PooledScrollRect::CanAddChildAt(ChildPosition position, float margin) const {
  if (virtualItems_.size() >= MAX_LIVE_ITEMS) return false;
  const Rect view = Viewport().GetRect();
  const int index = GetNextIndex(position);
  if (position == ChildPosition::First) {
    return !virtualItems_.empty() && index >= 0 && TopOf(virtualItems_.front()) < view.Max().y + margin;
  }
  if (maxIndex_ && index >= *maxIndex_) return false;
  return virtualItems_.empty() || BottomOf(virtualItems_.back()) > view.y - margin;
}

bool PooledScrollRect::CanRemoveChildAt(ChildPosition position) const {
  if (virtualItems_.size() < 2) return false;
  // Beyond an end of the list, the items that are out of view are about to spring back.
  const Rect view = Viewport().GetRect();
  if (position == ChildPosition::First) {
    return NormalizedPosition(VERTICAL) > 0 && TopOf(virtualItems_[1]) > view.Max().y + REMOVAL_MARGIN;
  }
  return NormalizedPosition(VERTICAL) < 1 && BottomOf(virtualItems_.end()[-2]) < view.y - REMOVAL_MARGIN;
}

bool PooledScrollRect::AddChild(ChildPosition position, int index) {
  Ref<SceneObject> offered;
  for (; !offered && !pool_.empty(); pool_.pop_back()) offered = pool_.back();
  const Ref<SceneObject> object = CreateItemCallback(index, offered);
  if (!object) {
    if (position == ChildPosition::Last) maxIndex_ = index;
    if (offered) Recycle({&GetRectTransform(*offered), index});
    return false;
  }

  object->SetParent(&Content()->Owner());
  object->SetActive(true);
  const VirtualListItem item{&GetRectTransform(*object), index};
  if (position == ChildPosition::Last || virtualItems_.empty()) {
    object->SetAsLastSibling();
    virtualItems_.push_back(item);
    RebuildLayout(*Content());
  } else {
    object->SetSiblingIndex(0);
    virtualItems_.push_front(item);
    LayOutAround(virtualItems_[1]);
  }
  return true;
}

void PooledScrollRect::RemoveChild(ChildPosition position) {
  const VirtualListItem item = position == ChildPosition::First ? virtualItems_.front() : virtualItems_.back();
  position == ChildPosition::First ? virtualItems_.pop_front() : virtualItems_.pop_back();
  Recycle(item);
  if (!virtualItems_.empty()) LayOutAround(virtualItems_.front());
}

void PooledScrollRect::Recycle(const VirtualListItem& item) {
  if (!item.Rect) return;
  pool_.emplace_back(&item.Rect->Owner());
  item.Rect->Owner().SetActive(false);
}

// The scroll view follows a finger step by step, so a drag goes on undisturbed when the content is moved.
void PooledScrollRect::LayOutAround(const VirtualListItem& item) {
  const float top = TopOf(item);
  RebuildLayout(*Content());
  MoveContentUp(top - TopOf(item));
}

void PooledScrollRect::MoveContentUp(float distance) {
  SetContentAnchoredPosition(Content()->AnchoredPosition() + Vector2(0, distance));
}

}  // namespace game
