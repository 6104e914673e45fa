#include "client/units/multiply_tint.h"

#include "client/toolkit/effects/multiply_color.h"
#include "engine/canvas/graphic.h"

namespace game {

void MultiplyTint::Set(const SceneObject& root, Color tint) {
  tint_ = tint;
  for (const Ref<SceneComponent>& modifier : std::exchange(modifiers_, {})) {
    if (modifier) modifier->DestroyImmediate();
  }
  if (tint == WHITE) return;
  for (const Ref<Graphic>& graphic : root.GetComponentsInChildren<Graphic>(Inactive::Include)) {
    const Ref<MultiplyColor> modifier = graphic->Owner().AddComponent<MultiplyColor>();
    modifier->SetColor(tint);
    modifiers_.emplace_back(modifier.Get());
  }
}

}  // namespace game
