//     Scrollbar:
//       handle: Handle             # is anchored to a stretch of its parent
//       vertical: true
//       value: 0                   # 0 is left or bottom
//       size: 0.2                  # the handle's share of the track
//       onValueChanged: [...]
//
// A `ScrollView` sets the value and the size of its bars. selectable.h has the other fields.
#pragma once

#include "engine/assets/wired_event.h"
#include "engine/widgets/selectable.h"

namespace game {

/// A press beside the handle brings the handle under the finger.
class Scrollbar : public Selectable, public IInitializePotentialDragHandler, public IDragHandler {
 public:
  void Describe(Fields& fields) override;
  void OnFieldsAnimated() override;

  float Value() const { return value_; }
  /// Clamped to 0..1.
  void SetValue(float value);
  float Size() const { return size_; }
  /// Clamped to 0..1. The handle is never drawn so short that it couldn't be taken.
  void SetSize(float size);

  void OnInitializePotentialDrag(PointerEventData& event) override;
  void OnPointerDown(PointerEventData& event) override;
  void OnDrag(PointerEventData& event) override;

  WiredEvent<float> ValueChanged;

 protected:
  void OnCreated() override { ShowValue(); }
  void OnRectChanged() override { ShowValue(); }
  bool StaysPressedOutside() const override { return true; }

 private:
  Axis GetAxis() const { return isVertical_ ? VERTICAL : HORIZONTAL; }
  float HandleShare() const;
  float HandleStart() const { return value_ * (1 - HandleShare()); }
  /// None unless that finger is moving it.
  std::optional<float> ShareUnder(const PointerEventData& event) const;
  void ShowValue();

  Ref<RectTransform> handle_;
  bool isVertical_ = true;
  float value_ = 0;
  float size_ = 0.2f;

  float grabOffset_ = 0;  // from the handle's start to the finger, as a share of the track
};

}  // namespace game
