/*
 * Marks everything below a mask's object as changed when the mask is switched on or off or its
 * field changes, because those graphics are then clipped differently.
 */
#include "engine/canvas/masks.h"

#include <utility>

#include "engine/assets/codecs.h"
#include "engine/scene/scene_object.h"

namespace game {

void RectMask::OnEnabled() { Owner().MarkSubtreeChanged(); }

void RectMask::OnDisabled() { Owner().MarkSubtreeChanged(); }

void Mask::Describe(Fields& fields) { fields.Add("showGraphic", showsGraphic_); }

void Mask::OnFieldsAnimated() { Owner().MarkSubtreeChanged(); }

void Mask::SetShowGraphic(bool shows) {
  // Setting the same value again marks nothing.
  if (std::exchange(showsGraphic_, shows) != shows) Owner().MarkSubtreeChanged();
}

void Mask::OnEnabled() { Owner().MarkSubtreeChanged(); }

void Mask::OnDisabled() { Owner().MarkSubtreeChanged(); }

}  // namespace game
