#include "client/toolkit/effects/ui_texture.h"

#include <cmath>
#include <utility>

#include "engine/assets/codecs.h"
#include "engine/canvas/rect_transform.h"
#include "engine/graphics/material.h"
#include "engine/graphics/screen.h"
#include "engine/graphics/screen_utils.h"

namespace game {

void UITexture::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields.Add("texture", texture_);
  fields.Add("uvRect", uvRect_);
  fields.Add("repeatTexture", repeatTexture_);
  fields.Add("uvMatch", uvMatch_);
  fields.Add("unitOfMeasure", unitOfMeasure_);
  fields.Add("physicalSize", physicalSize_);
}

void UITexture::OnCreated() { CurrentScreen().Resized.Subscribe<&UITexture::SetVerticesDirty>(this); }

void UITexture::SetTexture(Ref<Texture> texture) {
  if (std::exchange(texture_, texture) != texture) SetVerticesDirty();
}

void UITexture::SetUvRect(const Rect& rect) {
  if (std::exchange(uvRect_, rect) != rect) SetVerticesDirty();
}

void UITexture::SetRepeatTexture(bool repeats) {
  if (std::exchange(repeatTexture_, repeats) != repeats) SetVerticesDirty();
}

void UITexture::SetUVMatch(UVTileSizeMatch match) {
  if (std::exchange(uvMatch_, match) != match) SetVerticesDirty();
}

void UITexture::SetPhysicalSize(Vector2 size, PhysicalSizeUnitOfMeasure unit) {
  if (std::exchange(physicalSize_, size) != size) SetVerticesDirty();
  if (std::exchange(unitOfMeasure_, unit) != unit) SetVerticesDirty();
}

void UITexture::SetNativeSize() { SetFixedSize(glm::roundEven(TextureSize() * uvRect_.Size())); }

Texture* UITexture::MainTexture() const {
  return texture_ ? texture_.Get() : GetMaterial().Values().GetTexture(MAIN_TEXTURE).Get();
}

Vector2 UITexture::TextureSize() const { return MainTexture() ? Vector2(MainTexture()->Size()) : Vector2(1); }

Vector2 UITexture::CountTiles() const {
  const RectTransform& rect = GetRectTransform(*this);
  if (uvMatch_ == UVTileSizeMatch::MatchCanvasPixels) return rect.Size() / TextureSize();

  const Vector2 screen(ScreenUtils::Width(), ScreenUtils::Height());
  const Vector2 shareOfScreen = rect.Size() / rect.ParentRect().Size();
  if (uvMatch_ == UVTileSizeMatch::MatchScreenPixels) return shareOfScreen * glm::floor(screen / TextureSize());

  const bool isInInches = unitOfMeasure_ == PhysicalSizeUnitOfMeasure::Inch;
  return shareOfScreen * screen / (physicalSize_ * (isInInches ? ScreenUtils::Dpi() : ScreenUtils::Dpc()));
}

void UITexture::PopulateMesh(CanvasMesh& mesh) {
  const Vector2 min = repeatTexture_ ? Vector2(0) : uvRect_.Min();
  const Vector2 max = repeatTexture_ ? CountTiles() : uvRect_.Size();
  if (!std::isfinite(max.x + max.y)) return;
  mesh.AddRect(GetRectTransform(*this).GetRect(), ToColor32(GetColor()), Rect::FromMinMax(min, max));
}

}  // namespace game
