#pragma once

#include <vector>

#include "engine/canvas/image.h"

//     MultiImageFill: {images: [Left, Middle, Right], fillMethod: Horizontal, fillOrigin: Left, fillAmount: 0.6}

namespace game {

/// Fills sibling images as if they were one bar, whatever their sizes and gaps. It measures them when it is enabled and
/// when one of its values changes.
class MultiImageFill final : public SceneComponent {
 public:
  using FillMethodType = Image::FillMethod;
  /// `Left` and `Bottom` mean the low end of either axis, and the others the high end.
  enum class FillOriginType { Left, Right, Bottom, Top };
  friend constexpr const char* EnumNames(FillOriginType) { return "Left Right Bottom Top"; }

  void Describe(Fields& fields) override;
  void OnFieldsAnimated() override { UpdateVisuals(); }

  FillMethodType FillMethod() const { return fillMethod_; }
  void SetFillMethod(FillMethodType method);
  FillOriginType FillOrigin() const { return fillOrigin_; }
  void SetFillOrigin(FillOriginType origin);
  float FillAmount() const { return fillAmount_; }
  /// Clamped to 0..1.
  void SetFillAmount(float amount);

  void UpdateVisuals();

 private:
  void OnEnabled() override { UpdateVisuals(); }

  std::vector<Ref<Image>> images_;
  FillMethodType fillMethod_ = FillMethodType::Horizontal;
  FillOriginType fillOrigin_ = FillOriginType::Left;
  float fillAmount_ = 1;
};

}  // namespace game
