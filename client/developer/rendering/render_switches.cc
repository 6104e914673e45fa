#include "client/developer/rendering/render_switches.h"

#include <fmt/format.h>

#include <iterator>

#include "client/battle/scene/render_scale.h"
#include "client/developer/menu/debug_element_list.h"
#include "engine/app/app.h"
#include "engine/graphics/screen_utils.h"
#include "engine/input/input.h"

namespace game {
namespace {

constexpr int SAMPLES[] = {-1, 1, 2, 4, 8};

constexpr struct {
  float Scale;
  const char* Name;
} SCALES[] = {{-1, "Auto"}, {1, "1"}, {0.75f, "3/4"}, {2.f / 3, "2/3"}, {0.5f, "1/2"}, {1.f / 3, "1/3"}};
constexpr size_t AUTO_SCALE = 0;
constexpr size_t HALF_SCALE = 4;

constexpr int NATIVE = -1;
constexpr int DENSITIES[] = {NATIVE, 350, 300, 280, 260, 240, 220, 200, 180, 160, 140, 120};

DebugScreenRender& Wanted() { return App::Current().Global<DebugScreenRender>(); }

}  // namespace

void AddRenderSwitches(DebugElementList& elements) {
  elements.Add<DebugScreenRenderAntiAliasing>("DebugScreenRenderAntiAliasing");
  elements.Add<DebugScreenRenderDpi>("DebugScreenRenderDpi");
  elements.Add<DebugScreenRenderScaling>("DebugScreenRenderScaling");
}

std::string DebugScreenRenderAntiAliasing::ElementName() const {
  const int samples = Wanted().AntiAliasing;
  return "Antialiasing: " + (samples == -1 ? "auto" : samples == 1 ? "off" : std::to_string(samples));
}

void DebugScreenRenderAntiAliasing::Activate(SceneObject&) {
  curIndex_ = (curIndex_ + 1) % std::size(SAMPLES);
  Wanted().AntiAliasing = SAMPLES[curIndex_];
}

std::string DebugScreenRenderScaling::ElementName() const {
  return fmt::format("Render scaling: {}", SCALES[curScalingIndex_].Name);
}

bool DebugScreenRenderScaling::IsActivated() const { return Wanted().Scaling != 1; }

void DebugScreenRenderScaling::Activate(SceneObject&) { Choose((curScalingIndex_ + 1) % std::size(SCALES)); }

void DebugScreenRenderScaling::Update() {
  const Input& input = Input::Current();
  if (input.WasKeyPressed(Key::Digit1)) return Choose(AUTO_SCALE);
  if (input.WasKeyPressed(Key::Digit3)) Choose(HALF_SCALE);
}

void DebugScreenRenderScaling::Choose(size_t index) {
  curScalingIndex_ = index;
  Wanted().Scaling = SCALES[index].Scale;
}

std::string DebugScreenRenderDpi::ElementName() const {
  const int density = DENSITIES[curScalingIndex_];
  return "Render dpi: " + (density == NATIVE ? "Native" : std::to_string(density));
}

void DebugScreenRenderDpi::Activate(SceneObject&) {
  curScalingIndex_ = (curScalingIndex_ + 1) % std::size(DENSITIES);
  const int density = DENSITIES[curScalingIndex_];
  if (density == NATIVE) return ScreenUtils::SetResolution(ScreenUtils::OrigWidth(), ScreenUtils::OrigHeight());
  ScreenUtils::SetDpi(density);
}

}  // namespace game
