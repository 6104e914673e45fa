#include "engine/canvas/raw_image.h"

#include <utility>

#include "engine/assets/codecs.h"

namespace game {

void RawImage::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields.Add("texture", texture_);
  fields.Add("uvRect", uvRect_);
}

void RawImage::SetTexture(Ref<Texture> texture) {
  // A destroyed texture equals none, but its draw call is still there.
  if (texture && texture == texture_) return;
  texture_ = std::move(texture);
  SetMaterialDirty();
}

void RawImage::SetNativeSize() {
  if (texture_) SetFixedSize(glm::roundEven(Vector2(texture_->Size()) * glm::abs(uvRect_.Size())));
}

void RawImage::PopulateMesh(CanvasMesh& mesh) {
  mesh.AddRect(GetRectTransform(*this).GetRect(), ToColor32(GetColor()), uvRect_);
}

}  // namespace game
