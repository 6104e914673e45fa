#pragma once

#include "engine/widgets/scroll_view.h"

//     ScrollRectSmoothPositionSetter: {autoScrollSpeed: 6, autoScrollInterruptable: true}      # beside a ScrollView

namespace game {

/// Glides the scroll view beside it to a child of its content, and holds it there until the player scrolls.
class ScrollRectSmoothPositionSetter final : public SceneComponent, public IBeginDragHandler, public IScrollHandler {
 public:
  void Describe(Fields& fields) override;

  int NumberOfItems() const;
  /// The normalised position that has the child's left or bottom edge at that of the viewport, as far as the content
  /// reaches. Throws std::out_of_range.
  float GetPositionForItem(int itemIndex) const;
  /// Runs the layouts that are due first.
  void SetPositionToItem(int itemIndex, bool instant);

  void OnBeginDrag(PointerEventData&) override { Interrupt(); }
  void OnScroll(PointerEventData&) override { Interrupt(); }

 private:
  void OnFrame() override;

  ScrollView& View() const { return *GetComponent<ScrollView>(); }
  Axis GetAxis() const { return View().Scrolls(HORIZONTAL) ? HORIZONTAL : VERTICAL; }
  void Interrupt();

  float autoScrollSpeed_ = 6;
  bool autoScrollInterruptable_ = true;
  float targetScrollPosition_ = 0;
  bool isAutoScrolling_ = false;
};

}  // namespace game
