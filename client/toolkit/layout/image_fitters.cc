#include "client/toolkit/layout/image_fitters.h"

#include "engine/canvas/fitters.h"
#include "engine/canvas/image.h"

namespace game {

void ImageAspectRatioFitter::UpdateAspectRatio() {
  const Ref<Sprite>& sprite = GetComponent<Image>()->GetSprite();
  if (!sprite || sprite == lastSprite_) return;
  lastSprite_ = sprite;
  GetComponent<AspectRatioFitter>()->SetAspectRatio(sprite->Aspect());
}

}  // namespace game
