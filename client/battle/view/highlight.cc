#include "client/battle/view/highlight.h"

#include <algorithm>

#include "client/battle/effects/fx_anim_events_manager.h"
#include "engine/core/timer.h"
#include "engine/models/model_renderer.h"
#include "engine/scene/hierarchy.h"

namespace game {

Color Highlight::GetHilightColor(Type type) {
  switch (type) {
    case Type::Hit:
      return {1, 0.1f, 0, 0.25f};
    case Type::Positive:
      return UnitColor::FriendlyUnitColor;
    case Type::Negative:
      return UnitColor::EnemyUnitColor;
    case Type::Info:
      return {0.3f, 0.7f, 1, 1};
  }
  return WHITE;
}

void Highlight::Activate(Type type, int prio) {
  if (!IsActiveAndEnabled() || (currentPrio_ >= 0 && prio < currentPrio_)) return;
  if (!renderers_) renderers_ = GetComponentsInChildren<ModelRenderer>(Inactive::Include);
  currentType_ = type;
  currentPrio_ = prio;
  StopAllRoutines();
  Start(Pulse());
}

void Highlight::SetHighlight(float frac) {
  if (!renderers_) return;
  Color color = GetHilightColor(currentType_);
  color.a = std::min(color.a, MAX_COVER) * frac;
  for (const Ref<ModelRenderer>& renderer : *renderers_) {
    if (renderer) renderer->SetFlash(color);
  }
}

void Highlight::OnDisabled() {
  // Deactivation stops the pulse, whose colour would otherwise stay for good.
  currentPrio_ = -1;
  SetHighlight(0);
}

Routine Highlight::Pulse() {
  SetHighlight(1);
  co_await RealSeconds(ACTIVE_TIME);
  currentPrio_ = -1;
  for (const Timer fade(FADE_OUT_TIME, true); !fade.Expired();) {
    SetHighlight(1 - static_cast<float>(fade.Progress()));
    co_await NextFrame();
  }
  SetHighlight(0);
}

void HighlightExtensions::Highlight(SceneObject& object, game::Highlight::Type type, int prio) {
  RequireComponent<game::Highlight>(object)->Activate(type, prio);
}

}  // namespace game
