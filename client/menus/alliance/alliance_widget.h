#pragma once

#include <utility>

#include "engine/assets/codecs.h"
#include "engine/assets/wired_event.h"
#include "engine/scene/scene_component.h"

namespace game {

/// The base of what the player sets one property of an alliance with. Its screen gives it the first value, and reads
/// the last one.
///
///     onValueChanged: []      # with each value that the player chooses
template <class T>
class BaseAllianceWidget : public SceneComponent {
 public:
  void Describe(Fields& fields) override { fields.Add("onValueChanged", ValueChanged); }

  const T& GetValue() const { return value_; }
  void SetValue(T newValue) {
    value_ = std::move(newValue);
    UpdateWidgetValue();
  }

  WiredEvent<T> ValueChanged;

 protected:
  /// Shows `value_`.
  virtual void UpdateWidgetValue() = 0;
  /// To be called with what the player has chosen.
  virtual void OnValueChanged(T newValue) {
    value_ = std::move(newValue);
    ValueChanged.Raise(value_);
  }

  T value_{};
};

}  // namespace game
