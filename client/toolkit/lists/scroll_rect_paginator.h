#pragma once

#include <optional>

#include "engine/widgets/scroll_view.h"

//     ScrollView: {content: Items, horizontal: true, vertical: false}
//     ScrollRectPaginator:                 # kit/pager.yaml is a finished one; these are the defaults
//       pageWidth: 0                       # its own width
//       scrollSpeed: 6
//       isScrollable: true                 # the content follows the finger, and half a page's width turns a page
//       isSwipeable: true                  # a drag that is over within `swipeTime` seconds turns a page
//       swipeTime: 0.2
//       pageChanged: []
//       hasNextChanged: []
//       hasPreviousChanged: []
//
// Buttons call `{SetNextPage: false}` and `{SetPreviousPage: false}`.

namespace game {

/// Makes the horizontal scroll view beside it rest on whole pages.
class ScrollRectPaginator final : public SceneComponent,
                                  public IBeginDragHandler,
                                  public IDragHandler,
                                  public IEndDragHandler {
 public:
  void Describe(Fields& fields) override;

  float PageWidth() const;
  int NumberOfPages() const;
  /// The one that it rests on or glides to.
  int CurrentPage() const { return currentPage_; }
  bool HasNextPage() const { return currentPage_ < NumberOfPages() - 1; }
  bool HasPreviousPage() const { return currentPage_ > 0; }
  /// As a normalised position of the scroll view.
  float GetPositionForPage(int page) const;
  bool IsAtTargetPosition() const;

  /// The index is clamped. An instant change doesn't raise `PageChanged`.
  void SetPage(int index, bool instant);
  void SetNextPage(bool instant) { SetPage(currentPage_ + 1, instant); }
  void SetPreviousPage(bool instant) { SetPage(currentPage_ - 1, instant); }

  /// Counts the pages again, as of the last layout. That also happens after every layout.
  void CheckContentChanges();
  /// Does now what it does in every frame.
  void ForceUpdate();

  bool WantsDrag(const PointerEventData& event) const override;
  void OnBeginDrag(PointerEventData& event) override;
  void OnDrag(PointerEventData& event) override;
  void OnEndDrag(PointerEventData& event) override;

  WiredEvent<int> PageChanged;
  WiredEvent<bool> HasNextChanged;
  WiredEvent<bool> HasPreviousChanged;

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override { ForceUpdate(); }

  ScrollView& View() const { return *GetComponent<ScrollView>(); }
  float ContentSize() const;
  float PixelsPerPage() const;
  void MoveToCurrentPage(float speed);
  void ReportNeighbours();

  float scrollSpeed_ = 6;
  float pageWidth_ = 0;
  bool isScrollable_ = true;
  bool isSwipeable_ = true;
  float swipeTime_ = 0.2f;

  int currentPage_ = 0;
  int previousNumberOfPages_ = 0;
  std::optional<bool> reportedHasNext_;
  std::optional<bool> reportedHasPrevious_;
  std::optional<int> dragPointerId_;
  float pointerDownX_ = 0;  // moves by a page whenever the drag has turned one
  double pointerDownTime_ = 0;
};

}  // namespace game
