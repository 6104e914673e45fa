//     Slider:
//       min: 0
//       max: 1
//       value: 0
//       wholeNumbers: false
//       vertical: false
//       fill: Fill                 # reaches from the start of its parent to the value; a filled Image gets an amount
//       handle: Knob               # is anchored at the value, within its parent
//       onValueChanged: [Music.SetVolume]
//
// selectable.h has the other fields. A progress bar is `{fill: Fill, interactable: false, tints: false}`. Inside a
// button, its graphics need `raycastTarget: false`, or it keeps the click from the button.
#pragma once

#include "engine/assets/wired_event.h"
#include "engine/math/scalars.h"
#include "engine/widgets/selectable.h"

namespace game {

/// Inside a list it waits to see whether the finger scrolls. Elsewhere it follows the finger from the press on. With
/// only two values it is a switch, which a tap on its handle turns.
class Slider : public Selectable,
               public IInitializePotentialDragHandler,
               public IDragHandler,
               public IPointerClickHandler {
 public:
  void Describe(Fields& fields) override;
  void OnFieldsAnimated() override;

  float Value() const { return value_; }
  /// The value is clamped, and rounded if it takes whole numbers.
  void SetValue(float value);
  /// From 0 at the minimum to 1 at the maximum.
  float NormalizedValue() const;
  void SetNormalizedValue(float share) { SetValue(Lerp(min_, max_, share)); }

  // These three may change the value.

  float Min() const { return min_; }
  void SetMin(float min);
  float Max() const { return max_; }
  void SetMax(float max);
  void SetWholeNumbers(bool takesWholeNumbers);

  void OnInitializePotentialDrag(PointerEventData& event) override;
  void OnPointerDown(PointerEventData& event) override;
  void OnPointerClick(PointerEventData& event) override;
  bool WantsDrag(const PointerEventData& event) const override;
  void OnDrag(PointerEventData& event) override;

  WiredEvent<float> ValueChanged;

 protected:
  void OnCreated() override { OnFieldsAnimated(); }
  bool StaysPressedOutside() const override { return true; }

 private:
  Axis GetAxis() const { return isVertical_ ? VERTICAL : HORIZONTAL; }
  float Limit(float value) const;
  bool IsSwitch() const { return takesWholeNumbers_ && max_ - min_ == 1; }
  bool IsInsideDraggable() const;
  /// The normalised value at a point of the screen, not clamped.
  std::optional<float> ShareAt(Vector2 position) const;
  void Follow(const PointerEventData& event);
  void ShowValue();

  float min_ = 0;
  float max_ = 1;
  float value_ = 0;
  bool takesWholeNumbers_ = false;
  bool isVertical_ = false;
  Ref<RectTransform> fill_;
  Ref<RectTransform> handle_;

  float grabOffset_ = 0;               // from the finger to the handle's middle, as a share of the track
  std::optional<float> grabbedValue_;  // when the handle was pressed; none if the press was beside it
};

}  // namespace game
