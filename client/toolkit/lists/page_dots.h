#pragma once

#include "engine/scene/scene_component.h"

//     HorizontalLayoutGroup: {alignment: Center, spacing: 8}
//     PageDots: {dotTemplate: dot.yaml}      # a dot has an `IAnimatedProperty`, as on a carousel

namespace game {

/// Keeps one child for each page of the paginator above it, if that has several. Each gets its distance from the scroll
/// position in pages, up to 1.
class PageDots final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnLateFrame() override;

  Ref<SceneObject> dotTemplate_;
  float shownPage_ = 0;
};

}  // namespace game
