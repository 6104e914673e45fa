#include "engine/unused/camera_depth_matcher.h"

#include "engine/assets/codecs.h"

namespace game {

void CameraDepthMatcher::Describe(Fields& fields) {
  fields.Add("referenceCamera", referenceCamera_);
  fields.Add("depthOffset", depthOffset_);
}

void CameraDepthMatcher::OnLateFrame() {
  if (ownCamera_ && referenceCamera_) ownCamera_->SetDepth(referenceCamera_->Depth() + depthOffset_);
}

}  // namespace game
