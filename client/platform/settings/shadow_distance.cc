#include "client/platform/settings/shadow_distance.h"

#include <cmath>

#include "engine/assets/codecs.h"
#include "engine/models/live_shadows.h"

namespace game {

void ShadowDistance::Describe(Fields& fields) {
  fields.Add("shadowDistance", shadowDistance_);
  fields.Add("ResetShadowQuality", &ShadowDistance::ResetShadowQuality);
}

void ShadowDistance::OnEnabled() {
  float& distance = ShadowQuality::Current().Distance;
  if (std::abs(distance - shadowDistance_) > 1e-4f) previousDistance_ = distance;
  distance = shadowDistance_;
}

void ShadowDistance::ResetShadowQuality() {
  if (previousDistance_ > 0) ShadowQuality::Current().Distance = previousDistance_;
}

}  // namespace game
