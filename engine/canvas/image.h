#pragma once

#include "engine/canvas/graphic.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/sprite.h"

namespace game {

/// Shows a sprite, or without one a plain rectangle.
///
///     Image: {sprite: ui/panel.svg, borderScale: 0.8}
///     Image: {sprite: ui/icons/coin.svg, preserveAspect: true}
///     Image: {sprite: ui/bar_fill.svg, type: Filled, fillMethod: Vertical, fillOrigin: 1, fillAmount: 0.4}
class Image : public Graphic, public ILayoutElement {
 public:
  enum class Type {
    Simple,  // stretches the whole sprite
    Sliced,  // the sprite's border keeps its size; the default, and the same as `Simple` if there is no border
    Filled,  // like `Sliced`, but cut off at the fill amount
  };
  friend constexpr const char* EnumNames(Type) { return "Simple Sliced Filled"; }
  enum class FillMethod { Horizontal, Vertical };
  friend constexpr const char* EnumNames(FillMethod) { return "Horizontal Vertical"; }

  void Describe(Fields& fields) override;
  void OnFieldsAnimated() override { MarkChanged(); }

  const Ref<Sprite>& GetSprite() const { return sprite_; }
  void SetSprite(Ref<Sprite> sprite);
  Type GetType() const { return type_; }
  void SetType(Type type) { Change(type_, type); }
  /// How large the sprite's border is drawn. It shrinks further where the rectangle is too small for it.
  void SetBorderScale(float scale) { Change(borderScale_, scale); }
  /// Whether it is fitted into its rectangle, around the pivot, instead of stretched. Not for sliced borders.
  void SetPreserveAspect(bool preserves) { Change(preservesAspect_, preserves); }

  void SetFillMethod(FillMethod method) { Change(fillMethod_, method); }
  /// 0 fills from the left or the bottom, and 1 from the right or the top.
  int FillOrigin() const { return fillOrigin_; }
  void SetFillOrigin(int origin) { Change(fillOrigin_, origin); }
  float FillAmount() const { return fillAmount_; }
  /// Clamped to 0..1. NaN is 0.
  void SetFillAmount(float amount);

  /// The sprite's native size, or only that of its border if that is sliced. 0 without a sprite.
  Vector2 PreferredSize() const;
  LayoutSizes GetLayoutSizes(Axis axis) override { return {0, PreferredSize()[axis]}; }
  void SetNativeSize() override;
  Texture* MainTexture() const override { return sprite_.Get(); }

 protected:
  void PopulateMesh(CanvasMesh& mesh) override;
  void OnEnabled() override;

 private:
  template <class T>
  void Change(T& field, T value) {
    if (field == value) return;
    field = value;
    MarkChanged();
  }
  /// Marks the mesh, and the layout if it asks for another size.
  void MarkChanged();
  bool IsSliced() const { return sprite_ && type_ != Type::Simple && sprite_->Border() != SpriteBorder(); }
  Rect GetDrawnRect() const;

  Ref<Sprite> sprite_;
  Type type_ = Type::Sliced;
  float borderScale_ = 1;
  bool preservesAspect_ = false;
  FillMethod fillMethod_ = FillMethod::Horizontal;
  int fillOrigin_ = 0;
  float fillAmount_ = 1;
  bool isMeshOfSprite_ = false;
  Vector2 knownPreferredSize_{0};  // the one that the layout was last marked for
};

}  // namespace game
