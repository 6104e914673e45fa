#include "client/menus/main_menu/smooth_edges.h"

#include "engine/core/clock.h"
#include "engine/graphics/screen.h"
#include "engine/models/model_quality.h"

namespace game {
namespace {

/// In seconds: clearly longer than a frame at 30 a second.
constexpr float SLOW_FRAME = 0.04f;
/// Loading makes a few slow frames on any device.
constexpr int MAX_SLOW_FRAMES = 20;

}  // namespace

void SmoothEdges::OnFrame() {
  CurrentScreen().SetSamples(ModelQuality::Current().AllowsFineDetail ? SAMPLES : 1);
  slowFrames_ = Time().UnscaledDeltaTime() > SLOW_FRAME ? slowFrames_ + 1 : 0;
  if (slowFrames_ > MAX_SLOW_FRAMES) SetEnabled(false);
}

void SmoothEdges::OnDisabled() { CurrentScreen().SetSamples(1); }

}  // namespace game
