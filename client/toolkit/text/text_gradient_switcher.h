// Switches a label between gradients, from code or from a clip that animates `animatedGradientIndex`.
//
//     TextGradientSwitcher:
//       textGradients: [styles/gradients/gold.yaml, styles/gradients/red.yaml]
//       text: Title                      # otherwise the label of its own object
//       animatedIndexEnabled: false      # true by default
#pragma once

#include <vector>

#include "engine/scene/scene_component.h"

namespace game {

class Label;
class TextGradient;

class TextGradientSwitcher final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;
  void OnFieldsAnimated() override;

  int GradientIndex() const { return gradientIndex_; }
  /// An index without a gradient is logged, and changes nothing.
  void SetGradientIndex(int index);

 private:
  void OnCreated() override;
  void ShowGradient(int index);

  std::vector<Ref<TextGradient>> textGradients_;
  bool animatedIndexEnabled_ = true;
  float animatedGradientIndex_ = 0;
  int gradientIndex_ = 0;
  Ref<Label> text_;
};

}  // namespace game
