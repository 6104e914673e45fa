/*
 * Registers the fields by which an object overrides the sizes that its other components ask for.
 */
#include "engine/canvas/layout_element.h"

#include "engine/assets/codecs.h"

namespace game {

void LayoutElement::Describe(Fields& fields) {
  fields.Add("min", min_);
  fields.Add("preferred", preferred_);
  fields.Add("flexible", flexible_);
  fields.Add("ignoreLayout", ignoresLayout_);
}

}  // namespace game
