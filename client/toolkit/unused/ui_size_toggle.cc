#include "client/toolkit/unused/ui_size_toggle.h"

#include "engine/assets/codecs.h"
#include "engine/canvas/rect_transform.h"
#include "engine/scene/scene_object.h"

namespace game {

void UISizeToggle::Describe(Fields& fields) {
  fields.Add("largeObject", largeObject_);
  fields.Add("smallObject", smallObject_);
  fields.Add("minSize", minSize_);
}

Routine UISizeToggle::DecideAfterLayout() {
  co_await EndOfFrame();
  const Vector2 size = GetComponent<RectTransform>()->Size();
  const bool isSmall = size.x < minSize_.x || size.y < minSize_.y;
  smallObject_->SetActive(isSmall);
  largeObject_->SetActive(!isSmall);
  SetEnabled(false);
}

}  // namespace game
