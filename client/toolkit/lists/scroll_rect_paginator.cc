/*
 * Turns drags, swipes and calls into a current page index, and glides the scroll view to that
 * page. OnFrame runs ForceUpdate, which recounts the pages and then moves the view one step,
 * unless a drag is under way. The drag handlers don't move the view themselves: they change the
 * index through SetPage, and the glide follows in later frames. The count depends on the content's
 * width, so it is also checked after each layout.
 */
#include "client/toolkit/lists/scroll_rect_paginator.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/toolkit/lists/scroll_glide.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/layout.h"
#include "engine/core/clock.h"
#include "engine/math/scalars.h"
#include "engine/widgets/tracks.h"

namespace game {

void ScrollRectPaginator::Describe(Fields& fields) {
  fields.Add("scrollSpeed", scrollSpeed_);
  fields.Add("pageWidth", pageWidth_);
  fields.Add("isScrollable", isScrollable_);
  fields.Add("isSwipeable", isSwipeable_);
  fields.Add("swipeTime", swipeTime_);
  fields.Add("pageChanged", PageChanged);
  fields.Add("hasNextChanged", HasNextChanged);
  fields.Add("hasPreviousChanged", HasPreviousChanged);
  fields.Add("SetNextPage", &ScrollRectPaginator::SetNextPage);
  fields.Add("SetPreviousPage", &ScrollRectPaginator::SetPreviousPage);
}

void ScrollRectPaginator::OnCreated() {
  View().SetEnabled(isScrollable_);
  ReportNeighbours();
}

void ScrollRectPaginator::OnEnabled() {
  CanvasUpdater::Current().PostLayout.Subscribe<&ScrollRectPaginator::CheckContentChanges>(this);
}

void ScrollRectPaginator::OnDisabled() {
  CanvasUpdater::Current().PostLayout.UnsubscribeAll(this);
  // An id left here would make OnBeginDrag refuse later drags, and keep ForceUpdate from gliding.
  dragPointerId_.reset();
}

float ScrollRectPaginator::PageWidth() const { return pageWidth_ > 0 ? pageWidth_ : GetRectTransform(*this).Size().x; }

float ScrollRectPaginator::ContentSize() const { return View().Content() ? View().Content()->Size().x : 0; }

// Drags are measured in pixels, but widths in canvas units: a page of 300 at a scale factor of 2
// is 600 pixels.
float ScrollRectPaginator::PixelsPerPage() const { return PageWidth() * FindCanvas(*this)->ScaleFactor(); }

int ScrollRectPaginator::NumberOfPages() const {
  return PageWidth() > 0 ? std::max(RoundToInt(ContentSize() / PageWidth()), 0) : 0;
}

float ScrollRectPaginator::GetPositionForPage(int page) const {
  const int pages = NumberOfPages();
  // The first page is at 0 and the last at 1, so of 4 pages, page 1 is at 1/3. With a single page
  // the divisor would be 0.
  return pages < 2 ? 0 : static_cast<float>(page) / static_cast<float>(pages - 1);
}

bool ScrollRectPaginator::IsAtTargetPosition() const {
  return std::abs(View().NormalizedPosition(HORIZONTAL) - GetPositionForPage(currentPage_)) * ContentSize() < 0.5f;
}

void ScrollRectPaginator::SetPage(int index, bool instant) {
  // The lower bound is applied last, so that a list without pages gives 0 rather than -1.
  index = std::max(std::min(index, NumberOfPages() - 1), 0);
  if (std::exchange(currentPage_, index) == index) return;
  if (instant) {
    MoveToCurrentPage(0);
  } else {
    PageChanged.Raise(index);
  }
  ReportNeighbours();
}

void ScrollRectPaginator::CheckContentChanges() {
  const int pages = NumberOfPages();
  if (std::exchange(previousNumberOfPages_, pages) == pages) return;
  if (currentPage_ < pages) {
    MoveToCurrentPage(0);
  } else {
    SetPage(pages - 1, false);
  }
  // Also needed when the index stays: at page 2, growing from 3 pages to 5 gives it a next one.
  ReportNeighbours();
}

void ScrollRectPaginator::ForceUpdate() {
  CheckContentChanges();
  // GlideTowards stops the view's own movement, and would pull against the finger during a drag.
  if (!dragPointerId_) MoveToCurrentPage(scrollSpeed_);
}

void ScrollRectPaginator::MoveToCurrentPage(float speed) {
  GlideTowards(View(), HORIZONTAL, GetPositionForPage(currentPage_), speed);
}

void ScrollRectPaginator::ReportNeighbours() {
  // The stored values start empty, which equals neither true nor false, so the first call raises
  // both events.
  if (const bool has = HasNextPage(); std::exchange(reportedHasNext_, has) != has) HasNextChanged.Raise(has);
  if (const bool has = HasPreviousPage(); std::exchange(reportedHasPrevious_, has) != has) {
    HasPreviousChanged.Raise(has);
  }
}

bool ScrollRectPaginator::WantsDrag(const PointerEventData& event) const { return GetDragAxis(event) == HORIZONTAL; }

void ScrollRectPaginator::OnBeginDrag(PointerEventData& event) {
  if (dragPointerId_ || !event.IsPrimary()) return;
  dragPointerId_ = event.PointerId;
  // From the press. A finger rolls back a little as it lifts, and a short swipe would seem to go the other way.
  pointerDownX_ = event.PressPosition.x;
  pointerDownTime_ = Time().RealTime();
}

void ScrollRectPaginator::OnDrag(PointerEventData& event) {
  if (dragPointerId_ != event.PointerId || !isScrollable_) return;
  const float leftwards = pointerDownX_ - event.Position.x;
  if (std::abs(leftwards) < PixelsPerPage()) return;
  // Keeps the rest of the way: with pages of 400 pixels, a press at 900 and the finger at 480, it
  // becomes 500, and 20 pixels count towards the next page.
  pointerDownX_ -= std::copysign(PixelsPerPage(), leftwards);
  pointerDownTime_ = -swipeTime_;  // it has turned its page, and must not turn one more as a swipe
  SetPage(currentPage_ + (leftwards < 0 ? -1 : 1), false);
}

void ScrollRectPaginator::OnEndDrag(PointerEventData& event) {
  const bool isFromCode = event.PointerId == PointerEventData::NO_POINTER;
  if (dragPointerId_ != event.PointerId && !isFromCode) return;
  dragPointerId_.reset();
  if (event.IsCancelled || isFromCode) return;

  const float leftwards = pointerDownX_ - event.Position.x;
  const bool isSwipe = isSwipeable_ && Time().RealTime() - pointerDownTime_ < swipeTime_;
  const bool isFarEnough = isScrollable_ && std::abs(leftwards) >= PixelsPerPage() / 2;
  if (isSwipe || isFarEnough) SetPage(currentPage_ + (leftwards < 0 ? -1 : 1), false);
}

}  // namespace game
