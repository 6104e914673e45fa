#include "client/menus/boot/scene_helpers.h"

#include <algorithm>

#include "client/flow/flow_starter.h"
#include "client/flow/ui_screen.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/canvas_group.h"

namespace game {

void LoadScene::Describe(Fields& fields) { fields.Add("Scene", scene_); }

void LoadScene::OnStart() { CurrentScene().LoadScene(scene_); }

void Splash::Describe(Fields& fields) { fields.Add("flow", flow_); }

Routine Splash::WaitAndFade() {
  while (!IsFirstScreenShown()) co_await NextFrame();
  constexpr double FADE_SECONDS = 0.3;
  const Ref<CanvasGroup> group = GetComponent<CanvasGroup>();
  for (double left = FADE_SECONDS; left > 0; left -= Time().UnscaledDeltaTime()) {
    group->SetAlpha(static_cast<float>(left / FADE_SECONDS));
    co_await NextFrame();
  }
  Owner().Destroy();
}

bool Splash::IsFirstScreenShown() const {
  const FlowRuntime* runtime = flow_->Runtime();
  if (!runtime || runtime->Layers().empty()) return false;
  return std::ranges::any_of(CurrentScene().FindComponents<UIScreen>(), [&](const Ref<UIScreen>& screen) {
    return screen->GetEventChannel() == runtime->Layers().back()->GetEventChannel();
  });
}

}  // namespace game
