// Shows a whole number on a label, and counts up or down to each new one. The first is shown at once.
//
//     CountingNumber: {label: Amount, duration: 0.6}    # without a label, that of its own object
#pragma once

#include <cstdint>
#include <optional>

#include "client/toolkit/object_display.h"

namespace game {

class Label;

class CountingNumber final : public BaseObjectDisplay<int64_t> {
 public:
  void Describe(Fields& fields) override;
  /// Shows its datum now.
  void SkipToEnd();

 private:
  void OnDataChanged() override;
  void OnDisabled() override;
  void Show(int64_t number);

  Ref<Label> label_;
  float duration_ = 0.6f;
  std::optional<int64_t> shown_;
  int64_t target_ = 0;
  RoutineHandle counting_;
};

}  // namespace game
