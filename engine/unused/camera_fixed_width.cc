#include "engine/unused/camera_fixed_width.h"

#include <algorithm>

#include "engine/assets/codecs.h"
#include "engine/graphics/screen.h"

namespace game {
namespace {

/// From 180 degrees on, which a very narrow window would reach, the picture would turn upside down.
constexpr float WIDEST_FIELD_OF_VIEW = 179;

}  // namespace

void CameraFixedWidth::Describe(Fields& fields) { fields.Add("defaultAspect", defaultAspect_); }

void CameraFixedWidth::OnFrame() {
  if (!renderCamera_) return;
  renderCamera_->SetFieldOfView(std::min(defaultAspect_ / CurrentScreen().Aspect(), WIDEST_FIELD_OF_VIEW));
}

}  // namespace game
