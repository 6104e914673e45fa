// Components that set the size of their own object.
#pragma once

#include "engine/canvas/layout.h"

namespace game {

/// Gives its object the size that the object's other components ask for.
///
///     ContentSizeFitter: {height: Preferred}
class ContentSizeFitter final : public LayoutComponent, public ILayoutController {
 public:
  enum class Fit { None, Min, Preferred };
  friend constexpr const char* EnumNames(Fit) { return "None Min Preferred"; }

  void Describe(Fields& fields) override;

  void Arrange(Axis axis) override;
  bool ArrangesChildren() const override { return false; }

 private:
  Fit fits_[2] = {};
};

/// Keeps the ratio of its object's width to its height.
class AspectRatioFitter final : public LayoutComponent, public ILayoutController {
 public:
  enum class Mode { FitInParent, EnvelopeParent, WidthControlsHeight, HeightControlsWidth };
  friend constexpr const char* EnumNames(Mode) {
    return "FitInParent EnvelopeParent WidthControlsHeight HeightControlsWidth";
  }

  void Describe(Fields& fields) override;

  float AspectRatio() const { return aspectRatio_; }
  void SetAspectRatio(float ratio) { Change(aspectRatio_, ratio); }
  void SetMode(Mode mode) { Change(mode_, mode); }

  void Arrange(Axis axis) override;
  bool ArrangesChildren() const override { return false; }

 private:
  Mode mode_ = Mode::FitInParent;
  float aspectRatio_ = 1;
};

}  // namespace game
