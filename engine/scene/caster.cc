/*
 * Fills the table of offsets by casting one object of a class, which then stands for all others.
 */
#include "engine/scene/caster.h"

namespace game {

void Caster::Learn(DescribedObject* object) {
  const size_t index = object->Class().Index();
  if (index >= offsets_.size()) offsets_.resize(index + 1, UNKNOWN);
  void* cast = cast_(object);
  offsets_[index] = cast ? static_cast<char*>(cast) - reinterpret_cast<char*>(object) : NO_MATCH;
}

}  // namespace game
