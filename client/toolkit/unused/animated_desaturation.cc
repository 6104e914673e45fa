/*
 * Collects one small function per target on first use, then calls them all with each new amount.
 * Enabling, an animated field and SetDesaturation all end in ApplyDesaturation. Each function
 * holds a Ref and checks it on every call, since its target may be gone by then.
 */
#include "client/toolkit/unused/animated_desaturation.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/toolkit/effects/colorizable.h"
#include "engine/assets/codecs.h"
#include "engine/graphics/material.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene_object.h"
#include "engine/text/label.h"

namespace game {

namespace {

constexpr PropertyId DESATURATION_PROPERTY = "_Desaturation";

/// Scales the saturation by 1 - amount, and keeps hue and value: each channel moves towards the brightest.
Color ReduceSaturation(Color color, float amount) {
  // With amount 0.5, (1, 0.5, 0) becomes (1, 0.75, 0.5). The result is opaque whatever the alpha
  // was.
  const float value = std::max({color.r, color.g, color.b});
  return {std::lerp(color.r, value, amount), std::lerp(color.g, value, amount), std::lerp(color.b, value, amount), 1};
}

}  // namespace

void AnimatedDesaturation::Describe(Fields& fields) {
  fields.Add("desaturation", desaturation_);
  fields.Add("findTargetsInChildren", findTargetsInChildren_);
  fields.Add("includeInactiveObjects", includeInactiveObjects_);
  fields.Add("manualTargets", manualTargets_);
}

void AnimatedDesaturation::SetDesaturation(float amount) {
  desaturation_ = amount;
  ApplyDesaturation();
}

void AnimatedDesaturation::ApplyDesaturation() {
  // The search runs once, so changes to the target fields after it have no effect.
  if (!std::exchange(initialized_, true)) {
    if (findTargetsInChildren_) AddEffects(Owner());
    // A target that is also below the owner is collected twice. That does no harm, because both
    // entries are made before any is applied and so start from the same colour.
    for (const Ref<SceneObject>& target : manualTargets_) {
      if (target) AddEffects(*target);
    }
  }
  for (const Effect& apply : effects_) apply(desaturation_);
}

void AnimatedDesaturation::AddEffects(const SceneObject& root) {
  const Inactive inactive = includeInactiveObjects_ ? Inactive::Include : Inactive::Skip;
  for (const Ref<Graphic>& graphic : root.GetComponentsInChildren<Graphic>(inactive)) {
    // Labels are picked out first, as they have a desaturation of their own and need no material
    // property.
    if (const Ref<Label> label = graphic.As<Label>()) {
      effects_.push_back([label](float amount) {
        if (label) label->SetDesaturation(amount);
      });
    } else if (graphic->GetMaterial().HasProperty(DESATURATION_PROPERTY)) {
      effects_.push_back([graphic](float amount) {
        // A copy of the material costs a draw call, so it is made only when it has to differ.
        if (!graphic || graphic->GetMaterial().GetFloat(DESATURATION_PROPERTY) == amount) return;
        graphic->OwnMaterial().Values().SetFloat(DESATURATION_PROPERTY, amount);
      });
    }
  }
  for (const Ref<Renderer>& renderer : root.GetComponentsInChildren<Renderer>(inactive)) {
    if (!renderer->SharedMaterial() || !renderer->SharedMaterial()->HasProperty(DESATURATION_PROPERTY)) continue;
    // The amount goes into the renderer's own values; the shared material is only asked whether it
    // has the property.
    effects_.push_back([renderer](float amount) {
      if (renderer) renderer->Values().SetFloat(DESATURATION_PROPERTY, amount);
    });
  }
  for (const Ref<IColorizable>& effect : root.GetComponentsInChildren<IColorizable>(inactive)) {
    // The colour is remembered as it was when collected, and every amount is applied to that. So
    // 0.5 applied twice is still 0.5, and 0 brings the colour back, though its alpha becomes 1.
    effects_.push_back([effect, color = effect->CurrentColor()](float amount) {
      if (effect) effect->SetCurrentColor(ReduceSaturation(color, amount));
    });
  }
}

}  // namespace game
