//     /List:
//       RectTransform: {size: [400, 300]}
//       Image: {sprite: ui/panel.svg}          # something has to catch the fingers between the items
//       RectMask: {}
//       ScrollView: {content: Items}
//       /Items:
//         RectTransform: {anchors: TopEdge}
//
// The other fields, with their defaults:
//
//       viewport: ~                # an object above the content; otherwise its own
//       horizontal: false
//       vertical: true
//       inertia: true
//       elastic: true              # it can be pulled beyond its ends, and springs back
//       wheelStep: 60              # in the viewport's units for each notch
//       horizontalBar: ~
//       verticalBar: ~
//       barVisibility: AutoHide    # or Permanent; AutoHide deactivates a bar while the content fits
//       onValueChanged: []         # with the normalised position
#pragma once

#include <array>
#include <optional>

#include "engine/assets/wired_event.h"
#include "engine/widgets/scroll_axis.h"
#include "engine/widgets/scrollbar.h"

namespace game {

/// Moves its content within a viewport, by finger, wheel and bars, in unscaled time. Content that is smaller than the
/// viewport rests where its pivot says. While the component is disabled nothing moves, but its position can be set.
class ScrollView : public SceneComponent,
                   public IInitializePotentialDragHandler,
                   public IBeginDragHandler,
                   public IDragHandler,
                   public IEndDragHandler,
                   public IScrollHandler {
 public:
  enum class BarVisibility { Permanent, AutoHide };
  friend constexpr const char* EnumNames(BarVisibility) { return "Permanent AutoHide"; }

  void Describe(Fields& fields) override;

  /// Null if it has none.
  RectTransform* Content() const { return content_.Get(); }
  /// It has to be somewhere below the viewport.
  void SetContent(RectTransform* content);
  RectTransform& Viewport() const { return viewport_ ? *viewport_ : GetRectTransform(*this); }

  bool Scrolls(Axis axis) const { return scrolls_[axis]; }
  /// Null if it has none.
  Scrollbar* Bar(Axis axis) const { return bars_[axis].Get(); }
  BarVisibility GetBarVisibility() const { return barVisibility_; }

  /// 0 at the left or bottom end and 1 at the other. It is outside that range while the content is beyond an end.
  float NormalizedPosition(Axis axis) const;
  Vector2 NormalizedPosition() const { return {NormalizedPosition(HORIZONTAL), NormalizedPosition(VERTICAL)}; }
  /// Runs the layouts that are due first. A new position stops the movement along that axis.
  void SetNormalizedPosition(Axis axis, float position);
  void SetNormalizedPosition(Vector2 position);

  /// Of the content, in the viewport's units a second.
  Vector2 Velocity() const { return -speed_; }
  void StopMovement() { speed_ = Vector2(0); }
  bool IsDragging() const { return draggingPointer_.has_value(); }
  /// Whether it is dragged or flung, so that a touch wouldn't press what is under it.
  bool IsMoving() const;

  // A class that overrides any of the following calls it too. It may end a drag with a new event, and begin it
  // again with the finger's id and present position.

  void OnInitializePotentialDrag(PointerEventData& event) override;
  bool WantsDrag(const PointerEventData& event) const override;
  /// A second finger is ignored.
  void OnBeginDrag(PointerEventData& event) override;
  void OnDrag(PointerEventData& event) override;
  void OnEndDrag(PointerEventData& event) override;
  void OnScroll(PointerEventData& event) override;

  /// With the normalised position, after the content has moved or a size has changed.
  WiredEvent<Vector2> ValueChanged;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  /// Moves the content unless a finger does.
  void OnLateFrame() override;
  /// All its own movements go through here.
  virtual void SetContentAnchoredPosition(Vector2 position) { content_->SetAnchoredPosition(position); }
  /// Brings the bars up to date and raises `ValueChanged`, if anything has changed. It runs after each layout.
  void Refresh();

 private:
  using Axes = std::array<ScrollAxis, 2>;
  struct Geometry {
    Axes Along;
    /// The viewport's units in one of the content's anchored position.
    Vector2 Scale{1};
  };

  /// None without content below the viewport.
  std::optional<Geometry> Measure() const;
  /// Lets `change(axis, scrollAxis)` set the offset of each axis, and moves the content there.
  template <class Change>
  void Move(const Change& change);
  void OnBarMoved(Axis axis, float value);
  void ShowBar(Axis axis, const ScrollAxis& along);

  Ref<RectTransform> content_;
  Ref<RectTransform> viewport_;
  std::array<bool, 2> scrolls_{false, true};
  bool hasInertia_ = true;
  bool isElastic_ = true;
  float wheelStep_ = 60;
  std::array<Ref<Scrollbar>, 2> bars_;
  BarVisibility barVisibility_ = BarVisibility::AutoHide;

  Vector2 speed_{0};  // of the offsets, which run against the content
  std::optional<int> draggingPointer_;
  std::optional<Vector2> fingerPosition_;  // in the viewport
  std::optional<Axes> shown_;
  bool isShowingBars_ = false;
};

}  // namespace game
