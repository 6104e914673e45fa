#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/canvas/sprite.h"
#include "engine/graphics/material.h"

//     /Bar:
//       RectTransform: {pivot: [0.5, 0], size: [600, 300]}
//       MaskedTabs: {tabShapeMask: ui/plate.svg, tabSize: [200, 60], useShapeMaskHeight: false, tabColor: "#FFFFFF"}
//       /Picture: {RectTransform: {anchors: Bottom, size: [600, 360]}, Image: {sprite: parchment.svg}}
//     /Armies:
//       HorizontalLayoutGroupWithEvents: {}
//       ArmySelector: {elementTemplate: army_tab.yaml}
//       ObjectSelectorTabMask: {maskedTabs: Bar}

namespace game {

/// Puts a tab-shaped window on top of the bar, through which a copy of the bar's picture is seen. The window slides
/// sideways, and the copy stays still. The picture is the first image below its object. kit/tabs.yaml has plain tabs.
class MaskedTabs final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  /// The position is in the world, and its height is ignored.
  void SetMaskPosition(Vector3 newPosition);

 private:
  void OnCreated() override;
  void OnRectChanged() override { UpdateTabImageSize(); }

  void MakeWindow();
  /// Stands the window on the bar, and lays the copy exactly over the picture.
  void UpdateTabImageSize();

  Vector2 tabSize_{400, 60};
  Ref<Sprite> tabShapeMask_;
  Color tabColor_ = WHITE;
  Ref<Material> tabMaterial_;
  bool useShapeMaskHeight_ = true;

  Ref<RectTransform> imageRect_;
  Ref<RectTransform> tabMasker_;
  Ref<RectTransform> tabGraphics_;
};

/// Keeps the window of a `MaskedTabs` at the selected element of the selector beside it.
class ObjectSelectorTabMask final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  void UpdateTab();

 private:
  void OnCreated() override;

  Ref<MaskedTabs> maskedTabs_;
};

}  // namespace game
