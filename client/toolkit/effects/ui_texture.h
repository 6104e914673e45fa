#pragma once

#include "engine/canvas/graphic.h"
#include "engine/graphics/texture.h"

//     UITexture: {texture: stripes.svg, repeatTexture: true}       # the sprite needs data-repeats="true"
//     UITexture: {texture: stripes.svg, repeatTexture: true, uvMatch: PhysicalSize, physicalSize: 2,
//                 unitOfMeasure: Centimetre}
//     UITexture: {texture: map.svg, uvRect: [0, 0, 0.5, 1]}

namespace game {

/// Draws a texture over its rectangle, stretched or in tiles of a fixed size. Tiles that are measured on the screen
/// assume that its parent covers the screen.
class UITexture final : public Graphic {
 public:
  enum class UVTileSizeMatch { MatchCanvasPixels, MatchScreenPixels, PhysicalSize };
  friend constexpr const char* EnumNames(UVTileSizeMatch) { return "MatchCanvasPixels MatchScreenPixels PhysicalSize"; }
  enum class PhysicalSizeUnitOfMeasure { Inch, Centimetre };
  friend constexpr const char* EnumNames(PhysicalSizeUnitOfMeasure) { return "Inch Centimetre"; }

  void Describe(Fields& fields) override;

  void SetTexture(Ref<Texture> texture);
  /// Unlike in a `RawImage`, its width and height are the upper texture coordinates themselves.
  void SetUvRect(const Rect& rect);
  void SetRepeatTexture(bool repeats);
  void SetUVMatch(UVTileSizeMatch match);
  void SetPhysicalSize(Vector2 size, PhysicalSizeUnitOfMeasure unit);

  void SetNativeSize() override;
  Texture* MainTexture() const override;

 private:
  void OnCreated() override;
  void PopulateMesh(CanvasMesh& mesh) override;

  Vector2 TextureSize() const;
  Vector2 CountTiles() const;

  Ref<Texture> texture_;
  Rect uvRect_{0, 0, 1, 1};
  bool repeatTexture_ = false;
  UVTileSizeMatch uvMatch_ = UVTileSizeMatch::MatchCanvasPixels;
  PhysicalSizeUnitOfMeasure unitOfMeasure_ = PhysicalSizeUnitOfMeasure::Inch;
  Vector2 physicalSize_{0};
};

}  // namespace game
