// Shows a gain or a loss on the `Label` of its object, with a prefix and a gradient for each sign.
//
//     GainText:
//       positiveGain: {prefix: "+", gradient: styles/gradients/green.yaml}
//       noGain: {prefix: "±"}
//       negativeGain: {gradient: styles/gradients/red.yaml}    # the number brings its own minus sign
#pragma once

#include <string>

#include "client/toolkit/object_display.h"

namespace game {

class TextGradient;

struct GainTextSettings {
  void Describe(Fields& fields);

  Ref<TextGradient> Gradient;
  std::string Prefix;
};

class GainText final : public BaseObjectDisplay<int> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;

  GainTextSettings positiveGain_{nullptr, "+"};
  GainTextSettings noGain_{nullptr, "-+"};
  GainTextSettings negativeGain_;
};

}  // namespace game
