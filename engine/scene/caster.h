#pragma once

#include <cstddef>
#include <limits>
#include <vector>

#include "engine/assets/described_object.h"

namespace game {

/// Casts objects to one class or interface. It uses `dynamic_cast` once for each class and remembers the offset, which
/// makes searches about ten times faster. As with `dynamic_cast`, an interface that a class inherits twice isn't found.
class Caster {
 public:
  template <class T>
  static Caster& To() {
    thread_local Caster caster([](DescribedObject* object) -> void* { return dynamic_cast<T*>(object); });
    return caster;
  }

  /// Null if the object is no such thing.
  void* Cast(DescribedObject* object) {
    const size_t index = object->Class().Index();
    if (index >= offsets_.size() || offsets_[index] == UNKNOWN) Learn(object);
    return offsets_[index] == NO_MATCH ? nullptr : reinterpret_cast<char*>(object) + offsets_[index];
  }

 private:
  static constexpr std::ptrdiff_t UNKNOWN = std::numeric_limits<std::ptrdiff_t>::min();
  static constexpr std::ptrdiff_t NO_MATCH = UNKNOWN + 1;

  explicit Caster(void* (*cast)(DescribedObject*)) : cast_(cast) {}

  void Learn(DescribedObject* object);

  void* (*cast_)(DescribedObject*);
  std::vector<std::ptrdiff_t> offsets_;  // by the index of the class
};

}  // namespace game
