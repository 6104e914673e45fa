#include "client/menus/main_menu/smooth_edges.h"

#include <algorithm>

#include "engine/app/app.h"
#include "engine/core/clock.h"
#include "engine/graphics/screen.h"
#include "engine/models/model_quality.h"

namespace game {
namespace {

/// In seconds: clearly longer than a frame at 30 a second.
constexpr float SLOW_FRAME = 0.04f;
/// Loading makes a few slow frames on any device.
constexpr int MAX_SLOW_FRAMES = 20;

/// Few frames are no sign of a slow device if the window is minimised, or if the player wants no more.
bool IsFrameSlow() {
  const int wantedRate = CurrentScreen().TargetFrameRate();
  const float limit = wantedRate > 0 ? std::max(SLOW_FRAME, 1.3f / static_cast<float>(wantedRate)) : SLOW_FRAME;
  return App::Current().HasFocus() && Time().UnscaledDeltaTime() > limit;
}

}  // namespace

void SmoothEdges::OnFrame() {
  CurrentScreen().SetSamples(ModelQuality::Current().AllowsFineDetail ? SAMPLES : 1);
  slowFrames_ = IsFrameSlow() ? slowFrames_ + 1 : 0;
  if (slowFrames_ > MAX_SLOW_FRAMES) SetEnabled(false);
}

void SmoothEdges::OnDisabled() { CurrentScreen().SetSamples(1); }

}  // namespace game
