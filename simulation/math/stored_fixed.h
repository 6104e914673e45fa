#pragma once

#include "schemas/fixed.pb.h"
#include "simulation/math/fixed_vectors.h"

namespace game {

// Conversions between Fixed and its serialised form. A missing number reads as zero. Reading doesn't modify the
// message, so it is thread-safe.

inline Fixed ToFixed(const core::SFixed& stored) { return Fixed::FromRaw(stored.rawvalue()); }
inline Fixed2 ToFixed(const core::SFixed2& stored) { return {ToFixed(stored.x()), ToFixed(stored.y())}; }
inline Fixed3 ToFixed(const core::SFixed3& stored) {
  return {ToFixed(stored.x()), ToFixed(stored.y()), ToFixed(stored.z())};
}

inline core::SFixed ToStored(Fixed value) {
  core::SFixed stored;
  stored.set_rawvalue(value.RawValue);
  return stored;
}
inline core::SFixed2 ToStored(const Fixed2& value) {
  core::SFixed2 stored;
  *stored.mutable_x() = ToStored(value.X);
  *stored.mutable_y() = ToStored(value.Y);
  return stored;
}
inline core::SFixed3 ToStored(const Fixed3& value) {
  core::SFixed3 stored;
  *stored.mutable_x() = ToStored(value.X);
  *stored.mutable_y() = ToStored(value.Y);
  *stored.mutable_z() = ToStored(value.Z);
  return stored;
}

}  // namespace game
